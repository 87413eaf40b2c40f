#pragma once

#include <string>

/// The standard name of the local time zone, such as "CET"; "UTC" on the virtual clock. Main thread only.
std::string LocalTimeZoneName();
