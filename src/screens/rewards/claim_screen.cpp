/*
 * Pays a reward through the screen's own currency effects and drone bar, and writes a reward's
 * icon, amount and kind into card widgets. Pay puts its widgets into the override data, places
 * them, blocks input and hands over to the reward's Claim. The callback given to Claim ends the
 * payment and runs onEnd. OnCreate has to come first, as it stores the bar's scale before Pay
 * animates it.
 */
#include "screens/rewards/claim_screen.h"

#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/drone/drone_progress_bar_widget.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/widgets/input_blocker.h"

namespace {

constexpr float kPopSeconds = 0.3f;

const char* KindKey(RewardBase::RewardType type) {
    using enum RewardBase::RewardType;
    switch (type) {
    case GEM:
        return "ui_gems";
    case COIN:
        return "ui_coins";
    case DRONEMODULE:
        return "ui_drone";
    case SKIN:
        return "ui_skin";
    default:
        return nullptr;
    }
}

} // namespace

// An amount of 25 reads "x25". The text is written even where DisplayAmount then hides it.
void RewardDisplay::Show(const RewardBase& reward, const RewardBase::OverrideData& overrideData, Image& icon,
                         Text& amount) {
    reward.ShowIcon(icon, overrideData);
    amount.SetText(fmt::format("x{0}", reward.GetAmount(overrideData)));
    amount.Owner().SetActive(reward.DisplayAmount(overrideData));
}

bool RewardDisplay::ShowKind(const RewardBase& reward, TranslateTMP& label) {
    const char* key = KindKey(reward.rewardType);
    if (key)
        label.SetTextFast(key);
    return key != nullptr;
}

void ClaimScreen::Describe(Fields& fields) {
    fields.Required("m_coinFx", m_coinFx);
    fields.Required("m_hcFx", m_hcFx);
    fields.Required("m_droneProgressBarWidget", m_droneProgressBarWidget);
}

void ClaimScreen::OnCreate() {
    m_droneBarScale = m_droneProgressBarWidget->Owner().LocalScale();
    m_droneProgressBarWidget->Owner().SetActive(false);
}

bool ClaimScreen::IsCountingDroneParts() const {
    return m_droneProgressBarWidget->IsActiveAndEnabled();
}

void ClaimScreen::Pay(RewardBase& reward, RewardBase::OverrideData overrideData, Vec3 flyInFrom, Vec3 droneBarAt,
                      std::function<void()> onEnd) {
    overrideData.MainCurrencyFX = m_coinFx;
    overrideData.HcCurrencyFX = m_hcFx;
    overrideData.DroneProgressBarWidget = m_droneProgressBarWidget;
    overrideData.CurrencyFXDisplayQuantityText = true;
    m_coinFx->Owner().SetPosition(flyInFrom);
    m_hcFx->Owner().SetPosition(flyInFrom);
    const Ref<Object> droneBar = m_droneProgressBarWidget->Owner();
    droneBar->SetPosition(droneBarAt);

    // Set before Claim, because the callback may run inside that call; set afterwards, the flag
    // would stay true once the payment had ended.
    m_isPaying = true;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
    reward.Claim(overrideData, [self = Ref(this), droneBar, onEnd = std::move(onEnd)] {
        if (!self)
            return;
        self->m_isPaying = false;
        droneBar->SetActive(false);
        onEnd();
    });
    // The bar is switched off in OnCreate and after a payment, so if it is active here, this Claim
    // has turned it on. When the callback has already run, the bar is off again and no pop starts.
    if (IsCountingDroneParts())
        Tween::Scale(droneBar, m_droneBarScale, kPopSeconds).From(0).Ease(Ease::OutBack).Unscaled();
}
