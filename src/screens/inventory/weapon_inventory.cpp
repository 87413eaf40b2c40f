/*
 * Passes requests to show a weapon on to its slot, plays an effect when the equipped weapon is
 * upgraded, and runs a guided tour as a chain of coroutines. The tour starts from OnFullyShown,
 * explains the slot states in FirstFTUERoutine and hands over to UpgradeFTUERoutine. HoldStill
 * switches scrolling off, and it comes back on at the end of the second routine, which also sets
 * the flag that keeps the tour from starting again. The upgrade subscription lasts from OnShow to
 * OnHiding.
 */
#include "screens/inventory/weapon_inventory.h"

#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/behaviour_ext.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/particles/particle_system.h"
#include "engine/platform/input.h"
#include "screens/inventory/inventory_tab.h"
#include "screens/inventory/weapon_grid_slot_provider.h"
#include "screens/inventory/weapon_inventory_stat_panel.h"
#include "screens/inventory/weapon_slot.h"
#include "screens/inventory/weapon_unlock_info.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(WeaponInventory);

namespace {

// Compared with `<`, so level indices up to 19 can start the guide and 20 cannot.
constexpr int kLevelsWithGuide = 20;
constexpr float kExplainPadding = 80;
constexpr float kTapPadding = 40;

// Real seconds.
constexpr float kSettleSeconds = 0.5f;
constexpr float kPopupSeconds = 0.3f;
// Presses this early in a wait are ignored, so that the tap that ended one step does not count for
// the next as well.
constexpr float kDeafSeconds = 0.2f;
constexpr float kShortestStep = 1;

// In the order of the explanations. A state that no slot is in is skipped: with every slot
// unlocked, just the first text appears.
constexpr std::pair<WeaponSlot::EState, const char*> kSlotTexts[] = {
    {WeaponSlot::EState::UNLOCKED, "ui_available_weapon"},
    {WeaponSlot::EState::LOCKED, "ui_purchase_weapon"},
    {WeaponSlot::EState::NOT_DISCOVERED, "ui_not_discovered_weapon"},
};

void Highlight(Object& target, float padding, bool canClick, const std::string& text) {
    Shortcuts::Get<FTUEHighlight>()->ShowOn(RectTransform::Of(target), {padding, padding, padding, padding}, canClick,
                                            text);
}

} // namespace

void WeaponInventory::Describe(Fields& fields) {
    fields.Required("m_upgradeFX", m_upgradeFX);
    fields.Required("m_grid", m_grid);
    fields.Required("m_upgradeButton", m_upgradeButton);
    fields.Required("m_goldButton", m_goldButton);
    fields.Required("m_goldButtonAlternative", m_goldButtonAlternative);
    fields.Required("m_popupToOpen", m_popupToOpen);
    fields.Required("m_scrollRect", m_scrollRect);
    fields.Required("m_overPlayerCopy", m_overPlayerCopy);
}

// Stops at the first grid that has a slot. A weapon in none of them, such as a premium one not yet
// discovered, goes to the stat panel and the unlock note instead.
void WeaponInventory::ShowWeapon(WeaponType type) {
    for (const Ref<WeaponGridSlotProvider>& grid : m_scrollRect->GetComponentsInChildren<WeaponGridSlotProvider>()) {
        if (const Ref<WeaponSlot> slot = grid->FindSlot(type))
            return slot->OnClick();
    }
    Shortcuts::Get<WeaponInventoryStatPanel>()->UpdateStats(type, false, false);
    Shortcuts::Get<WeaponUnlockInfo>()->Show(m_overPlayerCopy->Position(), type);
}

void WeaponInventory::OnShow() {
    Shortcuts::Get<WeaponManager>()->OnWeaponUpgraded.Add(this, &WeaponInventory::OnWeaponUpgraded);
}

void WeaponInventory::OnHiding() {
    if (const Ref<WeaponManager> weapons = Shortcuts::Get<WeaponManager>())
        weapons->OnWeaponUpgraded.RemoveAll(this);
}

