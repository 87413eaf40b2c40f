#include "engine/platform/app_window.h"

#include "engine/assets/asset.h"
#include "engine/base/strings.h"
#include "engine/platform/exit_watch.h"
#include "engine/platform/frame_pacer.h"
#include "engine/platform/input.h"
#include "engine/platform/local_notifications.h"
#include "engine/platform/muted_error_stream.h"
#include "engine/platform/resolution_governor.h"
#include "engine/render/gl/x_server_probe.h"
#include "engine/render/rendering.h"
#include "engine/scene/engine.h"

#include <SDL.h>
#include <chrono>
#include <stb/stb_image.h>
#include <thread>

namespace {

using Duration = std::chrono::duration<double>;

constexpr int kLargestSide = 8192;
constexpr int kSmallestSide = 64;
constexpr double kLeastSpareSeconds = 0.003;
/// What a software driver may still need for a picture after the last command for it.
constexpr double kFinishingSeconds = 0.003;
constexpr int kPausedPollMilliseconds = 100;

struct GraphicsError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

[[noreturn]] void Fail(std::string_view what) {
    throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError()));
}

glm::ivec2 SizeThatFitsTheDisplay() {
    constexpr int kPreferredHeight = 960;
    SDL_Rect usable{};
    const int height = SDL_GetDisplayUsableBounds(0, &usable) == 0 && usable.h > 0
                           ? std::min(kPreferredHeight, usable.h * 92 / 100)
                           : kPreferredHeight;
    return {height * 9 / 16, height};
}

Key TranslateKey(SDL_Keycode code) {
    const auto counted = [code](Key first, SDL_Keycode firstCode) { return Key(int(first) + code - firstCode); };
    if (code >= SDLK_a && code <= SDLK_z)
        return counted(Key::A, SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9)
        return counted(Key::Digit0, SDLK_0);
    if (code >= SDLK_F1 && code <= SDLK_F12)
        return counted(Key::F1, SDLK_F1);
    // clang-format off
    static constexpr std::pair<SDL_Keycode, Key> kOthers[] = {
        {SDLK_SPACE, Key::Space},   {SDLK_RETURN, Key::Enter},        {SDLK_KP_ENTER, Key::Enter},
        {SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape},      {SDLK_TAB, Key::Tab},
        {SDLK_DELETE, Key::Delete}, {SDLK_BACKSPACE, Key::Backspace}, {SDLK_INSERT, Key::Insert},
        {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},         {SDLK_BACKQUOTE, Key::Backquote},
        {SDLK_UP, Key::Up},         {SDLK_DOWN, Key::Down},           {SDLK_HOME, Key::Home},
        {SDLK_END, Key::End},       {SDLK_PAGEUP, Key::PageUp},       {SDLK_PAGEDOWN, Key::PageDown},
        {SDLK_LSHIFT, Key::Shift},  {SDLK_LCTRL, Key::Control},       {SDLK_LALT, Key::Alt},
        {SDLK_RSHIFT, Key::Shift},  {SDLK_RCTRL, Key::Control},       {SDLK_RALT, Key::Alt}};
    // clang-format on
    for (const auto& [listed, key] : kOthers)
        if (listed == code)
            return key;
    return Key::None;
}

class SteadyClock final : public FramePacer::Clock {
    double Now() const override { return Duration(std::chrono::steady_clock::now().time_since_epoch()).count(); }
    void SleepUntil(double time) override { std::this_thread::sleep_for(Duration(time - Now())); }
};

void SetIcon(SDL_Window* window) {
    const std::optional<std::filesystem::path> file = Assets::Locate("icon.png");
    glm::ivec2 size(0);
    stbi_uc* const pixels = file ? stbi_load(file->c_str(), &size.x, &size.y, nullptr, 4) : nullptr;
    if (!pixels)
        return;
    SDL_Surface* const icon =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels, size.x, size.y, 32, size.x * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
    stbi_image_free(pixels);
}

/// How pictures get to an X server.
enum class Route {
    Egl, ///< The best for a graphics chip.
    Glx, ///< Through memory that both share. With EGL a software driver would push every picture through a socket.
};

struct SdlLibrary {
    SdlLibrary() {
        Start(Route::Egl);
        // Left to itself SDL falls back on a driver that shows nothing, and the game would seem to hang.
        const std::string_view driver = SDL_GetCurrentVideoDriver();
        if (!SDL_getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy")) {
            SDL_Quit();
            throw std::runtime_error("Cannot open a window: there is no display");
        }
        if (driver == "x11")
            ChooseRoute();
        SDL_InitSubSystem(SDL_INIT_HAPTIC);
    }
    ~SdlLibrary() { SDL_Quit(); }

private:
    static void ChooseRoute() {
        // With this set, as many a remote desktop's guide advises, GLX cannot do OpenGL ES, and ends the program.
        if (SDL_getenv("LIBGL_ALWAYS_INDIRECT"))
            return;
        const XServerProbe server;
        if (!server.IsSoftware())
            return;
        SDL_Quit();
        Start(Route::Glx);
        const bool isKnown = SDL_GL_LoadLibrary(nullptr) == 0;
        SDL_GL_UnloadLibrary();
        // Not every server of a remote desktop knows it.
        if (!isKnown) {
            SDL_Quit();
            Start(Route::Egl);
        }
    }

