#include "screens/powerups/powerup_carousel.h"

#include "combat/powerups/powerup.h"
#include "combat/powerups/powerups_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(PowerupCarouselItem);
REGISTER_COMPONENT(CarouselBlinker);
REGISTER_COMPONENT(PowerupCarousel);

namespace {

constexpr float kDriftPerIdleSpeed = 50; ///< Canvas units a second.
constexpr float kFlickPerUnit = 0.58f;   ///< Degrees that the pin is pushed for each canvas unit of the strip's move.
constexpr float kDivisionShare = 0.25f;  ///< Of an item's width, over which its edge pushes the pin.
constexpr float kMostPinAngle = 45;
constexpr float kPinBackswing = -8;
constexpr float kCelebrationSeconds = 2.5f;

const std::vector<Ref<Powerup>>& AllPowerups() {
    return Shortcuts::Get<PowerupsManager>()->PowerupsList();
}

} // namespace

void PowerupCarouselItem::Describe(Fields& fields) {
    fields.Required("m_powerupIcon", m_powerupIcon);
    fields.Required("goldBg", goldBg);
    fields.Required("m_winBlinker", m_winBlinker);
}

void PowerupCarouselItem::Setup(const Ref<::Powerup>& powerup) {
    Powerup = powerup;
    if (powerup->IsGold)
        GetComponent<Image>()->SetSprite(goldBg);
    m_powerupIcon->SetSprite(powerup->Image);
}

void CarouselBlinker::Describe(Fields& fields) {
    fields.Required("m_blinkerImage", m_blinkerImage);
    fields.Optional("m_maximumAlpha", m_maximumAlpha);
    fields.Optional("m_transparencyDelta", m_transparencyDelta);
    fields.Optional("m_totalBlinkCount", m_totalBlinkCount);
}

void CarouselBlinker::OnEnable() {
    m_currentBlinkCount = 0;
    m_increaseAlpha = true;
    m_blinkerImage->SetAlpha(0);
}

void CarouselBlinker::OnUpdate() {
    const float alpha = m_blinkerImage->Alpha() + (m_increaseAlpha ? m_transparencyDelta : -m_transparencyDelta);
    m_blinkerImage->SetAlpha(alpha);
    if (m_increaseAlpha) {
        m_increaseAlpha = alpha < m_maximumAlpha;
    } else if (alpha <= 0) {
        m_increaseAlpha = true;
        if (++m_currentBlinkCount == m_totalBlinkCount)
            Owner().SetActive(false);
    }
}

void PowerupCarousel::Describe(Fields& fields) {
    fields.Required("m_itemContainer", m_itemContainer);
    fields.Required("m_PowerupItemTemplate", m_PowerupItemTemplate);
    fields.Required("m_animationCurve", m_animationCurve);
    fields.Optional("m_idleSpeed", m_idleSpeed);
    fields.Required("m_pin", m_pin);
    fields.Optional("offset", offset);
    fields.Optional("m_pinGravity", m_pinGravity);
    fields.Required("m_confetti", m_confetti);
    fields.Optional("m_rewardSound", m_rewardSound);
    fields.Optional("m_tickSound", m_tickSound);
    fields.Operation("UseCarousel", this, &PowerupCarousel::UseCarousel);
}

void PowerupCarousel::OnEnable() {
    if (powerupObjects.empty()) {
        for (const Ref<Powerup>& powerup : AllPowerups()) {
            powerupObjects.emplace_back(Instantiate(m_PowerupItemTemplate, m_itemContainer))->Setup(powerup);
            m_powerupsWeight.Add(powerup, powerup->WeightedProbability);
        }
    }
    StartRoutine(IdleRoutine());
}

void PowerupCarousel::OnDisable() {
    m_confetti->SetActive(false);
    StopAllRoutines();
}

void PowerupCarousel::MeasureItems() {
    Layouts::RebuildNow(*m_itemContainer);
    m_itemOffset =
        std::abs(m_itemContainer->Child(1)->LocalPosition().x - m_itemContainer->Child(0)->LocalPosition().x);
}

