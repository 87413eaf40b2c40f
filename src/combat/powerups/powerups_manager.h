#pragma once

#include "core/save/game_enums.h"
#include "core/states/game_state.h"
#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"

class Powerup;

/// Knows the powerups, and which levels open with a choice of one.
class PowerupsManager : public Component {
public:
    static constexpr std::string_view kSelectionView = "PowerupSelection";

    /// Infinite mode raises these as its upgrade screen closes and opens.
    Event<> ShowPanicButtonInfiniteMode;
    Event<> HidePanicButtonInfiniteMode;

    const std::vector<Ref<Powerup>>& PowerupsList() const { return m_powerupsList; }
    /// The first of the list when it has none of that type.
    Ref<Powerup> GetPowerup(PowerupType powerupType) const;
    /// The picture of powerups in general.
    const Sprite& GetPowerupTexture() const { return m_PowerupTexture; }

    /// Whatever `PowerupsEnabled` says.
    bool IsCurrentLevelPowerup() const;
    /// Powerups are switched on, and this level has one.
    bool IsChoiceOffered() const;
    /// Hands it to the player and closes the choice.
    void SelectPowerup(const Ref<Powerup>& powerup);
    /// Calls back once the player has chosen, or at once when the level offers no choice.
    Routine ProcessPowerups(std::function<void(EGameState)> onComplete, EGameState oldState);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void ParsePowerupLevelData();

    Sprite m_PowerupTexture;
    std::vector<Ref<Powerup>> m_powerupsList;
    std::vector<int> powerupLevels; ///< Level indices.
    bool powerupParsingError = false;
};
