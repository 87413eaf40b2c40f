#include "engine/platform/muted_error_stream.h"

#include <fcntl.h>
#include <unistd.h>

MutedErrorStream::MutedErrorStream() : m_original(fcntl(STDERR_FILENO, F_DUPFD_CLOEXEC, 0)) {
    const int nowhere = m_original < 0 ? -1 : open("/dev/null", O_WRONLY | O_CLOEXEC);
    if (nowhere >= 0) {
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
}

MutedErrorStream::~MutedErrorStream() {
    if (m_original >= 0) {
        dup2(m_original, STDERR_FILENO);
        close(m_original);
    }
}