Routine PowerupCarousel::IdleRoutine() {
    isSpinning = false;
    co_await EndOfFrame();
    MeasureItems();
    for (bool cycleDone = false;;) {
        co_await EndOfFrame();
        Advance(m_idleSpeed * kDriftPerIdleSpeed * Time::UnscaledDelta(), cycleDone);
    }
}

void PowerupCarousel::UseCarousel() {
    if (std::exchange(isSpinning, true))
        return;
    ++Shortcuts::SaveData().PowerupRvWatched;
    StopAllRoutines();

    const auto found = std::ranges::find(powerupObjects, m_powerupsWeight.PickRandom(),
                                         [](const Ref<PowerupCarouselItem>& item) { return item->Powerup; });
    const int index = found != powerupObjects.end() ? static_cast<int>(found - powerupObjects.begin()) : 0;
    const int rounds = Random::Range(2, 4);
    const float duration = Random::Range(5.0f, 7.0f);
    const Curve& curve = m_animationCurve.at(Random::Range(0, static_cast<int>(m_animationCurve.size())));
    const int traversals = index + rounds * static_cast<int>(powerupObjects.size()) - 1;
    StartRoutine(SpinRoutine(traversals, powerupObjects[index], duration, curve));
}

Routine PowerupCarousel::SpinRoutine(int traversals, Ref<PowerupCarouselItem> winner, float duration, Curve curve) {
    const ScopedInputBlock handsOff;
    co_await EndOfFrame();
    MeasureItems();
    const float total = m_itemOffset * static_cast<float>(traversals) - m_distanceTravelled;
    float elapsed = 0;
    float travelled = 0;
    for (bool cycleDone = false; elapsed < duration;) {
        co_await EndOfFrame();
        elapsed += Time::UnscaledDelta();
        const float target = total * curve.Evaluate(elapsed / duration);
        Advance(target - std::exchange(travelled, target), cycleDone);
    }
    Log::Info("{} Time", elapsed / duration);
    Log::Info("{} Distance", travelled / total);

    m_confetti->SetActive(true);
    Audio::Play(m_rewardSound);
    winner->TurnOnWinningBlinker();
    co_await RealSeconds(kCelebrationSeconds);
    StartRoutine(IdleRoutine());
    ClaimPowerup(winner->Powerup);
}

void PowerupCarousel::ClaimPowerup(const Ref<Powerup>& winner) {
    Shortcuts::Get<PowerupsManager>()->SelectPowerup(winner);
}

void PowerupCarousel::Advance(float distance, bool& cycleDone) {
    m_itemContainer->SetLocalPosition(m_itemContainer->LocalPosition() - Math::kRight * distance);
    m_distanceTravelled += distance;
    FakePinPhysicsHandling(distance, cycleDone);
    // A long frame of a fast spin passes several items.
    while (m_itemOffset > 0 && m_distanceTravelled >= m_itemOffset)
        OnCarouselCycle();
}

void PowerupCarousel::OnCarouselCycle() {
    powerupObjects.front()->Owner().SetSiblingIndex(m_itemContainer->ChildCount() - 1);
    std::ranges::rotate(powerupObjects, powerupObjects.begin() + 1);
    m_itemContainer->SetLocalPosition(m_itemContainer->LocalPosition() + Math::kRight * m_itemOffset);
    m_distanceTravelled -= m_itemOffset;
}

void PowerupCarousel::FakePinPhysicsHandling(float distance, bool& cycleDone) {
    const float x = m_itemContainer->LocalPosition().x;
    float angle = std::remainder(m_pin->LocalEulerAngles().z, 360.0f);
    if (x <= offset && x + distance > offset && isSpinning)
        Audio::Play(m_tickSound);

    if (x <= offset && x >= offset - kDivisionShare * m_itemOffset) {
        Log::Info("XPOS Local: {}", x);
        cycleDone = false;
        angle = std::min(angle + std::abs(distance) * kFlickPerUnit, kMostPinAngle);
    } else {
        angle += cycleDone ? m_pinGravity : -m_pinGravity;
        cycleDone |= angle < kPinBackswing;
        if (cycleDone)
            angle = std::min(angle, 0.0f);
    }
    m_pin->SetLocalEulerAngles({0, 0, angle});
}
