#pragma once

inline namespace QuillLib {

/// Lets teardown code skip work that would create objects or touch services during shutdown.
class ApplicationHelper {
public:
    static void RunOnStart();
    static bool IsQuitting() { return s_isQuitting; }

private:
    static inline bool s_isQuitting = false;
};

} // namespace QuillLib
