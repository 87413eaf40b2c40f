#pragma once

#include "core/fwd.h"
#include "engine/assets/asset.h"
#include "engine/scene/component.h"

inline namespace QuillLib {

class BaseTheme;

/// One level of the game, as a file in `assets/levels/`.
class BaseLevel : public Asset {
public:
    static constexpr std::string_view kFolder = "levels";

    const Ref<BaseTheme>& LevelTheme() const { return m_theme; }
    const std::string& LevelTag() const { return m_levelTag; }
    /// Ignores case. The game knows "boss", "miniboss" and "bonus".
    bool HasTag(std::string_view tag) const;

    /// From 0 to 1.
    virtual float GetCompletionPercent() const { return 0; }
    /// Called each time the level is loaded.
    virtual void ParseZombieWaves() {}

protected:
    void Describe(Fields& fields) override;

private:
    Ref<BaseTheme> m_theme;
    std::string m_levelTag;
};

/// The levels in the order in which they are played.
class LevelList : public Asset {
public:
    static constexpr std::string_view kFolder = "levels";

    std::vector<Ref<BaseLevel>> Levels;

private:
    void Describe(Fields& fields) override;
};

/// Marks the object under which a level is tried out while it is authored.
class LevelPreviewer : public Component {};

} // namespace QuillLib
