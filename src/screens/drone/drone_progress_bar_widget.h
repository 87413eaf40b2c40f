#pragma once

#include "core/save/game_enums.h"
#include "engine/audio/sound_name.h"
#include "ui_framework/currency/i_payer.h"
#include "ui_framework/views/ui_behaviour.h"

#include <functional>

class DroneModuleReward;
class Image;
class ParticleSystem;
class Text;

inline namespace QuillLib {
class TranslateTMP;
}

/// The gauge of one drone module, which credits parts one by one with a rising tone. Its look is the template
/// `drones/progress_bar`.
///
/// No part is ever lost. When the widget is deactivated, and before the game saves on losing focus, pausing or
/// quitting, it credits the rest at once and runs the callback.
class DroneProgressBarWidget : public UIBehaviour, public IPayer {
public:
    void Setup(const Ref<DroneModuleReward>& droneModuleReward, int rewardsQuantity);
    /// Credits parts of the module that was set up, `delay` real seconds apart. `callback`, which may be empty, runs
    /// once, a moment after the last. Plays may overlap.
    void Play(int quantity, float delay, std::function<void()> callback);
    /// Does nothing while the view is hidden.
    void RefreshVisual();
    void FinishNow() override;

private:
    struct Payout {
        Ref<DroneModuleReward> reward;
        int remainingParts = 0;
        std::function<void()> callback;
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDisable() override;
    void OnShow() override;
    void VisibleUpdate() override;

    void OnModuleLevelChange(EDroneModuleType type, int level);
    Routine CreditOneByOne(std::shared_ptr<Payout> payout, float delay);
    static void CreditPart(Payout& payout);
    void Finish(std::shared_ptr<Payout> payout);

    Ref<ParticleSystem> m_upgradeFX;
    Ref<TranslateTMP> m_gaugeText;
    Ref<Image> m_gaugeMask;
    Ref<Text> m_countText;
    Ref<Object> m_progressBar;
    SoundName m_levelUpSound;
    SoundName m_gaugeFillSound;

    EDroneModuleType m_currentDroneModuleType = EDroneModuleType::RIFLE;
    Ref<DroneModuleReward> m_currentDroneModuleReward;
    float m_targetFill = 0;
    float m_gaugeVelocity = 0;
    std::vector<std::shared_ptr<Payout>> m_payouts;
};
