#include "screens/powerups/powerup_selection.h"

#include "combat/player/player_controller.h"
#include "combat/powerups/powerup.h"
#include "combat/powerups/powerups_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/shop/shop_payments.h"
#include "services/ads/rewarded_ad_button.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(PowerupSelectionScreen);
REGISTER_COMPONENT(PowerupSelectionButton);

namespace {

// In `SlotCosts`; any other number is a price in gems.
constexpr int kCostsNothing = 0;
constexpr int kCostsVideo = 1;

bool HasChosen() {
    return Shortcuts::Get<PlayerController>()->IsPowerupSelected();
}

} // namespace

void PowerupSelectionScreen::Describe(Fields& fields) {
    using Self = PowerupSelectionScreen;
    fields.Required("m_puChoiceUI", m_puChoiceUI);
    fields.Required("m_carouselPU", m_carouselPU);
    fields.Operation("StunPowerupSelected", this, &Self::StunPowerupSelected);
    fields.Operation("StrikePowerupSelected", this, &Self::StrikePowerupSelected);
    fields.Operation("ShieldPowerupSelected", this, &Self::ShieldPowerupSelected);
    fields.Operation("TankPowerupSelected", this, &Self::TankPowerupSelected);
    fields.Operation("DynamitePowerupSelected", this, &Self::DynamitePowerupSelected);
    fields.Operation("FuryPowerupSelected", this, &Self::FuryPowerupSelected);
    fields.Operation("MinePowerUpSelected", this, &Self::MinePowerUpSelected);
    fields.Operation("MeteorPowerupSelected", this, &Self::MeteorPowerupSelected);
    fields.Operation("OnNoThanksSelected", this, &Self::OnNoThanksSelected);
}

void PowerupSelectionScreen::OnStart() {
    const bool usesCarousel = Shortcuts::GameParameters().PowerUpCarouselRv;
    m_carouselPU->SetActive(usesCarousel);
    m_puChoiceUI->SetActive(!usesCarousel);
}

void PowerupSelectionScreen::Select(PowerupType type) {
    PowerupsManager& powerups = *Shortcuts::Get<PowerupsManager>();
    if (!HasChosen())
        powerups.SelectPowerup(powerups.GetPowerup(type));
}

void PowerupSelectionButton::Describe(Fields& fields) {
    fields.Required("m_powerupType", m_powerupType);
    fields.Required("m_normalButton", m_normalButton);
    fields.Required("m_RVButton", m_RVButton);
    fields.Required("m_normalCard", m_normalCard);
    fields.Required("m_RVCard", m_RVCard);
    fields.Required("m_cardImage", m_cardImage);
    fields.Required("m_powerupImage", m_powerupImage);
    fields.Required("m_powerupName", m_powerupName);
    fields.Required("m_nonRvContainer", m_nonRvContainer);
    fields.Required("m_freeText", m_freeText);
    fields.Required("m_gemText", m_gemText);
    fields.Required("m_gemIcon", m_gemIcon);
    fields.Required("m_spinner", m_spinner);
    fields.Required("m_timer", m_timer);
    fields.Required("m_rvIcon", m_rvIcon);
}

void PowerupSelectionButton::OnCreate() {
    m_image = GetComponent<Image>();
    m_rewardedAdButton = GetComponent<RewardedAdButton>();
    m_rewardedAdButton->SetAdName(fmt::format("PowerUp_{}", EnumName(m_powerupType)));
    UIButton& button = *GetComponent<UIButton>();
    button.PreventPlayFeedbackAutomatically = false;
    button.GetButton().OnClick.Add(this, &PowerupSelectionButton::OnClick);
}

