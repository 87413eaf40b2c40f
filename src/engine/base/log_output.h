#pragma once

namespace Log {

/// Where messages are printed: an open file descriptor, standard error at first.
void SetOutput(int descriptor);

} // namespace Log