    static void Start(Route route) {
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, route == Route::Egl ? "1" : "0");
        if (SDL_Init(SDL_INIT_VIDEO) != 0)
            Fail("Cannot open a window");
    }
};

} // namespace

class AppWindow::Native {
public:
    Native(const std::string& title, std::optional<glm::ivec2> wantedSize, ExitWatch& watch) : m_watch(watch) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
        for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
            SDL_GL_SetAttribute(channel, 8);
        const glm::ivec2 size = wantedSize.value_or(SizeThatFitsTheDisplay());
        m_window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
        if (m_window)
            m_context.reset(SDL_GL_CreateContext(m_window.get()));
        if (!m_context)
            throw GraphicsError(fmt::format("OpenGL ES 3.0 is not available: {}", SDL_GetError()));
        SDL_SetWindowMinimumSize(m_window.get(), kSmallestSide, kSmallestSide);
        SDL_GL_SetSwapInterval(1);
        Measure();
    }

    bool IsPaused() const { return m_paused; }
    /// Of the display that the window is on now; 0 when it does not tell.
    int RefreshRate() const {
        SDL_DisplayMode mode{};
        SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(m_window.get()), &mode);
        return mode.refresh_rate;
    }
    void ShowIcon() { SetIcon(m_window.get()); }
    void Present() {
        m_watch.Lend([this] { SDL_GL_SwapWindow(m_window.get()); });
    }

    void BeginLoop(Engine& engine) {
        m_watch.Begin(m_window.get(), [&engine] { engine.Quit(); });
    }
    void BeginClosing() { m_watch.BeginClosing(); }

    void HandleEvents(Engine& engine) {
        if (m_paused)
            m_watch.Lend([] { return SDL_WaitEventTimeout(nullptr, kPausedPollMilliseconds); });
        for (SDL_Event event; m_watch.Lend([&event] { return SDL_PollEvent(&event); });) {
            if (event.type == SDL_QUIT)
                engine.RequestQuit();
            else if (event.type == SDL_WINDOWEVENT)
                HandleWindow(engine, event.window);
            else
                HandleInput(event);
        }
    }

private:
    void Measure() {
        glm::ivec2 pixels{};
        SDL_GL_GetDrawableSize(m_window.get(), &pixels.x, &pixels.y);
        Screen::SetWindowSize(pixels);
    }

    void HandleWindow(Engine& engine, const SDL_WindowEvent& event) {
        switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            return Measure();
        case SDL_WINDOWEVENT_FOCUS_LOST:
            Input::CancelAll();
            return engine.NotifyFocus(false);
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return engine.NotifyFocus(true);
        case SDL_WINDOWEVENT_MINIMIZED:
            return SetPaused(engine, true);
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED:
            return SetPaused(engine, false);
        default:
            return;
        }
    }

    void SetPaused(Engine& engine, bool paused) {
        if (std::exchange(m_paused, paused) != paused)
            engine.NotifyPause(paused);
    }

    void HandleInput(const SDL_Event& event) {
        switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                (event.button.state == SDL_PRESSED ? Input::PressFinger : Input::ReleaseFinger)(
                    0, FromMouse(event.button.x, event.button.y));
            return;
        case SDL_MOUSEMOTION:
            return Input::MoveFinger(0, FromMouse(event.motion.x, event.motion.y));
        case SDL_MOUSEWHEEL:
            return Input::TurnWheel(event.wheel.preciseY);
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return HandleFinger(event.tfinger);
        case SDL_KEYDOWN:
            return Input::PressKey(TranslateKey(event.key.keysym.sym));
        case SDL_KEYUP:
            return Input::ReleaseKey(TranslateKey(event.key.keysym.sym));
        case SDL_TEXTINPUT:
            return Input::TypeText(event.text.text);
        default:
            return;
        }
    }

    /// The system numbers its fingers as it likes; the game wants the lowest free number.
    void HandleFinger(const SDL_TouchFingerEvent& event) {
        if (SDL_GetTouchDeviceType(event.touchId) != SDL_TOUCH_DEVICE_DIRECT)
            return;
        const bool pressed = event.type == SDL_FINGERDOWN;
        const auto slot = std::ranges::find(m_fingers, pressed ? std::nullopt : std::optional(event.fingerId));
        if (slot == m_fingers.end())
            return;
        const int finger = int(slot - m_fingers.begin());
        const glm::vec2 position = FromFraction({event.x, event.y});
        if (pressed) {
            *slot = event.fingerId;
            Input::PressFinger(finger, position);
        } else if (event.type == SDL_FINGERMOTION) {
            Input::MoveFinger(finger, position);
        } else {
            slot->reset();
            Input::ReleaseFinger(finger, position);
        }
    }

    /// The mouse moves in the desktop's points, which on a dense display are not pixels.
    glm::vec2 FromMouse(int x, int y) const {
        glm::ivec2 points{};
        SDL_GetWindowSize(m_window.get(), &points.x, &points.y);
        return FromFraction((glm::vec2(x, y) + 0.5f) / glm::vec2(points));
    }

    static glm::vec2 FromFraction(glm::vec2 fromTopLeft) {
        const glm::vec2 pixels = glm::vec2(fromTopLeft.x, 1 - fromTopLeft.y) * glm::vec2(Screen::WindowSize());
        return pixels - glm::vec2(Screen::Viewport().x, Screen::Viewport().y);
    }

    ExitWatch& m_watch;
    SdlLibrary m_library;
    std::unique_ptr<SDL_Window, decltype(&SDL_DestroyWindow)> m_window{nullptr, SDL_DestroyWindow};
    std::unique_ptr<void, decltype(&SDL_GL_DeleteContext)> m_context{nullptr, SDL_GL_DeleteContext};
    std::array<std::optional<SDL_FingerID>, 10> m_fingers;
    bool m_paused = false;
};