void PowerupSelectionButton::TryParse() {
    m_powerupImage->SetSprite(Shortcuts::Get<PowerupsManager>()->GetPowerup(m_powerupType)->SelectionImage);
    m_powerupName->SetTextFast("ui_powerup_item_" + Strings::ToLower(EnumName(m_powerupType)));

    const GameSaveData& save = Shortcuts::SaveData();
    m_isUsingFreePass = save.FreePowerups > 0;
    std::optional<int> cost = m_isUsingFreePass ? kCostsNothing : ReadSlotCost();
    if (cost && save.IsPowerupFree)
        cost = kCostsNothing;
    if (cost) {
        // The slots are shuffled, so nothing of an earlier price may stay.
        m_buttonType = cost == kCostsNothing ? ButtonType::Free : ButtonType::Gem;
        m_gemsToBuyPowerup = cost == kCostsVideo ? 0 : *cost;
    }

    const bool isVideoCard = cost == kCostsVideo;
    m_gemText->SetText(std::to_string(m_gemsToBuyPowerup));
    m_image->SetSprite(isVideoCard ? m_RVButton : m_normalButton);
    m_cardImage->SetSprite(isVideoCard ? m_RVCard : m_normalCard);
    EnableRVMode(isVideoCard);
}

std::vector<int> PowerupSelectionButton::ParseSlotCosts(std::string_view text) {
    std::vector<int> costs;
    for (const std::string& entry : Strings::Split(text, '_')) {
        const std::optional<int> cost = Strings::ParseInt(entry);
        if (!cost)
            return {};
        costs.push_back(*cost);
    }
    return costs;
}

std::optional<int> PowerupSelectionButton::ReadSlotCost() {
    const std::string& text = Shortcuts::GameParameters().SlotCosts.Value();
    m_slotcosts = ParseSlotCosts(text);
    m_siblingIndex = Owner().Parent()->SiblingIndex();
    if (m_siblingIndex < std::ssize(m_slotcosts))
        return m_slotcosts[m_siblingIndex];
    Log::Error("SlotCosts \"{}\" gives no cost for slot {}", text, m_siblingIndex);
    return std::nullopt;
}

void PowerupSelectionButton::EnableRVMode(bool isVideoCard) {
    m_enableRVMode = isVideoCard;
    m_rewardedAdButton->SetEnabled(isVideoCard);
    m_nonRvContainer->SetActive(!isVideoCard);
    m_freeText->SetActive(m_buttonType == ButtonType::Free);
    m_gemIcon->SetActive(m_buttonType == ButtonType::Gem);
    m_gemText->Owner().SetActive(m_buttonType == ButtonType::Gem);
    UpdateUI();
    if (isVideoCard)
        TrackPowerupEvent("RV_Suggested", m_powerupType);
}

void PowerupSelectionButton::OnUpdate() {
    if (m_enableRVMode)
        UpdateUI();
}

void PowerupSelectionButton::UpdateUI() {
    m_rvIcon->SetActive(m_enableRVMode && m_rewardedAdButton->IsReady());
    m_spinner->SetActive(m_enableRVMode && !m_rewardedAdButton->IsReady());
    m_timer->SetActive(false);
}

UIButton::FeedbackType PowerupSelectionButton::GetFeedback() {
    return UIButton::FeedbackFor(ShopPayments::CanAffordGems(m_gemsToBuyPowerup));
}

void PowerupSelectionButton::OnClick() {
    // The view is on its way out.
    if (HasChosen())
        return;
    if (m_enableRVMode)
        OnRVButtonPressed();
    else
        OnPowerupSelect();
}

void PowerupSelectionButton::OnPowerupSelect() {
    if (m_buttonType == ButtonType::Gem) {
        if (GetFeedback() == UIButton::FeedbackType::FAILURE)
            return;
        ShopPayments::TakeGems(m_gemsToBuyPowerup);
        DaskoTolva::Bridge().TrackResourceEvent(ResourceFlowType::Sink, "hard_currency",
                                                static_cast<float>(m_gemsToBuyPowerup), "purchase",
                                                EnumName(m_powerupType));
    } else if (std::exchange(m_isUsingFreePass, false)) {
        --Shortcuts::SaveData().FreePowerups;
    }
    m_rewardedAdButton->OnRewarded()();
}

void PowerupSelectionButton::OnRVButtonPressed() {
    TrackPowerupEvent("RV_Taken", m_powerupType);
    const int watched = ++Shortcuts::SaveData().PowerupRvWatched;
    Log::Info("Adaptive Powerup RV Increment: {}", watched);
    m_rewardedAdButton->OnClick();
}
