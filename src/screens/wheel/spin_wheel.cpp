/*
 * Decides what a spin costs and where it lands, then animates the wheel and its pin to match. The
 * button classifies the next spin through KindOfNextSpin and asks SpinWheel::Spin for it, directly
 * or once a video is rewarded. Spin charges, counts and picks the slot before SpinTo turns the
 * wheel, so the animation has no say in the prize. The screen's WheelReady flag holds off further
 * spins and the idle drift meanwhile, and the saved counters carry the daily limit and the
 * scripted results.
 */
#include "screens/wheel/spin_wheel.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "screens/shop/currency_rv_popups.h"
#include "screens/shop/shop_payments.h"
#include "screens/wheel/wheel_of_fortune_screen.h"
#include "services/ads/rewarded_ad_button.h"
#include "services/analytics/dasko_tolva.h"

REGISTER_COMPONENT(SpinWheel);
REGISTER_COMPONENT(WheelOfFortuneSpinButton);

namespace {

// In degrees, so an idle turn takes 360 / 0.2 = 1800 frames.
constexpr float kDriftPerFrame = 0.2f;
constexpr int kTurnFactor = 2;
constexpr float kSecondsPerFactor = 3;
constexpr float kDegreesPerFactor = 720;
constexpr int kScriptedSpins = 2; ///< Spin n lands on slot n.
constexpr float kPinPush = 3.8f;  ///< For each degree of the wheel.
constexpr float kPinFurthest = -45;
constexpr float kPinOvershoot = 8;

enum class NextSpin { FirstFree, Pass, Refused, Video, Paid };

DateTime Today() {
    return DateTime::Now().Date();
}

int Price() {
    return Shortcuts::GameParameters().SpinsCost;
}

bool CanAffordSpin() {
    return ShopPayments::CanAffordGems(Price());
}

// The order of the tests is the rule. The free first spin and the passes come before the daily
// limit, so a pass still works when the limit is reached. Yesterday's count does not refuse a
// spin, because the date has to match too. A price of zero or less means that a video pays.
NextSpin KindOfNextSpin() {
    const GameSaveData& save = Shortcuts::SaveData();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (save.WheelSpinCountTotal == 0 && parameters.WofFirstSpinFree)
        return NextSpin::FirstFree;
    if (save.FreeWheelOfFortuneSpins > 0)
        return NextSpin::Pass;
    if (save.WheelSpinCountToday >= parameters.WofLimiter && save.LastWheelSpinTime.Date() == Today())
        return NextSpin::Refused;
    return Price() <= 0 ? NextSpin::Video : NextSpin::Paid;
}

constexpr float kRestingAlpha = 0.4f;

bool IsWheelReady() {
    return Shortcuts::Get<WheelOfFortuneScreen>()->WheelReady;
}

// Does not check the balance. WheelOfFortuneSpinButton::OnClick has done that before it asks for a
// paid spin.
void TakePrice() {
    ShopPayments::TakeGems(Price());
    DaskoTolva::Bridge().TrackResourceEvent(ResourceFlowType::Sink, "hard_currency", static_cast<float>(Price()),
                                            "purchase", "WheelOfFortune");
}

void CountSpin() {
    GameSaveData& save = Shortcuts::SaveData();
    // Compares with the previous spin's date, so it must come before that date is overwritten.
    // With 3 spins yesterday, the first today resets the count to 0 and leaves it at 1.
    if (save.LastWheelSpinTime.Date() != Today())
        save.WheelSpinCountToday = 0;
    ++save.WheelSpinCountTotal;
    ++save.WheelSpinCountToday;
    save.LastWheelSpinTime = Today();
}

} // namespace

void SpinWheel::Describe(Fields& fields) {
    fields.Required("prize", prize);
    fields.Required("animationCurves", animationCurves);
    fields.Required("m_inputBlocker", m_inputBlocker);
    fields.Required("m_uiButton", m_uiButton);
    fields.Required("m_pin", m_pin);
    fields.Optional("m_addRandomAngle", m_addRandomAngle);
    fields.Optional("m_pinGravity", m_pinGravity);
    fields.Optional("bufferAngle", bufferAngle);
    fields.Optional("offset", offset);
    fields.Optional("m_tickSound", m_tickSound);
}

