#include "screens/modes/upgrade_screen_infinite.h"

#include "combat/player/player_controller.h"
#include "combat/powerups/powerups_manager.h"
#include "core/shortcuts.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/input_blocker.h"
#include "ui_framework/widgets/ui_shine_effect.h"
#include "world/modes/infinite_mode_wave_logic.h"
#include "world/modes/infinite_wave.h"

REGISTER_COMPONENT(UpgradeButtonInfinite);
REGISTER_COMPONENT(UpgradeScreenInfinite);

namespace {

constexpr float kClosingDelay = 0.3f; ///< Real seconds.

InfiniteModeWaveLogic& Waves() {
    return *Shortcuts::Get<InfiniteModeWaveLogic>();
}

UpgradeSystem& Upgrades() {
    return *Shortcuts::Get<UpgradeSystem>();
}

} // namespace

int UpgradeButtonInfinite::GetUpgradeAmountRV(EUpgradeType type) {
    using enum EUpgradeType;
    switch (type) {
    case DAMAGE:
        return 3;
    case FIRE_RATE:
    case PLAYER_HEALTH:
    case PLAYER_SPEED:
    case BARRICADE_HEALTH:
    case TRAP:
        return 2;
    default:
        return 1;
    }
}

void UpgradeButtonInfinite::Describe(Fields& fields) {
    fields.Required("m_titleText", m_titleText);
    fields.Required("m_levelText", m_levelText);
    fields.Required("m_increaseText", m_increaseText);
    fields.Required("m_rvPanel", m_rvPanel);
    fields.Required("m_buttonBackground", m_buttonBackground);
    fields.Required("m_icon", m_icon);
    fields.Required("m_rvUpgradeButtonColor", m_rvUpgradeButtonColor);
    fields.Required("m_baseButtonColor", m_baseButtonColor);
    fields.Operation("OnClick", this, &UpgradeButtonInfinite::OnClick);
    fields.Operation("Upgrade", this, &UpgradeButtonInfinite::Upgrade);
}

void UpgradeButtonInfinite::OnCreate() {
    m_rewardedAdButton = GetComponent<RewardedAdButton>();
}

void UpgradeButtonInfinite::Init(EUpgradeType type, bool isRv) {
    m_upgradeType = type;
    m_canGetFreeUpgrade = isRv;
    Refresh();
}

int UpgradeButtonInfinite::GetUpgradeLevel() const {
    return Upgrades().GetUpgradeLevel(m_upgradeType);
}

void UpgradeButtonInfinite::Refresh() {
    if (!GetUIView()->IsVisible())
        return;
    if (!m_shineEffect)
        m_shineEffect = GetComponent<UIShineEffect>();
    m_shineEffect->SetEnabled(m_canGetFreeUpgrade);
    m_rvPanel->SetActive(m_canGetFreeUpgrade);
    m_buttonBackground->SetColor(m_canGetFreeUpgrade ? m_rvUpgradeButtonColor : m_baseButtonColor);

    m_icon->SetSprite(Upgrades().DefinitionOf(m_upgradeType).Icon);
    m_titleText->SetKey(UpgradeSystem::NameKeyOf(m_upgradeType));
    m_levelText->Owner().SetActive(m_upgradeType != EUpgradeType::REVIVE);
    m_levelText->SetTextFast("ui_level", GetUpgradeLevel() + 1);
    m_increaseText->SetText(fmt::format("+{0} <sprite=6>", Gain()));
}

void UpgradeButtonInfinite::OnClick() {
    if (!UpgradeScreenInfinite::IsOpenToChoice())
        return;
    if (m_canGetFreeUpgrade && m_rewardedAdButton)
        m_rewardedAdButton->OnClick();
    else
        Upgrade();
}

void UpgradeButtonInfinite::Upgrade() {
    if (!UpgradeScreenInfinite::IsOpenToChoice())
        return;
    Waves().ResumeSpawn();
    for (int level = 0; level < Gain(); ++level)
        Upgrades().Upgrade(m_upgradeType, false);
    Refresh();
    Owner().GetComponentInParent<UpgradeScreenInfinite>()->CloseAfterChoice();
}

bool UpgradeScreenInfinite::IsOpenToChoice() {
    return InfiniteMode::IsRunning() && Waves().IsUpgradeDue();
}

void UpgradeScreenInfinite::Describe(Fields& fields) {
    fields.Required("m_waveCompleteText", m_waveCompleteText);
    fields.Required("m_buttonInfiniteBasic", m_buttonInfiniteBasic);
    fields.Required("m_buttonInfiniteRV", m_buttonInfiniteRV);
}

void UpgradeScreenInfinite::OnShow() {
    m_spared.emplace(Shortcuts::Get<PlayerController>()->IsImmortal, this);
    m_waveCompleteText->SetTextFast("ui_wave_x_completed", Waves().WaveIndex());
    RefreshBasicUpgrades();
    RefreshRVUpgrades();
    if (std::ranges::none_of(m_buttonInfiniteBasic,
                             [](const auto& button) { return button->Owner().IsActiveSelf(); })) {
        Waves().ResumeSpawn();
        BackToTheFight(true);
    }
}

void UpgradeScreenInfinite::RefreshBasicUpgrades() {
    RefreshUpgrades(m_buttonInfiniteBasic, Shortcuts::Get<InfiniteWaveList>()->BasicUpgrades, false);
}

void UpgradeScreenInfinite::RefreshRVUpgrades() {
    RefreshUpgrades(m_buttonInfiniteRV, Shortcuts::Get<InfiniteWaveList>()->RVUpgrades, true);
}

void UpgradeScreenInfinite::RefreshUpgrades(const std::vector<Ref<UpgradeButtonInfinite>>& buttons,
                                            const WeightedPool<EUpgradeType>& pool, bool rv) {
    const std::vector<int>& caps = Shortcuts::Get<InfiniteWaveList>()->MaxUpgradeLevel;
    WeightedPool<EUpgradeType> candidates;
    for (int i = 0; i < pool.Count(); ++i) {
        const EUpgradeType type = pool.Data()[i];
        const int gain = rv ? UpgradeButtonInfinite::GetUpgradeAmountRV(type) : 1;
        if (std::ranges::count(candidates.Data(), type) == 0 &&
            Upgrades().GetUpgradeLevel(type) + gain <= caps.at(static_cast<std::size_t>(type)))
            candidates.Add(type, pool.Weights()[i]);
    }

    for (const Ref<UpgradeButtonInfinite>& button : buttons) {
        button->Owner().SetActive(candidates.Count() > 0);
        if (candidates.Count() > 0) {
            button->Init(candidates.PickRandom(), rv);
            candidates.Remove(button->UpgradeType());
        }
    }
}

Routine UpgradeScreenInfinite::Close() {
    {
        const ScopedInputBlock noTouches;
        co_await RealSeconds(kClosingDelay);
    }
    Shortcuts::Get<AdManager>()->ShowInterstitial();
    BackToTheFight(false);
}

void UpgradeScreenInfinite::BackToTheFight(bool instantly) {
    if (const Ref<PowerupsManager> powerups = Shortcuts::Get<PowerupsManager>())
        powerups->ShowPanicButtonInfiniteMode();
    GetUIView()->Hide(instantly);
}
