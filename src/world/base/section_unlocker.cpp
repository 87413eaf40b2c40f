#include "world/base/section_unlocker.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/camera/h_camera_follower.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "economy/upgrades/money_fx.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/platform/haptics.h"
#include "screens/hud/bubble_rv.h"
#include "screens/upgrades/unlock_section_button.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/base/section.h"

REGISTER_COMPONENT(SectionUnlocker);
REGISTER_COMPONENT(SectionUnlockerTrigger);

namespace {

constexpr float kStayRate = 15;
constexpr float kCostSharePerStay = 0.025f;
/// Below this price the first coins come one in three frames, so that the payment can still be seen.
constexpr int kCheapCost = 20;
constexpr float kTickSeconds = 0.05f;
constexpr float kBarSpeed = 3; ///< Bars a second.
constexpr float kShrinkSeconds = 0.4f;
constexpr float kWallSeconds = 0.6f;
constexpr float kWallDrop = 2.5f;
constexpr float kOfferCameraShift = 1.5f;
constexpr std::string_view kOfferView = "SectionRV";
const Vec3 kOfferOffset{0, 2, 1};
const Vec3 kLyingFlat{90, 0, 0};

MoneyFX& Stream() {
    return *Shortcuts::Get<PlayerController>()->MoneyFX();
}

void WithdrawVideoOffer() {
    Shortcuts::Get<HCameraFollower>()->SetTargetOffset(Vec3(0));
    UIViewManager::HideView(kOfferView);
}

} // namespace

void SectionUnlocker::Describe(Fields& fields) {
    fields.Required("m_sectionId", m_sectionId);
    fields.Required("m_canvas", m_canvas);
    fields.Required("m_text", m_text);
    fields.Optional("m_progressBar", m_progressBar);
    fields.Optional("m_wall", m_wall);
    fields.Required("m_unlockFX", m_unlockFX);
    fields.Required("m_moneyFXAnchor", m_moneyFXAnchor);
    fields.Optional("m_ruban", m_ruban);
    fields.Optional("m_paySound", m_paySound);
}

void SectionUnlocker::OnStart() {
    m_canvasScale = m_canvas->Owner().LocalScale();
    m_canvas->Owner().SetEulerAngles(kLyingFlat);
    if (m_wall)
        m_wallHeight = m_wall->Owner().LocalPosition().y;

    m_section = Section::Find(m_sectionId);
    if (!m_section) {
        Log::Error("Failed to find section {}", m_sectionId);
        m_text->SetText("");
    } else if (m_section->Unlocked) {
        Owner().SetActive(false);
        m_section->OnLocked.Add(this, &SectionUnlocker::OnLocked);
    } else {
        OpenForBusiness();
        SetSectionUnlockLevel();
    }
}

void SectionUnlocker::OpenForBusiness() {
    m_section->OnUnlocked.Add(this, &SectionUnlocker::OnUnlocked);
    m_section->OnHiddenStateChanged.Add(this, &SectionUnlocker::OnHiddenStateChanged);
    m_section->OnGoldUpdated.Add(this, &SectionUnlocker::RefreshRequirements);
    OnHiddenStateChanged(m_section->Hidden);
    RefreshRequirements();
}

bool SectionUnlocker::IsHidden() const {
    return !m_canvas->Owner().IsActiveSelf();
}

void SectionUnlocker::OnHiddenStateChanged(bool hidden) {
    m_canvas->Owner().SetActive(!hidden);
}

void SectionUnlocker::RefreshRequirements() {
    if (m_section->Unlocked)
        return Owner().SetActive(false);
    m_text->SetText(std::to_string(m_section->Cost() - m_section->CoinSpent));
    UpdateProgress();
}

void SectionUnlocker::UpdateProgress() {
    m_targetProgress = Math::Clamp01(m_section->PaidShare());
}

void SectionUnlocker::OnUpdate() {
    if (m_progressBar)
        m_progressBar->SetFillAmount(
            Math::MoveTowards(m_progressBar->FillAmount(), m_targetProgress, kBarSpeed * Time::Delta()));
}

float SectionUnlocker::WantedAmount(float timeInTrigger) const {
    const bool extraCoin = m_section->Cost() >= kCheapCost || Time::Frame() % 3 == 0;
    return static_cast<float>(m_section->Cost()) * kCostSharePerStay * timeInTrigger + (extraCoin ? 1.0f : 0.0f);
}

void SectionUnlocker::OnCharacterInTrigger(float timeInTrigger) {
    if (!m_section || m_section->Unlocked)
        return;
    MoneyFX& stream = Stream();
    stream.ConnectTo(m_moneyFXAnchor, {this, &SectionUnlocker::OnCoinsArrived});

    const float coins = Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency());
    if (coins <= 0 && stream.CurrentSpawnedValue() <= 0)
        return ConsiderVideoOffer();

    const auto owed = static_cast<float>(m_section->Cost() - m_section->CoinSpent - stream.CurrentSpawnedValue());
    const auto amount = static_cast<int>(std::min({WantedAmount(timeInTrigger), coins, owed}));
    if (amount < 1)
        return;
    stream.Emit(static_cast<unsigned>(amount));
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), static_cast<float>(amount));
}

