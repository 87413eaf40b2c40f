// Set-up shortcuts for the base.

#include "driver.h"
#include "engine/scene/scene.h"
#include "screens/upgrades/upgrade_button.h"
#include "ui_framework/views/ui_view.h"
#include "world/defences/npc_shooter_holder.h"

REGISTER_COMMAND("dismiss shooters", [](Driver&, Arguments&) {
    for (const Ref<NPCShooterHolder>& holder : Scenes::FindAll<NPCShooterHolder>())
        holder->Owner().SetActive(false);
});

REGISTER_COMMAND("deal upgrade videos", [](Driver& driver, Arguments&) {
    constexpr int kMostDraws = 100;
    for (const Ref<UpgradeButton>& button : Scenes::FindAll<UpgradeButton>()) {
        // Hidden buttons are left as they are, without a draw.
        if (!button->GetUIView()->IsVisible())
            continue;
        // Draws again until the button stops answering FAILURE. The limit of 100 keeps a button
        // that stays in FAILURE for another reason from holding up the script.
        for (int draw = 0; draw < kMostDraws && button->GetFeedback() == UIButton::FeedbackType::FAILURE; ++draw)
            button->UpdateFreeUpgradeProbability();
        // Refreshes once, after the last draw, so the button shows its outcome.
        button->Refresh();
    }
    driver.Settle();
});
