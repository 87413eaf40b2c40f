#pragma once

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <thread>

struct SDL_Window;

/// Sees to it that a game which has to end does end, and saves first. Its loop does both after a signal, unless it no
/// longer turns: when the display is gone, the graphics driver may never return from presenting a picture.
///
/// The loop lends the game to this watch for as long as it is in such a call, so that only one thread ever touches it.
/// Until the process has been told to end, or its display is gone, nothing here ends it. Once the window closes, all
/// has been saved. From then on the process has a few seconds, until this goes, since the display and the sound server
/// can hang in their last calls, too, and the next start needs the data folder.
class ExitWatch {
public:
    /// From now on SIGINT, SIGTERM and SIGHUP only ask the loop to end.
    ExitWatch();
    ExitWatch(const ExitWatch&) = delete;
    ExitWatch& operator=(const ExitWatch&) = delete;
    ~ExitWatch();

    /// After a signal, or an error that the display has reported.
    static bool MustEnd();

    /// `quit` saves the game.
    void Begin(SDL_Window* window, std::function<void()> quit);
    /// The game has quit, and the window is about to close.
    void BeginClosing();

    /// Makes a call into the window system, which must not touch the game.
    template <class Call>
    auto Lend(Call call) {
        const Loan loan(*this);
        return call();
    }

private:
    struct Loan {
        explicit Loan(ExitWatch& watch) : m_watch(watch) { ++m_watch.m_turn; }
        ~Loan() { m_watch.TakeBack(); }
        ExitWatch& m_watch;
    };

    static bool IsLent(std::uint64_t turn) { return turn % 2 == 1; }
    void TakeBack();
    [[noreturn]] void OnDisplayError(const char* reason);
    void Watch();
    bool IsDisplayGone() const;
    [[noreturn]] void SaveAndEnd(const char* reason);

    /// Moves on whenever the game is lent or taken back; odd while it is lent.
    std::atomic<std::uint64_t> m_turn = 0;
    std::function<void()> m_quit;
    int m_connection = -1; ///< To the X server.
    bool m_isClosing = false;
    bool m_isOver = false;
    std::mutex m_mutex; ///< Guards the three above.
    std::condition_variable m_over;
    std::thread m_thread;
};
