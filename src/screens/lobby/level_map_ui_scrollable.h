#pragma once

#include "ui_framework/level_map/level_map_ui.h"

/// The lobby's strip of levels. Where the framework's map turns a page, this one slides along with the player, and it
/// never leaves the current world, whose icon and the next one's stand at its ends.
class LevelMapUIScrollable : public LevelMapUI {
public:
    /// The tag by which the map and the start button show a level; none when that would promise an arena that is
    /// switched off.
    static std::optional<std::string> ShownTag(int levelIndex);

    void RefreshSlots() override;
    int GetStartLevel() const override;

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    const LevelMapTagSettings* TagSettings(int levelIndex) const override;

    Ref<Image> m_currentWorldIcon;
    Ref<Image> m_nextWorldIcon;
    int m_offsetIndex =
        5; ///< The current level's place away from the world's ends, from 1. Keep it below `LevelCount`.
};