AppWindow::AppWindow(const std::string& title, std::optional<glm::ivec2> size, ExitWatch& watch) {
    {
        const MutedErrorStream quiet;
        try {
            m_native = std::make_unique<Native>(title, size, watch);
        } catch (const GraphicsError& error) {
            // SDL knows only that it failed. Why, the graphics driver says on the error stream.
            const std::string reason = Strings::Replace(quiet.Text(), "\n", "; ");
            throw std::runtime_error(reason.empty() ? error.what() : fmt::format("{} ({})", error.what(), reason));
        }
    }
    Rendering::UseCurrentContext();
}

AppWindow::~AppWindow() {
    m_native->BeginClosing();
    Rendering::ReleaseContext();
}

void AppWindow::Run(Engine& engine, std::optional<int> frameLimit, const SpareTimeWork& work, int unseenFrames) try {
    m_native->ShowIcon();
    m_native->BeginLoop(engine);
    engine.NotifyPause(false);
    engine.SetDrawing(true);
    SteadyClock clock;
    FramePacer pacer(clock);
    ResolutionGovernor resolution;
    // Waiting for a late picture would leave most cores idle until the next is on its way, so it is shown only then.
    bool isShownLater = false;
    const auto showLast = [&] {
        if (std::exchange(isShownLater, false))
            m_native->Present();
    };
    for (int frames = 0; !ExitWatch::MustEnd() && !engine.IsQuitRequested() && frames != frameLimit;) {
        const std::optional seconds = m_native->IsPaused() ? std::nullopt : std::optional(pacer.BeginFrame());
        m_native->HandleEvents(engine);
        if (!seconds) {
            LocalNotifications::Get().DeliverDue();
            continue;
        }
        engine.Frame(*seconds);
        const bool isUnseen = frames++ < unseenFrames;
        pacer.SetRates(isUnseen ? 0 : Screen::TargetFrameRate(), m_native->RefreshRate());
        // The first is drawn all the same, since an open window has to be black rather than anything.
        if (isUnseen && frames > 1) {
            showLast();
            continue;
        }
        Rendering::DrawFrame(showLast);
        pacer.AwaitLastRefresh();
        isShownLater = Rendering::IsSoftware() && pacer.SpareSeconds() < kFinishingSeconds;
        if (!isShownLater)
            m_native->Present();
        if (Rendering::Statistics().drewWorld)
            Screen::LimitRenderScale(resolution.NoteFrame(Screen::Width() * Screen::Height(), *seconds, pacer.Load()));
        work([&pacer] { return pacer.SpareSeconds() > kLeastSpareSeconds; });
    }
    engine.Quit();
} catch (...) {
    // The game still gets to save.
    engine.Quit();
    throw;
}

glm::ivec2 ParseWindowSize(const std::string& text) {
    const std::vector<std::string> sides = Strings::Split(text, 'x');
    glm::ivec2 size{};
    if (sides.size() == 2)
        size = {Strings::ParseInt(sides[0]).value_or(0), Strings::ParseInt(sides[1]).value_or(0)};
    if (std::min(size.x, size.y) < kSmallestSide || std::max(size.x, size.y) > kLargestSide)
        throw std::invalid_argument(fmt::format("\"{}\" is not a size such as 540x960, from {} to {} pixels a side",
                                                text, kSmallestSide, kLargestSide));
    return size;
}

void ShowErrorBox(const std::string& title, std::string text) {
    // The box is as wide as its longest line, and a graphics driver has a lot to say.
    constexpr std::size_t kColumns = 90;
    for (std::size_t start = 0; text.size() - start > kColumns;) {
        const std::size_t space = text.rfind(' ', start + kColumns);
        if (space == std::string::npos || space < start)
            break;
        text[space] = '\n';
        start = space + 1;
    }
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}
