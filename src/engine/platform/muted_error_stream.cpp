/*
 * Points standard error at a file in memory and gives the log a duplicate of the original
 * descriptor. If either descriptor cannot be made, nothing is redirected.
 */
#include "engine/platform/muted_error_stream.h"

#include "engine/base/log_output.h"
#include "engine/base/strings.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

MutedErrorStream::MutedErrorStream()
    : m_original(fcntl(STDERR_FILENO, F_DUPFD_CLOEXEC, 0)), m_kept(memfd_create("errors", MFD_CLOEXEC)) {
    if (m_original < 0 || m_kept < 0)
        return;
    Log::SetOutput(m_original);
    dup2(m_kept, STDERR_FILENO);
}

MutedErrorStream::~MutedErrorStream() {
    if (m_original >= 0) {
        // Restored before the log returns to it and the duplicate is closed.
        dup2(m_original, STDERR_FILENO);
        Log::SetOutput(STDERR_FILENO);
        close(m_original);
    }
    if (m_kept >= 0)
        close(m_kept);
}

std::string MutedErrorStream::Text() const {
    char text[2048];
    // pread leaves the offset that writers share untouched; a failed read gives an empty text.
    const ssize_t length = pread(m_kept, text, sizeof text, 0);
    return std::string(Strings::Trim(std::string_view(text, std::max<ssize_t>(length, 0))));
}
