#include "screens/hud/bubble_rv.h"

#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "economy/energy/life_manager.h"
#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "remote_config/tuning/player_segmentation.h"
#include "screens/common/rails.h"
#include "screens/story/narrator_dialogue_screen.h"
#include "screens/weapons/weapon_upgrade_controller.h"
#include "services/ads/rewarded_ad_button.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(BubbleRV);
REGISTER_COMPONENT(YieldsToBubble);

namespace {

constexpr float kFlightSeconds = 10;
constexpr float kSwings = 3;
constexpr float kSwingHeight = 90;
constexpr float kDodgeHeight = 365;
constexpr float kWaitingHeight = 950; ///< Off the screen, rays and all.
constexpr float kDuckDepth = 120;
constexpr float kDodgeSeconds = 0.3f;
constexpr float kYieldSeconds = 0.2f;
constexpr float kHighFlightEnd = 172; ///< Right of the middle, short of a panel's close button.
constexpr std::size_t kRewardTypeCount = 4;

std::string Plus(float amount) {
    return fmt::format("+{}", amount);
}

bool IsNarratorSpeaking() {
    // The gunsmith's page lies over his words until it has gone.
    if (const Ref<UIView> page = UIViewManager::GetGetAliveView(WeaponUpgradeController::kViewName);
        page && page->IsVisible())
        return false;
    const Ref<NarratorDialogueScreen> narrator = Shortcuts::Get<NarratorDialogueScreen>();
    return narrator && narrator->GetUIView()->IsVisible() && !narrator->GetUIView()->IsHiding();
}

} // namespace

float BubbleRV::RewardDefinition::CooldownMultiplier(int watched) const {
    if (watched >= RVBubbleWatchedStepOne)
        return CooldownMultiplierStepOne;
    if (watched >= RVBubbleWatchedStepTwo)
        return CooldownMultiplierStepTwo;
    return watched >= RVBubbleWatchedStepThree ? CooldownMultiplierStepThree.GetValue() : 1;
}

void BubbleRV::RewardDefinition::Describe(Fields& fields) {
    fields.Required("Sprite", Sprite);
    fields.Required("SmallSprite", SmallSprite);
    fields.Optional("DisplayAmount", DisplayAmount);
    fields.Optional("BackgroundFX", BackgroundFX);
    fields.Required("Cooldown", Cooldown);
    fields.Required("FirstCooldown", FirstCooldown);
    fields.Required("LevelRequired", LevelRequired);
    fields.Optional("TopLeft", TopLeft);
    fields.Optional("TopRight", TopRight);
    fields.Optional("BottomLeft", BottomLeft);
    fields.Optional("BottomRight", BottomRight);
    fields.Optional("RVBubbleWatchedStepOne", RVBubbleWatchedStepOne);
    fields.Optional("RVBubbleWatchedStepTwo", RVBubbleWatchedStepTwo);
    fields.Optional("RVBubbleWatchedStepThree", RVBubbleWatchedStepThree);
    fields.Optional("CooldownMultiplierStepOne", CooldownMultiplierStepOne);
    fields.Optional("CooldownMultiplierStepTwo", CooldownMultiplierStepTwo);
    fields.Optional("CooldownMultiplierStepThree", CooldownMultiplierStepThree);
}

void BubbleRV::Describe(Fields& fields) {
    fields.Required("m_defaultrewardedAdButton", m_defaultrewardedAdButton);
    fields.Required("m_specialRewardedAdButton", m_specialRewardedAdButton);
    fields.Required("m_defaultBubble", m_defaultBubble);
    fields.Required("m_specialBubble", m_specialBubble);
    fields.Required("m_bubbleStart", m_bubbleStart);
    fields.Required("m_bubbleEnd", m_bubbleEnd);
    fields.Required("m_lane", m_lane);
    fields.Required("m_amountPanel", m_amountPanel);
    fields.Required("m_rewardText", m_rewardText);
    fields.Required("m_rewardIcon", m_rewardIcon);
    fields.Required("m_rewardSmallIcon", m_rewardSmallIcon);
    fields.Required("m_cornerGradient", m_cornerGradient);
    fields.Required("m_coinUIFX", m_coinUIFX);
    fields.Required("m_gemUIFX", m_gemUIFX);
    fields.Required("m_rewardDefinitions", m_rewardDefinitions);
    fields.Required("m_oldCoinAmount", m_oldCoinAmount);
    fields.Required("m_newCoinAmount", m_newCoinAmount);
    fields.Operation("OnClick", this, &BubbleRV::OnClick);
    fields.Operation("OnRewarded", this, &BubbleRV::OnRewarded);
    fields.Operation("OnRewardFailed", this, &BubbleRV::OnRewardFailed);
}

void BubbleRV::OnLoaded() {
    if (m_rewardDefinitions.size() != kRewardTypeCount)
        throw std::runtime_error("m_rewardDefinitions needs one entry for each type of reward");
}