void SpinWheel::OnEnable() {
    // Spin plays the feedback itself, since it alone knows whether the spin was accepted.
    m_uiButton->PreventPlayFeedbackAutomatically = true;
    // Whole-number division: 8 slots give 45 degrees each and a peg distance of 22.5. An empty
    // list gives 0 instead of dividing by zero.
    const auto wholeDegrees = prize.empty() ? 0 : 360 / std::ssize(prize);
    anglePerItem = static_cast<float>(wholeDegrees);
    m_pinDivisionAngle = anglePerItem / 2;
    m_bestRewardIndexes = ParseBestSpins();
    StartRoutine(Drift());
}

// "5_12_30" gives 5, 12 and 30, while "5_x_30" gives 5 alone, because reading stops at the first
// bad word.
std::vector<int> SpinWheel::ParseBestSpins() {
    std::vector<int> spins;
    for (const std::string& word : Strings::Split(Shortcuts::GameParameters().BestRewardSpin.Value(), '_')) {
        const std::optional<int> spin = Strings::ParseInt(word);
        if (!spin) {
            Log::Error("Could not parse best rewards list: \"{}\" is not a whole number", word);
            break;
        }
        spins.push_back(*spin);
    }
    return spins;
}

UIButton::FeedbackType SpinWheel::GetFeedback() {
    return UIButton::FeedbackFor(IsWheelReady());
}

// Spin calls this after counting, so the list numbers spins from 1.
bool SpinWheel::IsBestSpinIndex() const {
    return std::ranges::count(m_bestRewardIndexes, Shortcuts::SaveData().WheelSpinCountTotal) > 0;
}

// Brings an angle within -180 to 180 by at most one turn: 350 becomes -10, and -200 becomes 160.
// That is enough for the difference of two angles that each lie between 0 and 360.
float SpinWheel::ConvertToAbsoluteAngle(float degrees) {
    if (degrees < -180)
        return degrees + 360;
    return degrees > 180 ? degrees - 360 : degrees;
}

void SpinWheel::Spin(bool success, bool notEnoughMoney) {
    if (!success || !IsWheelReady()) {
        if (notEnoughMoney && IsWheelReady())
            Shortcuts::Get<GemsRVPopup>()->Show();
        return m_uiButton->PlayFeedback(UIButton::FeedbackType::FAILURE);
    }
    // Must be asked before CountSpin, which raises the total and would make the free first spin
    // look like a later kind.
    if (KindOfNextSpin() == NextSpin::Paid)
        TakePrice();
    CountSpin();
    // Comes before SpinTo, which lowers WheelReady and would turn this into the feedback of a
    // refusal.
    m_uiButton->PlayFeedback(GetFeedback());

    randomTime = kTurnFactor;
    itemNumber = ChooseSlot();
    WheelOfFortuneManager::OwePrize(prize.at(static_cast<std::size_t>(itemNumber))->GetID());
    // With a factor of 2 the turn lasts 6 seconds and adds 1440 degrees, which is four full turns.
    // For slot 3 of 8 the target is 3 * 45 + 1440 = 1575.
    const auto factor = static_cast<float>(randomTime);
    StartRoutine(
        SpinTo(factor * kSecondsPerFactor, anglePerItem * static_cast<float>(itemNumber) + factor * kDegreesPerFactor));
}

// A listed best spin wins over the script, and the script over chance. The random draw starts at
// 1, so slot 0 is reached through the best-spin list alone. Spins 1 and 2 need slots of those
// numbers to exist.
int SpinWheel::ChooseSlot() const {
    if (IsBestSpinIndex())
        return 0;
    const int total = Shortcuts::SaveData().WheelSpinCountTotal;
    return total >= 1 && total <= kScriptedSpins ? total : Random::Range(1, static_cast<int>(prize.size()));
}