void SectionUnlocker::OnCoinsArrived(unsigned amount) {
    if (Time::UnscaledNow() - m_lastTriggerTime > kTickSeconds) {
        m_lastTriggerTime = Time::UnscaledNow();
        Haptics::Play(HapticPreset::Selection);
        // It climbs an octave as the price is paid.
        Audio::Play(m_paySound, 1, 1 + m_targetProgress);
    }
    m_section->Pay(static_cast<int>(amount));
}

void SectionUnlocker::ConsiderVideoOffer() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (m_triedShowRV || !parameters.EnableSectionRV.Value() ||
        Shortcuts::GameStateManager().State() == EGameState::INGAME ||
        m_section->PaidShare() >= parameters.SectionRVUnlockMaxPercent.Value() ||
        Shortcuts::LevelManager().CurrentLevelIndex() < parameters.SectionRVMinLevel.Value())
        return;
    m_triedShowRV = true;
    if (Random::Value() >= parameters.SectionRVProbability.Value())
        return;

    Shortcuts::Get<HCameraFollower>()->SetTargetOffset(Owner().Right() * kOfferCameraShift);
    const Ref<UIView> offer = UIViewManager::ShowView(kOfferView);
    offer->Owner().SetPosition(m_canvas->Position() + kOfferOffset);
    offer->GetComponentInChildren<UnlockSectionButton>()->Setup(m_sectionId);
}

void SectionUnlocker::OnCharacterOutOfTrigger() {
    WithdrawVideoOffer();
    Stream().StopFX();
    m_triedShowRV = false;
}

void SectionUnlocker::OnUnlocked() {
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(
        "Section:Unlock:" + m_sectionId, static_cast<float>(Shortcuts::LevelManager().CurrentLevelIndex()));
    m_section->OnGoldUpdated.RemoveAll(this);
    m_section->OnUnlocked.RemoveAll(this);
    m_section->OnHiddenStateChanged.RemoveAll(this);
    m_section->OnLocked.Add(this, &SectionUnlocker::OnLocked);

    Tween::Scale(m_canvas->Owner(), 0, kShrinkSeconds).Ease(Ease::InBack).Link(this).OnComplete([this] {
        Owner().SetActive(false);
    });
    if (m_ruban)
        Tween::Scale(m_ruban, 0, kShrinkSeconds).Ease(Ease::InBack);
    if (m_wall) {
        Tween::LocalY(m_wall->Owner(), m_wallHeight - kWallDrop, kShrinkSeconds).Ease(Ease::InBack);
        BehaviourExt::InvokeAfter(this, kWallSeconds, [this] { m_wall->Owner().SetActive(false); });
    }
    // The station goes from under the player's feet, so he never leaves it.
    if (m_triedShowRV)
        WithdrawVideoOffer();
    Stream().StopFX();
    m_unlockFX->Play();
}

void SectionUnlocker::OnLocked() {
    m_section->OnLocked.RemoveAll(this);
    Owner().SetActive(true);
    m_canvas->Owner().SetLocalScale(m_canvasScale);
    m_canvas->Owner().SetEulerAngles(kLyingFlat);
    if (m_ruban)
        m_ruban->SetLocalScale(1);
    if (m_wall) {
        const Vec3 sunk = m_wall->Owner().LocalPosition();
        m_wall->Owner().SetLocalPosition({sunk.x, m_wallHeight, sunk.z});
        m_wall->Owner().SetActive(true);
    }
    OpenForBusiness();
}

void SectionUnlockerTrigger::OnCreate() {
    m_sectionUnlocker = GetComponentInParent<SectionUnlocker>();
}

void SectionUnlockerTrigger::OnTriggerEnter(Collider& other) {
    if (!IsPlayer(other))
        return;
    m_visit.OnContact(other);
    m_timeInTrigger = 0;
    BubbleRV::OfferCoins();
}

void SectionUnlockerTrigger::OnTriggerStay(Collider& other) {
    if (!IsPlayer(other))
        return;
    if (!m_visit.Counts(other, !m_sectionUnlocker->IsHidden())) {
        m_timeInTrigger = 0;
        return;
    }
    m_sectionUnlocker->OnCharacterInTrigger(m_timeInTrigger);
    m_timeInTrigger += Time::Delta() * kStayRate * Shortcuts::GameParameters().UnlockSpeedFactor.Value();
}

void SectionUnlockerTrigger::OnTriggerExit(Collider& other) {
    if (!IsPlayer(other))
        return;
    m_sectionUnlocker->OnCharacterOutOfTrigger();
    m_timeInTrigger = 0;
}
