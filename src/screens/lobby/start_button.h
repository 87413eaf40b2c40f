#pragma once

#include "engine/canvas/sprite.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;
class ParticleSystem;
inline namespace QuillLib {
class UIAnimationPlayer;
}

/// Starts the next level, once past what may stand in its way: the plane-mode reminder, the offer of the bonus arena,
/// an interstitial, and the price in energy or lives. Its look tells what kind of level is coming.
class StartButton : public UIBehaviour {
public:
    void StartLevel();
    void StartRegularLevel();
    /// The player has refused the arena, so the next tap starts the regular level.
    void SkipBonusLevel();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    void OnFullyShown() override;
    void OnHiding() override;

    void OnLevelStart();
    void StartLevelInternal();
    bool TryPayForLevel() const;
    /// No tag, or one without an entry, gives the authored look.
    void ApplyLook(const std::optional<std::string>& tag);

    Ref<ParticleSystem> m_startOutlines;
    Ref<UIAnimationPlayer> m_bouncePlayer;
    Ref<Image> m_icon;
    Ref<Image> m_background;
    Ref<UIView> m_bonusLevelPopup;
    bool m_payToPlay = false;
    bool m_enableLifeSystem = false; ///< A level needs a life, instead of costing energy.

    Sprite m_defaultIcon;
    Color m_defaultColor;
    bool m_skipBonusLevel = false;
    bool m_awaitsInterstitial = false;
};
