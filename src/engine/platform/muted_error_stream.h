#pragma once

#include <string>

/// Keeps back whatever is written to standard error while it lives. System libraries complain there about every sound
/// card or display server that they try in vain, which would bury the one line that the player needs. The log is still
/// printed.
class MutedErrorStream {
public:
    MutedErrorStream();
    MutedErrorStream(const MutedErrorStream&) = delete;
    MutedErrorStream& operator=(const MutedErrorStream&) = delete;
    ~MutedErrorStream();

    /// The beginning of what has been kept back.
    std::string Text() const;

private:
    int m_original;
    int m_kept;
};
