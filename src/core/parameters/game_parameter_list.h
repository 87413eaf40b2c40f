#pragma once

#include "core/parameters/game_parameter.h"
#include "core/settings_asset.h"
#include "core/shortcuts.h"

inline namespace QuillLib {

class GameParameterListBase : public SettingsAssetSingleton<GameParameterList> {};

/// Every tuning value of the game: `Shortcuts::GameParameters().PlayerScale.Value()`. The fields and their built-in
/// defaults are in `game_parameters.inc`; `settings/game_parameters.json` replaces some of the defaults.
class GameParameterList final : public GameParameterListBase {
public:
    GameParameterList();
    ~GameParameterList() override;

#define CATEGORY(header)
#define PARAMETER(Type, Name, ...) GameParameter<Type> Name;
#include "core/parameters/game_parameters.inc"
#undef CATEGORY
#undef PARAMETER

private:
    void Describe(Fields& fields) override;
};

/// Names the sheet in which the tuning is drafted. Nothing reads it at run time.
class GameParameterSettings : public SettingsAssetSingleton<GameParameterSettings> {
public:
    std::string SheetId;

private:
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
