#pragma once

#include "core/settings_asset.h"

inline namespace QuillLib {

/// Notes on which named accessors `Shortcuts` should have. Nothing reads them at run time.
class ShortcutDefinitionList : public Asset {
public:
    static constexpr std::string_view kFolder = "settings";

    std::vector<std::string> ShortcutDefinitions;
    std::vector<std::string> UsingDefinitions;

private:
    void Describe(Fields& fields) override;
};

/// Registrations lapse with their objects, so there is nothing for this to reset.
class SingletonResetManager {};

} // namespace QuillLib
