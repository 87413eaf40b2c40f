#pragma once

#include "core/util/weighted_pool.h"
#include "engine/audio/sound_name.h"
#include "engine/canvas/sprite.h"
#include "engine/math/curve.h"
#include "engine/scene/component.h"

class Image;
class Powerup;

/// One powerup on the carousel.
class PowerupCarouselItem : public Component {
public:
    Ref<::Powerup> Powerup;

    void Setup(const Ref<::Powerup>& powerup);
    void TurnOnWinningBlinker() { m_winBlinker->SetActive(true); }

private:
    void Describe(Fields& fields) override;

    Ref<Image> m_powerupIcon;
    Sprite goldBg;
    Ref<Object> m_winBlinker;
};

/// Fades an image in and out a few times, a step each frame, and then deactivates its object.
class CarouselBlinker : public Component {
private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnUpdate() override;

    Ref<Image> m_blinkerImage;
    float m_maximumAlpha = 1;
    float m_transparencyDelta = 0.1f;
    int m_totalBlinkCount = 3;

    bool m_increaseAlpha = true;
    int m_currentBlinkCount = 0;
};

/// A prize wheel unrolled into a strip. It drifts under a pin until a video spins it, and stops on a powerup that was
/// drawn by weight beforehand. The item that leaves on the left comes back on the right, so the container itself only
/// ever moves by one item's width. At rest the pin points at the second item.
///
/// Distances are in canvas units, so that it moves alike on every screen.
class PowerupCarousel : public Component {
public:
    void UseCarousel();
    void ClaimPowerup(const Ref<Powerup>& winner);

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

    Routine IdleRoutine();
    Routine SpinRoutine(int traversals, Ref<PowerupCarouselItem> winner, float duration, Curve curve);
    void MeasureItems();
    /// Moves the strip left, and the pin with it.
    void Advance(float distance, bool& cycleDone);
    void OnCarouselCycle();
    /// `cycleDone`: the pin has swung past its rest since a division last pushed it.
    void FakePinPhysicsHandling(float distance, bool& cycleDone);

    Ref<Object> m_itemContainer;
    Ref<PowerupCarouselItem> m_PowerupItemTemplate;
    std::vector<Curve> m_animationCurve; ///< The share of the way over the share of the time.
    float m_idleSpeed = 1;
    Ref<Object> m_pin;
    float offset = -359;    ///< The container's local x at which a division reaches the pin.
    float m_pinGravity = 2; ///< Degrees a frame.
    Ref<Object> m_confetti;
    SoundName m_rewardSound;
    SoundName m_tickSound;

    std::vector<Ref<PowerupCarouselItem>> powerupObjects; ///< From left to right.
    float m_itemOffset = 0;
    float m_distanceTravelled = 0; ///< Since the last cycle.
    bool isSpinning = false;
    WeightedPool<Ref<Powerup>> m_powerupsWeight;
};
