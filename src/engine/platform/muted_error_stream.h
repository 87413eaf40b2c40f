#pragma once

/// Discards whatever is written to standard error while it lives. System libraries complain there about every sound
/// card or display server that they try in vain, which would bury the one line that the player needs.
class MutedErrorStream {
public:
    MutedErrorStream();
    MutedErrorStream(const MutedErrorStream&) = delete;
    MutedErrorStream& operator=(const MutedErrorStream&) = delete;
    ~MutedErrorStream();

private:
    int m_original;
};
