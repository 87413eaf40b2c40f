#pragma once

#include "engine/assets/type_registry.h"
#include "engine/math/color.h"

#include <memory>
#include <string>
#include <vector>

inline namespace QuillLib {

/// A page of the debug menu. It is made when the menu is first unlocked, and lives for the rest of the run.
class IDebugMenu {
public:
    virtual ~IDebugMenu() = default;

    virtual std::string GetUIName() const = 0;
    /// "Tools" or "Cheats".
    virtual std::vector<std::string> GetUICategories() const = 0;
    /// Draws the page's body with `BetterGUI`, once a frame.
    virtual void OnDebugGUI() = 0;
    /// Whether the page is listed at present.
    virtual bool IsMenuUsable() const { return true; }
};

/// For a page whose button has a colour of its own.
class IDebugMenuColored {
public:
    virtual ~IDebugMenuColored() = default;

    virtual Color GetPrimaryColor() const = 0;
};

namespace DebugMenuRegistry {

bool Add(int place, std::unique_ptr<IDebugMenu> (*create)());
/// One new page of each registered class, lowest place first.
std::vector<std::unique_ptr<IDebugMenu>> CreateAll();

} // namespace DebugMenuRegistry
} // namespace QuillLib

/// Puts a page in the menu. Within a category, pages are listed by `place`.
#define REGISTER_DEBUG_MENU(Type, place)                                                                               \
    REGISTRATION =                                                                                                     \
        DebugMenuRegistry::Add(place, []() -> std::unique_ptr<IDebugMenu> { return std::make_unique<Type>(); })