float SpinWheel::Angle() const {
    return Math::Repeat(Owner().LocalEulerAngles().z, 360);
}

void SpinWheel::SetAngle(float degrees) {
    const Vec3 angles = Owner().LocalEulerAngles();
    Owner().SetLocalEulerAngles({angles.x, angles.y, degrees});
}

Routine SpinWheel::Drift() {
    for (bool cycleDone = false;;) {
        co_await NextFrame();
        // Leaves the angle to SpinTo during a spin; otherwise both routines would write it in the
        // same frame.
        if (!IsWheelReady())
            continue;
        const float previous = Angle();
        SetAngle(previous + kDriftPerFrame);
        FakePinPhysicsHandling(previous, cycleDone);
    }
}

Routine SpinWheel::SpinTo(float seconds, float targetAngle) {
    const int total = Shortcuts::SaveData().WheelSpinCountTotal;
    DaskoTolva::Bridge().TrackDesignEvent(
        fmt::format("WoF_Spin:{}:{}", total, Shortcuts::LevelManager().CurrentLevelIndex()), 0);
    m_inputBlocker->SetActive(true);
    Shortcuts::Get<WheelOfFortuneScreen>()->WheelReady = false;
    Log::Info("Total Wheel Spins: {}", total);

    const float startAngle = Angle();
    // Half a slot less the buffer: 22.5 - 15 lets the wheel stop up to 7.5 degrees either side of
    // the slot's middle.
    const float play = m_pinDivisionAngle - bufferAngle;
    // Taking off the start angle makes the end independent of the drift. From 100 degrees to a
    // target of 1575 with a random 5, the rotation is 1480 and the wheel stops at 1580, which is
    // 140 and so inside slot 3, whose middle is at 135.
    const float rotation = (m_addRandomAngle ? Random::Range(-play, play) : 0) + targetAngle - startAngle;
    const int curveIndex = Random::Range(0, static_cast<int>(animationCurves.size()));
    const Curve& curve = animationCurves.at(static_cast<std::size_t>(curveIndex));
    Log::Info("Animation Curve No. : {}", curveIndex);

    const auto slotAt = [this](float angle) { return Math::RoundToInt(angle / anglePerItem); };
    int lastSlot = slotAt(startAngle);
    bool cycleDone = false;
    for (float elapsed = 0; elapsed < seconds;) {
        const float previous = Angle();
        const float angle = startAngle + rotation * curve.Evaluate(elapsed / seconds);
        SetAngle(angle);
        FakePinPhysicsHandling(previous, cycleDone);
        // Ticks when the nearest slot changes. With 45 degrees a slot, 67 rounds to slot 1 and 68
        // to slot 2.
        if (std::exchange(lastSlot, slotAt(angle)) != slotAt(angle))
            Audio::Play(m_tickSound);
        elapsed += Time::Delta();
        co_await NextFrame();
    }
    // The loop ends without evaluating the curve at 1, so the exact resting angle is set here.
    SetAngle(startAngle + rotation);

    WheelOfFortuneRewardSlot& slot = *prize.at(static_cast<std::size_t>(itemNumber));
    Log::Info("Prize: {}", slot.GetID());
    m_inputBlocker->SetActive(false);
    slot.OnClick();
}

