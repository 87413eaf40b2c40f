/*
 * Pays coins into the wallet in step with a particle effect. `Play` opens a payout, sets the
 * particle system going and starts `Bursts`, which schedules one `CreditOnLanding` per burst.
 * These credits follow the clock and not the particles, which `OnLateUpdate` merely bends towards
 * the target. `Finish` closes a payout, whether it has run its course or is cut short, in which
 * case it also credits the rest. Overlapping payouts share the system, the label and the target.
 */
#include "ui_framework/currency/currency_fx_ui.h"

#include "core/items/item_system.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/text.h"
#include "engine/particles/particle_system.h"
#include "engine/platform/haptics.h"
#include "ui_framework/currency/coin_text.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(CurrencyFXUI);

namespace {

constexpr float kVolume = 0.8f;
constexpr float kLandingShareOfLife = 0.8f;
constexpr float kHapticInterval = 0.08f;
constexpr float kPunch = 0.3f;
constexpr float kPunchSeconds = 0.08f;
constexpr float kLabelRise = 1.5f;

// Shared by all effects, so that landings of several at once still keep the interval. From -1, any
// clock reading of 0 or more passes the test for the first landing.
float s_lastHapticTime = -1;

} // namespace

void CurrencyFXUI::RunOnStart() {
    s_lastHapticTime = -1;
}

void CurrencyFXUI::Describe(Fields& fields) {
    fields.Optional("m_system", m_system);
    fields.Optional("m_posToReach", m_posToReach);
    fields.Optional("m_easingType", m_easingType);
    fields.Optional("m_startLifetime", m_startLifetime);
    fields.Optional("m_sound", m_sound);
    fields.Optional("m_spawnSound", m_spawnSound);
    fields.Required("m_textCoin", m_textCoin);
    fields.Required("m_textGroup", m_textGroup);
    fields.Required("m_currency", m_currency);
    fields.Optional("m_preventScaleWidget", m_preventScaleWidget);
    fields.Optional("m_uiView", m_uiView);
}

void CurrencyFXUI::OnCreate() {
    if (!m_system)
        m_system = GetComponent<ParticleSystem>();
    if (!m_uiView)
        m_uiView = GetComponentInParent<UIView>();
    // An authored target also goes through the setter, which reads the scale that `PunchTarget`
    // returns its parent to.
    SetPosToReach(m_posToReach);
}

void CurrencyFXUI::SetPosToReach(const Ref<Object>& target) {
    m_posToReach = target;
    if (const Ref<Object> widget = target ? target->Parent() : nullptr) {
        // Another effect may be in the middle of a punch.
        Tween::CompleteAll(target);
        // Read only now that running punches are complete; a scale caught in mid-punch would
        // become the widget's resting scale.
        m_originalScale = widget->LocalScale();
    }
}

void CurrencyFXUI::Play(int coinToGive, bool displayText, std::function<void()> onEnd, int cycleCount,
                        int particlePerCycle, float speedFactor) {
    const auto payout = std::make_shared<Payout>(Payout{coinToGive, std::move(onEnd)});
    m_payouts.push_back(payout);
    // Registered before the early exit below, because `Finish` makes the matching `EndPayout` call
    // on every path.
    BeginPayout(this);
    // Without bursts the whole sum is credited and `onEnd` runs before `Play` returns. This also
    // keeps zero out of the divisions by `cycleCount` and `speedFactor` in `Bursts`.
    if (!IsActiveAndEnabled() || cycleCount < 1 || speedFactor <= 0)
        return Finish(payout);

    m_system->Stop();
    m_system->SetBurstCycles(cycleCount);
    m_system->SetBurstCount(particlePerCycle);
    m_system->SetSimulationSpeed(speedFactor);
    m_system->Play();
    StartRoutine(Bursts(payout, cycleCount, speedFactor));

    m_textGroup->Owner().SetActive(displayText);
    if (displayText)
        ShowLabel(coinToGive);
}

Routine CurrencyFXUI::Bursts(std::shared_ptr<Payout> payout, int cycleCount, float speedFactor) {
    // A lifetime of 1 s at double speed gives 1 * 0.8 / 2 = 0.4 s until a coin counts as landed.
    const float flightSeconds = m_system->StartLifetime() * kLandingShareOfLife / speedFactor;
    const int perBurst = payout->remainingCoins / cycleCount;
    // The last burst takes what the division leaves: 23 coins in 5 bursts are credited as 4, 4, 4,
    // 4 and 7.
    const int remainder = payout->remainingCoins % cycleCount;
    // Counted from the start, so that whole frames do not make the credits lag behind the particles.
    for (int burst = 0; burst < cycleCount; ++burst) {
        const float startSeconds = static_cast<float>(burst) * m_system->BurstInterval() / speedFactor;
        const int amount = perBurst + (burst == cycleCount - 1 ? remainder : 0);
        StartRoutine(CreditOnLanding(payout, amount, startSeconds + flightSeconds));
    }
    // Waits for the coins on screen as well as for the credits. If `FinishNow` settles the payout
    // meanwhile, the `Finish` below does nothing.
    do
        co_await NextFrame();
    while (m_system->IsPlaying() || payout->remainingCoins > 0);
    Finish(payout);
}

