#pragma once

#include <functional>
#include <string>
#include <vector>

/// Loads every asset, a few at a time, so that a broken one is refused at the start and not in the middle of a level.
/// Each step throws the first `AssetError` that it meets.
class AssetCheck {
public:
    /// Loads the scenes and settings with all that they refer to, which the game needs first. No scene may be open yet.
    AssetCheck();

    /// Loads one of the others, and goes on while there is time.
    void Continue(const std::function<bool()>& hasTime);
    void Finish() {
        Continue([] { return true; });
    }

private:
    std::vector<std::string> m_left;
};