// Each peg distance has a half in which the peg pushes the pin and a half in which it swings free.
// With 22.5 degrees and an offset of 4, angle 0 gives 4, which touches, and angle 10 gives 14,
// past 11.25, which does not. The caller keeps cycleDone between frames.
void SpinWheel::FakePinPhysicsHandling(float previousAngle, bool& cycleDone) {
    float pin = ConvertToAbsoluteAngle(m_pin->LocalEulerAngles().z);
    const bool touchesPeg = std::fmod(Angle() + offset, m_pinDivisionAngle) <= m_pinDivisionAngle / 2;
    if (touchesPeg) {
        cycleDone = false;
        // The conversion keeps the step small across the full turn: from 359.9 to 0.1 counts as
        // 0.2 degrees, a push of 0.76.
        pin = std::max(pin - kPinPush * std::abs(ConvertToAbsoluteAngle(previousAngle - Angle())), kPinFurthest);
    } else {
        // It swings back a little too far, and then comes to rest.
        pin += cycleDone ? -m_pinGravity : m_pinGravity;
        // Let go at -45 with a gravity of 2, the pin rises to 9, passes the overshoot of 8, then
        // falls 2 a frame and is held at 0.
        cycleDone = cycleDone || pin > kPinOvershoot;
        if (cycleDone)
            pin = std::max(pin, 0.0f);
    }
    m_pin->SetLocalEulerAngles({0, 0, pin});
}

void WheelOfFortuneSpinButton::Describe(Fields& fields) {
    fields.Required("m_freeText", m_freeText);
    fields.Required("m_paid", m_paid);
    fields.Required("m_paidText", m_paidText);
    fields.Required("m_dailyLimitText", m_dailyLimitText);
    fields.Required("m_RVText", m_RVText);
    fields.Required("m_RVButton", m_RVButton);
    fields.Required("m_mainWheel", m_mainWheel);
    fields.Required("m_button", m_button);
    fields.Required("m_foreground", m_foreground);
    fields.Optional("m_invalidColor", m_invalidColor);
    fields.Optional("m_normalColor", m_normalColor);
    fields.Required("m_foregroundColor", m_foregroundColor);
    fields.Required("m_disabledColor", m_disabledColor);
    fields.Required("m_restingWhileItTurns", m_restingWhileItTurns);
}

void WheelOfFortuneSpinButton::OnCreate() {
    m_button->OnClick.Add(this, &WheelOfFortuneSpinButton::OnClick);
    // The reward arrives after the click has returned, so the spin starts from here. Its kind is
    // still Video, and Spin takes no gems.
    m_RVButton->OnRewarded().Add(this, [this] { m_mainWheel->Spin(true, false); });
}

// Runs on each update, so a changed balance, a new day or a wheel that is ready again shows
// without an event.
void WheelOfFortuneSpinButton::RefreshButton() {
    using enum NextSpin;
    const NextSpin next = KindOfNextSpin();
    m_isUsingFreePass = next == Pass;
    m_freeText->SetActive(next == FirstFree || next == Pass);
    m_dailyLimitText->SetActive(next == Refused);
    m_RVText->SetActive(next == Video);
    m_RVButton->SetEnabled(next == Video);
    m_paid->SetActive(next == Paid);
    m_paidText->SetText(std::to_string(Price()));

    const bool isTooDear = next == Paid && !CanAffordSpin();
    m_paidText->SetColor(isTooDear ? m_invalidColor : m_normalColor);
    const bool isTurning = !IsWheelReady();
    // Looks disabled but still takes clicks, which OnClick answers with a refusal or the gems
    // popup.
    m_foreground->SetColor(isTooDear || next == Refused || isTurning ? m_disabledColor : m_foregroundColor);
    for (const Ref<CanvasGroup>& button : m_restingWhileItTurns)
        button->SetAlpha(isTurning ? kRestingAlpha : 1);
}

void WheelOfFortuneSpinButton::OnClick() {
    RefreshButton();
    const NextSpin next = KindOfNextSpin();
    if (!IsWheelReady() || next == NextSpin::Refused) {
        m_mainWheel->Spin(false, false);
    } else if (next == NextSpin::Video) {
        m_RVButton->OnClick();
    } else if (next == NextSpin::Paid && !CanAffordSpin()) {
        m_mainWheel->Spin(false, true);
    } else {
        m_mainWheel->Spin(true, false);
        // The pass is taken after Spin, which works out the kind of spin again. Spending the last
        // pass first could make it a paid one and charge gems as well.
        if (m_isUsingFreePass)
            --Shortcuts::SaveData().FreeWheelOfFortuneSpins;
    }
    RefreshButton();
}