void BubbleRV::OnCreate() {
    Shortcuts::InitSingleton(this);
    m_bubbleScale = m_defaultBubble->LocalScale();
}

void BubbleRV::OfferCoins() {
    if (const Ref<BubbleRV> bubble = Shortcuts::Get<BubbleRV>())
        bubble->TryShow(RewardType::SOFT_CURRENCY, -1, false);
}

void BubbleRV::OfferTank(bool forceShow) {
    const Ref<BubbleRV> bubble = Shortcuts::Get<BubbleRV>();
    if (bubble && !Shortcuts::Get<ProductHoldings>()->Holds(Products::kVipSubscription))
        bubble->TryShow(RewardType::TANK, -1, forceShow);
}

const BubbleRV::RewardDefinition& BubbleRV::DefinitionOf(RewardType type) const {
    return m_rewardDefinitions.at(static_cast<std::size_t>(type));
}

float BubbleRV::CooldownOf(RewardType type) const {
    const RewardDefinition& definition = DefinitionOf(type);
    const GameSaveData& save = Shortcuts::SaveData();
    const Ref<PlayerSegmentation> segmentation = Shortcuts::Get<PlayerSegmentation>();
    float cooldown = definition.Cooldown;
    if (m_showCount == 0)
        cooldown = definition.FirstCooldown;
    else if (segmentation && segmentation->IsSegmentEnabled())
        cooldown = save.SegmentationTreatment.BubbleRvCoolDown;

    const bool paysCoins = type == RewardType::SOFT_CURRENCY;
    if (Shortcuts::GameParameters().EnableAdaptativeRV && (paysCoins || type == RewardType::HARD_CURRENCY))
        cooldown *= definition.CooldownMultiplier(paysCoins ? save.RVBubbleCoinWatched : save.RVBubbleGemWatched);
    return cooldown;
}

float BubbleRV::ComputeCoins() {
    const float coins = FormulaOf(Shortcuts::GameParameters().RVBubbleCoinRewardFormula)
                            .Set("level", Shortcuts::LevelManager().CurrentLevelIndex())
                            .EvaluateFloat();
    return static_cast<float>(Math::RoundToInt(coins * Shortcuts::Get<WorldManager>()->GetCoinMultiplier()));
}

void BubbleRV::TryShow(RewardType rewardType, int overrideAmount, bool forceShow) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (!parameters.EnableRVBubble || GetUIView()->IsVisible() || LobbyFloor::IsTaken())
        return;
    const bool isDue = Shortcuts::LevelManager().CurrentLevelIndex() + 1 >= DefinitionOf(rewardType).LevelRequired &&
                       Time::RealNow() >= m_lastShow + CooldownOf(rewardType);
    // In a fight it would hide the zombies. Only the tank that saves an arena or a run is worth that.
    const bool isFighting = Shortcuts::GameStateManager().State() == EGameState::INGAME;
    if ((!isDue || isFighting) && !forceShow)
        return;

    m_rewardType = rewardType;
    if (overrideAmount != -1)
        m_amount = static_cast<float>(overrideAmount);
    else if (rewardType == RewardType::SOFT_CURRENCY)
        m_amount = ComputeCoins();
    else if (rewardType == RewardType::HARD_CURRENCY)
        m_amount = static_cast<float>(Random::Range(parameters.RVBubbleGemMin.Value(), parameters.RVBubbleGemMax + 1));
    GetUIView()->Show();
}

void BubbleRV::ForceShowSpecialBubble() {
    if (!Shortcuts::GameParameters().EnableRVBubble)
        return;
    m_rewardType = RewardType::SOFT_CURRENCY;
    m_amount = ComputeCoins();
    UIView& view = *GetUIView();
    if (view.IsVisible() && !view.IsHiding())
        return Launch(true);
    m_isSpecialForced = true;
    view.Show();
}

void YieldsToBubble::OnUpdate() {
    const Ref<BubbleRV> bubble = Shortcuts::Get<BubbleRV>();
    CanvasGroup& group = *GetComponent<CanvasGroup>();
    group.SetAlpha(Math::MoveTowards(group.Alpha(), bubble && bubble->IsHigh() ? 0.f : 1.f,
                                     Time::UnscaledDelta() / kYieldSeconds));
}

void BubbleRV::Hide() {
    m_isBubbleHidden = true;
    GetUIView()->Hide();
}

void BubbleRV::OnShow() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const bool isSpecialDue = m_rewardType == RewardType::SOFT_CURRENCY && parameters.SpecialBubbleEnabled &&
                              Shortcuts::SaveData().RVBubbleClaimedCount >= parameters.SpecialBubbleTrigger;
    m_defaultBubble->SetLocalScale(m_bubbleScale);
    m_specialBubble->SetLocalScale(m_bubbleScale);
    // It comes from its own place, not from where the last one ended.
    m_dodge = 0;
    m_duck = IsNarratorSpeaking() ? 1 : 0;
    Launch(std::exchange(m_isSpecialForced, false) || isSpecialDue);
}

