#pragma once

#include "combat/player/visit.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class Canvas;
class Image;
class MoneyFXAnchor;
class ParticleSystem;
class Section;
class Text;

/// The paying spot in front of a locked section. While the player stands on it his coins stream into the section,
/// faster and faster, until it opens.
class SectionUnlocker : public Component {
public:
    /// One physics step of paying. `timeInTrigger` grows by 15 a second, times `UnlockSpeedFactor`.
    virtual void OnCharacterInTrigger(float timeInTrigger);
    void OnCharacterOutOfTrigger();
    bool IsHidden() const;

protected:
    void Describe(Fields& fields) override;
    /// Called once, for a station whose section is locked.
    virtual void SetSectionUnlockLevel() {}

    std::string m_sectionId;
    Ref<Section> m_section;

private:
    void OnStart() override;
    void OnUpdate() override;

    void OpenForBusiness();
    void RefreshRequirements();
    void UpdateProgress();
    void OnHiddenStateChanged(bool hidden);
    void OnUnlocked();
    void OnLocked();

    float WantedAmount(float timeInTrigger) const;
    void OnCoinsArrived(unsigned amount);
    void ConsiderVideoOffer();

    Ref<Canvas> m_canvas;
    Ref<Text> m_text;
    Ref<Image> m_progressBar;
    /// Its own child, which sinks into the floor. Without one, the section removes the wall.
    Ref<Collider> m_wall;
    Ref<ParticleSystem> m_unlockFX; ///< Keep it outside the station, which is gone before the effect ends.
    Ref<MoneyFXAnchor> m_moneyFXAnchor;
    Ref<Object> m_ruban;
    SoundName m_paySound;

    Vec3 m_canvasScale{1};
    float m_wallHeight = 0;
    float m_lastTriggerTime = 0; ///< Of the last tick of the vibrator, in unscaled time.
    float m_targetProgress = 0;
    bool m_triedShowRV = false; ///< During this visit.
};

/// The volume of a station, somewhere below it. It times how long the player has been there.
class SectionUnlockerTrigger : public Component {
private:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    Ref<SectionUnlocker> m_sectionUnlocker;
    float m_timeInTrigger = 0;
    Visit m_visit{*this, Visit::To::Till};
};