void WeaponInventory::OnWeaponUpgraded(WeaponType type) {
    if (type == Shortcuts::SaveData().CurrentWeapon)
        m_upgradeFX->Play();
}

void WeaponInventory::OnFullyShown() {
    // The conditions are read at the end of the frame, not when this is queued, so a tab change
    // made in between counts.
    BehaviourExt::InvokeEndOfFrame(this, [this] {
        if (Shortcuts::Get<InventoryTab>()->CurrentTabType() == InventoryTab::ETabType::WEAPON &&
            !Shortcuts::SaveData().FirstInventoryFTUE &&
            Shortcuts::LevelManager().CurrentLevelIndex() < kLevelsWithGuide)
            StartRoutine(FirstFTUERoutine());
    });
}

Routine WeaponInventory::FirstFTUERoutine() {
    co_await HoldStill();
    const std::vector<Ref<WeaponSlot>> slots = m_grid->GetComponentsInChildren<WeaponSlot>();
    for (const auto& [state, textKey] : kSlotTexts) {
        // The first slot in this state stands for the others. Explain finishes after a tap, so the
        // texts come one after another.
        if (const auto slot = std::ranges::find(slots, state, &WeaponSlot::State); slot != slots.end())
            co_await Explain((*slot)->Owner(), textKey);
    }
    StartRoutine(UpgradeFTUERoutine());
}

// Needs the rifle's slot in m_grid. Without it the lesson is skipped, but the flag is still set
// and scrolling still restored.
Routine WeaponInventory::UpgradeFTUERoutine() {
    co_await HoldStill();
    const std::vector<Ref<WeaponSlot>> slots = m_grid->GetComponentsInChildren<WeaponSlot>();
    if (const auto rifle = std::ranges::find(slots, WeaponType::RIFLE, &WeaponSlot::WeaponType); rifle != slots.end()) {
        // The tap has to reach the slot, hence canClick. The wait for the popup has no time limit.
        Highlight((*rifle)->Owner(), kTapPadding, true, "");
        co_await Until([this] { return m_popupToOpen->IsVisible(); });
        co_await RealSeconds(kPopupSeconds);
        co_await Explain(m_upgradeButton->Owner(), "ui_upgrade_weapon");
        const Ref<RectTransform> gold = m_goldButton->Owner().IsActiveSelf() ? m_goldButton : m_goldButtonAlternative;
        co_await Explain(gold->Owner(), "ui_shine_weapon");
        m_popupToOpen->Hide();
    }
    // Set last, so a tour cut short before this point starts over the next time its conditions
    // hold.
    Shortcuts::SaveData().FirstInventoryFTUE = true;
    Shortcuts::Get<FTUEHighlight>()->Hide();
    m_scrollRect->SetEnabled(true);
}

// The input block is a local of this coroutine and ends with the wait. The scroll view stays
// disabled until UpgradeFTUERoutine enables it.
Routine WeaponInventory::HoldStill() {
    const ScopedInputBlock noTouches;
    m_scrollRect->SetEnabled(false);
    co_await RealSeconds(kSettleSeconds);
}

// Parameters taken by value live in the coroutine's frame, so they stay valid across the wait
// whatever becomes of the caller's own.
Routine WeaponInventory::Explain(Ref<Object> target, std::string textKey) {
    Highlight(*target, kExplainPadding, false,
              fmt::format("{}<br><size=64%><color=slate.lip>{}</color></size>", I18n::GetString(textKey),
                          I18n::GetString("story_tap_to_continue")));
    co_await WaitForInput(false);
}

// Ends once a press has been seen and the timer has reached one second. A press at 0.5 s is
// remembered and the step closes at about 1 s; one at 0.1 s is dropped and another is needed. With
// ignoreTimer the timer starts at 1, past both limits, so the first press ends the wait.
Routine WeaponInventory::WaitForInput(bool ignoreTimer) {
    float timer = ignoreTimer ? kShortestStep : 0;
    for (bool tapped = false; !tapped || timer < kShortestStep;) {
        timer += Time::UnscaledDelta();
        tapped = tapped || (timer > kDeafSeconds && Input::PointerPressed());
        co_await NextFrame();
    }
}