Routine CurrencyFXUI::CreditOnLanding(std::shared_ptr<Payout> payout, int amount, float flightSeconds) {
    co_await RealSeconds(flightSeconds);
    // `Finish` has already credited this share with the rest, so going on would pay it twice.
    if (payout->finished)
        co_return;
    if (Time::UnscaledNow() - s_lastHapticTime > kHapticInterval) {
        Haptics::Play(HapticPreset::Selection);
        s_lastHapticTime = Time::UnscaledNow();
    }
    Audio::Play(m_sound, kVolume);
    Credit(*payout, amount);
    PunchTarget();
}

void CurrencyFXUI::Credit(Payout& payout, int amount) {
    // First, because a listener of the wallet may cut the effect short.
    payout.remainingCoins -= amount;
    Shortcuts::Inventory().AddMoney(m_currency, static_cast<float>(amount));
}

// Takes the pointer by value: `FinishNow` passes the front of `m_payouts`, and the erase below
// would otherwise destroy the argument in use.
void CurrencyFXUI::Finish(std::shared_ptr<Payout> payout) {
    // Set before anything is credited or called back, so that a nested or later call for the same
    // payout returns here.
    if (std::exchange(payout->finished, true))
        return;
    std::erase(m_payouts, payout);
    EndPayout(this);
    // Coins remain only when the payout was cut short or could not start; the landings have
    // otherwise brought the count to 0.
    if (payout->remainingCoins > 0)
        Log::Guard(Owner().Path(), [&] { Credit(*payout, payout->remainingCoins); });
    if (payout->onEnd)
        Log::Guard(Owner().Path(), payout->onEnd);
}

void CurrencyFXUI::FinishNow() {
    // An engine that is torn down without quitting has no wallet left.
    if (m_payouts.empty() || !Shortcuts::IsSingletonSet<ItemSystem>())
        return;
    m_system->Stop(ParticleStop::StopEmittingAndClear);
    // Looks at the list afresh each time, so a payout that an end callback starts is settled too.
    while (!m_payouts.empty())
        Finish(m_payouts.front());
}

void CurrencyFXUI::ShowLabel(int amount) {
    const Ref<Object> label = m_textGroup->Owner();
    m_textCoin->SetText(fmt::format("+ {0}", amount));
    // The old sequence has to go before the reset, or it would go on moving and fading the label
    // of the new amount.
    m_textSequence.Kill();
    m_textGroup->SetAlpha(1);
    label->SetLocalPosition(Vec3(0));
    // The label grows until 0.3 s and rises from 0.1 s to 1.1 s; the fade starts at 0.6 s and ends
    // together with the rise.
    m_textSequence =
        Tween::Sequence(this)
            .Insert(0, Tween::Scale(label, 1, 0.3f).From(0).Ease(Ease::OutBack))
            .Insert(0.1f, Tween::LocalY(label, kLabelRise, 1))
            .Insert(0.6f, Tween::Property(m_textGroup, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, 0, 0.5f))
            .Unscaled();
}

void CurrencyFXUI::PunchTarget() {
    const Ref<Object> widget = m_posToReach ? m_posToReach->Parent() : nullptr;
    if (!widget || m_preventScaleWidget)
        return;
    m_lastPunchTween.Kill();
    // A killed punch stops wherever it was. Without this reset, quick landings would add their
    // leftovers up and the widget would drift from its size.
    widget->SetLocalScale(m_originalScale);
    // The tween belongs to the target, so that it outlives this effect and leaves the widget at rest.
    m_lastPunchTween = Tween::To(
                           m_posToReach, [widget] { return widget->LocalScale(); },
                           [widget](Vec3 scale) { widget->SetLocalScale(scale); }, Vec3(kPunch), kPunchSeconds)
                           .Punch(1, 1)
                           .Unscaled();
}

void CurrencyFXUI::OnLateUpdate() {
    if (m_uiView && !m_uiView->IsVisible())
        return;
    const int alive = m_system->ParticleCount();
    // A higher count than in the last frame means that coins have spawned. The count is stored
    // when it falls too, so going from 4 to 2 and then to 3 sounds once.
    if (alive > std::exchange(m_lastParticleAmount, alive))
        Audio::Play(m_spawnSound, kVolume);
    if (alive == 0)
        return;
    // A target set earlier takes precedence. The first counter found is kept, even if another one
    // shows later.
    if (const Ref<CoinText> counter = CoinText::CurrentCoinText(m_currency); counter && !m_posToReach)
        SetPosToReach(counter->Owner());
    if (m_posToReach)
        PullParticles();
}

void CurrencyFXUI::PullParticles() {
    const Vec3 target = m_system->ToParticleSpace(m_posToReach->Position());
    for (Particle& coin : m_system->Particles()) {
        // Rescales the rest of the life to 0..1: with a free part of 0.25, an age of 0.625 gives
        // 0.375 / 0.75 = 0.5. A free part of 1 or more means no pull, and avoids dividing by zero.
        const float pull = m_startLifetime < 1 ? (coin.Age() - m_startLifetime) / (1 - m_startLifetime) : 0;
        // The anchor follows the coin while it flies freely, so the pull sets out from where the
        // coin is and does not make it jump.
        if (pull <= 0)
            coin.anchor = coin.position;
        else
            coin.position = glm::mix(coin.anchor, target, Math::Clamp01(Easing::Ease(m_easingType, pull)));
    }
}