void BubbleRV::Launch(bool special) {
    m_lastShow = Time::RealNow();
    m_showTime = Time::Now();
    ++m_showCount;
    m_paused = m_rewarded = m_isBubbleHidden = false;

    m_coinMultiplier = special ? Shortcuts::GameParameters().SpecialBubbleAdaptiveMultiplier.Value() : 1;
    m_activeBubble = special ? m_specialBubble : m_defaultBubble;
    m_activeButton = special ? m_specialRewardedAdButton : m_defaultrewardedAdButton;
    if (special)
        Shortcuts::SaveData().RVBubbleClaimedCount = 0;
    else
        m_activeButton->SetAdName(fmt::format("BubbleScreenBubbleCollectReward_{}", EnumName(m_rewardType)));
    m_defaultBubble->SetActive(!special);
    m_specialBubble->SetActive(special);
    Dress();
    UpdateBubblePosition();
}

void BubbleRV::Dress() {
    const RewardDefinition& definition = DefinitionOf(m_rewardType);
    m_oldCoinAmount->SetText(Plus(m_amount));
    m_newCoinAmount->SetText(Plus(Prize()));
    m_rewardText->SetText(Plus(Prize()));
    m_rewardIcon->SetSprite(definition.Sprite);
    m_rewardSmallIcon->SetSprite(definition.SmallSprite);
    m_amountPanel->SetActive(definition.DisplayAmount);
    m_cornerGradient->SetGradient(
        CornerColors{definition.TopLeft, definition.TopRight, definition.BottomLeft, definition.BottomRight});
    for (const RewardDefinition& other : m_rewardDefinitions) {
        if (other.BackgroundFX)
            other.BackgroundFX->Owner().SetActive(&other == &definition);
    }
    if (definition.BackgroundFX && definition.BackgroundFX->Owner().IsActive())
        definition.BackgroundFX->Play();
}

void BubbleRV::UpdateBubblePosition() {
    if (m_paused || m_isBubbleHidden)
        return;
    if (LobbyFloor::IsPlayerAway())
        return Hide();
    const float step = Time::Delta() / kDodgeSeconds;
    m_dodge = Math::MoveTowards(m_dodge, RailCover::AnyReaches(*m_lane) ? 1.f : 0.f, step);
    m_duck = Math::MoveTowards(m_duck, IsNarratorSpeaking() ? 1.f : 0.f, step);
    // The narrator's words lie above a panel, so it rises past both.
    const float high = Math::Lerp(kDodgeHeight, kWaitingHeight, m_duck);
    if (LobbyFloor::IsCovered() || (m_dodge > 0 && m_duck > 0))
        m_showTime += Time::Delta(); // It hovers, since nobody can reach it.
    const float progress = (Time::Now() - m_showTime) / kFlightSeconds;
    Vec3 end = m_bubbleEnd->LocalPosition();
    end.x = Math::Lerp(end.x, kHighFlightEnd, m_dodge);
    const Vec3 line = Math::Lerp(m_bubbleStart->LocalPosition(), end, Math::Clamp01(progress));
    const float swing = kSwingHeight * std::sin(2 * Math::kPi * kSwings * progress);
    m_activeBubble->SetLocalPosition(line + Math::kUp * Math::Lerp(swing - kDuckDepth * m_duck, high, m_dodge));
    if (progress < 1)
        return;
    if (m_rewardType == RewardType::SOFT_CURRENCY)
        ++Shortcuts::SaveData().RVBubbleClaimedCount;
    Hide();
}

void BubbleRV::OnClick() {
    m_paused = true;
    if (!m_rewarded)
        m_activeButton->OnClick();
}

void BubbleRV::OnRewarded() {
    m_rewarded = true;
    switch (m_rewardType) {
    case RewardType::SOFT_CURRENCY:
        ++Shortcuts::SaveData().RVBubbleCoinWatched;
        return PayCurrency(*m_coinUIFX, "soft_currency");
    case RewardType::HARD_CURRENCY:
        ++Shortcuts::SaveData().RVBubbleGemWatched;
        return PayCurrency(*m_gemUIFX, "hard_currency");
    case RewardType::TANK:
        Shortcuts::Get<PlayerController>()->EquipTank(true);
        return Hide();
    case RewardType::LIFE:
        LifeManager::AddLife(Math::TruncateToInt(Prize()));
        return Hide();
    }
    throw std::out_of_range("m_rewardType");
}

void BubbleRV::PayCurrency(CurrencyFXUI& effect, const std::string& currency) {
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Source, currency,
                                                          Prize(), "reward", "bubbleRV");
    effect.Owner().SetPosition(m_activeBubble->Position());
    // The bubble bursts into its coins.
    m_activeBubble->SetActive(false);
    effect.Play(Math::TruncateToInt(Prize()), true, [this] {
        // Unless a special bubble has been forced in meanwhile.
        if (m_rewarded)
            Hide();
    });
}
