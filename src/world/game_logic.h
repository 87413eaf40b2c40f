#pragma once

#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class BotController;
class PlayerController;

/// The root of the game scene. It paces the ads, hands out the packs' contents, sends repair drones on every return to
/// the lobby, and holds the few things that everyone shares.
class GameLogic : public Component {
public:
    /// Counted when the scene is created; it sets the price of the next section.
    int SectionUnlocked = 0;
    /// Each bot adds and removes itself.
    std::vector<Ref<BotController>> ActiveBots;

    const Ref<PlayerController>& Player() const { return m_player; }
    void SetPlayer(const Ref<PlayerController>& player) { m_player = player; }

    /// Coins fly to the player from anywhere, until the next level starts.
    bool GlobalCoinMagnetEnabled() const { return m_globalCoinMagnetEnabled; }
    void SetGlobalCoinMagnetEnabled(bool enabled) { m_globalCoinMagnetEnabled = enabled; }
    void EnableGlobalCoinMagnetThisLevel() { m_globalCoinMagnetEnabled = true; }

    /// Whether blood must not be shown where this device is.
    bool IsBloodBanRegion() const { return m_isBloodBanRegion; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    void GrantPackContents();
    void OnAdsInitialized();
    void OnEnterIngame() { m_globalCoinMagnetEnabled = false; }
    void RepairBarricadeOnEnterLobby();
    void SendRepairDrones();

    SoundName m_droneSpawnSound;
    std::vector<std::string> m_bloodBanRegions; ///< Two-letter region codes.
    bool ForceAllISAdsOnEditor = false;
    bool ForceAllRVAdsOnEditor = false;

    Ref<PlayerController> m_player;
    bool m_globalCoinMagnetEnabled = false;
    bool m_isBloodBanRegion = false;
};
