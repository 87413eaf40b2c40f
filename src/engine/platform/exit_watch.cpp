#include "engine/platform/exit_watch.h"

#include "engine/async/task.h"
#include "engine/base/log.h"

#include <SDL_video.h>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <poll.h>
#include <unistd.h>

// The header of the X server's library claims `Time`, `Screen` and `None`, so its part is left out here, and the three
// functions of the library are declared below.
#undef SDL_VIDEO_DRIVER_X11
#include <SDL_syswm.h>

extern "C" {
int XConnectionNumber(void* display);
int (*XSetErrorHandler(int (*handler)(void* display, void* error)))(void*, void*);
int (*XSetIOErrorHandler(int (*handler)(void* display)))(void*);
}

namespace {

// Waits are counted in ticks of the watch itself. So a process that a debugger holds, or a machine that sleeps, is not
// late when it goes on.
constexpr std::chrono::milliseconds kTick(250);
constexpr int kTicksForACall = 12;
constexpr int kTicksToClose = 24;
/// Nothing can be saved in the middle of a frame, so one that seems to hang gets far longer than any load takes.
constexpr int kTicksForAFrame = 480;
constexpr std::uint64_t kTakenForGood = UINT64_MAX;
constexpr const char* kNoAnswer = "The display no longer answers";

constexpr std::array kEndingSignals = {SIGINT, SIGTERM, SIGHUP};
std::atomic<bool> s_mustEnd = false;
ExitWatch* s_watch = nullptr;

[[noreturn]] void WaitForTheEnd() {
    for (;;)
        pause();
}

[[noreturn]] void End(const char* reason) {
    fmt::print(stderr, "holdfast: {}\n", reason);
    std::_Exit(EXIT_FAILURE);
}

} // namespace

ExitWatch::ExitWatch() {
    for (const int number : kEndingSignals) {
        // Whoever starts a program so that it outlives its terminal has switched SIGHUP off.
        if (std::signal(number, [](int) { s_mustEnd = true; }) == SIG_IGN && number == SIGHUP)
            std::signal(number, SIG_IGN);
    }
}

ExitWatch::~ExitWatch() {
    for (const int number : kEndingSignals) {
        if (std::signal(number, SIG_DFL) == SIG_IGN)
            std::signal(number, SIG_IGN);
    }
    if (!m_thread.joinable())
        return;
    {
        const std::lock_guard lock(m_mutex);
        m_isOver = true;
    }
    m_over.notify_all();
    m_thread.join();
    s_watch = nullptr;
}

bool ExitWatch::MustEnd() {
    return s_mustEnd;
}

void ExitWatch::Begin(SDL_Window* window, std::function<void()> quit) {
    m_quit = std::move(quit);
    SDL_SysWMinfo system{};
    SDL_VERSION(&system.version);
    if (SDL_GetWindowWMInfo(window, &system) && system.subsystem == SDL_SYSWM_X11) {
        void* display = nullptr;
        std::memcpy(static_cast<void*>(&display), &system.info, sizeof(display));
        m_connection = XConnectionNumber(display);
        s_watch = this;
        XSetIOErrorHandler([](void*) -> int { s_watch->OnDisplayError(kNoAnswer); });
        // Another program may have destroyed the window.
        XSetErrorHandler([](void*, void*) -> int { s_watch->OnDisplayError("The display reports an error"); });
    }
    m_thread = std::thread(&ExitWatch::Watch, this);
}

void ExitWatch::BeginClosing() {
    const std::lock_guard lock(m_mutex);
    m_isClosing = true;
    m_connection = -1;
    m_turn += 2;
}

void ExitWatch::TakeBack() {
    if (m_turn++ == kTakenForGood)
        WaitForTheEnd();
}

/// The library of the X server would exit without saving, on whichever thread has heard of the error.
void ExitWatch::OnDisplayError(const char* reason) {
    if (!MainThread::IsCurrent()) {
        s_mustEnd = true;
        WaitForTheEnd();
    }
    if (IsLent(m_turn))
        TakeBack();
    SaveAndEnd(reason);
}

void ExitWatch::Watch() {
    std::uint64_t turn = m_turn;
    bool mustEnd = false;
    int ticks = 0;
    std::unique_lock lock(m_mutex);
    while (!m_over.wait_for(lock, kTick, [this] { return m_isOver; })) {
        mustEnd |= s_mustEnd || m_isClosing || IsDisplayGone();
        const bool turns = std::exchange(turn, m_turn) != turn;
        ticks = mustEnd && !turns ? ticks + 1 : 0;
        if (m_isClosing && ticks >= kTicksToClose)
            End("The game does not close");
        if (ticks >= kTicksForACall && IsLent(turn) && m_turn.compare_exchange_strong(turn, kTakenForGood))
            SaveAndEnd(kNoAnswer);
        if (ticks >= kTicksForAFrame)
            End("The game no longer answers");
    }
}

bool ExitWatch::IsDisplayGone() const {
    pollfd connection{.fd = m_connection, .events = POLLRDHUP, .revents = 0};
    return poll(&connection, 1, 0) > 0 && (connection.revents & (POLLRDHUP | POLLHUP | POLLERR));
}

void ExitWatch::SaveAndEnd(const char* reason) {
    Log::Guard("Quitting", m_quit);
    End(reason);
}
