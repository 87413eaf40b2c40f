#pragma once

#include <string_view>

inline namespace QuillLib {

/// Shows and hides views by name.
class UIViewManager {
public:
    // TODO: there are no views yet.
    static void ChangeViewVisibility(std::string_view /*viewName*/, bool /*shouldShow*/, bool /*instantAction*/) {}
};

} // namespace QuillLib
