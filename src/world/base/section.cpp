/*
 * Keeps the price, the coins paid and the unlocked state of a part of the base. On creation it
 * works out the price, lays the saved record over its fields, sets its object active or not, and
 * enters itself in the map that Find searches. After that, Pay adds coins until the cost is
 * covered and then calls UnlockSection, which shows the section, tells the listeners and saves.
 */
#include "world/base/section.h"

#include "combat/player/player_controller.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/strings.h"
#include "engine/platform/haptics.h"
#include "services/analytics/analytic_manager.h"
#include "world/base/dynamic_room_unlock.h"
#include "world/game_logic.h"
#include "world/worlds/world_manager.h"

// Before everything in it, which stays uncreated while it is locked.
REGISTER_COMPONENT(Section, -10);

namespace {

constexpr float kLargeBaseCostFactor = 2.5f;
constexpr float kUnlockSeconds = 0.3f;

int Scaled(int cost, float factor) {
    return Math::RoundToInt(static_cast<float>(cost) * factor);
}

// Pieces that are not integers are logged and left out, so later ones move up: "10_x_30" gives
// {10, 30}.
std::vector<int> ParseIntegers(const std::string& list) {
    std::vector<int> numbers;
    for (const std::string& piece : Strings::Split(list, '_')) {
        if (const std::optional<int> number = Strings::ParseInt(piece))
            numbers.push_back(*number);
        else
            Log::Info("The string cannot be parsed as an integer.");
    }
    return numbers;
}

} // namespace

// An entry whose object has been destroyed counts as absent, which frees its id for a new section.
Ref<Section> Section::Find(const std::string& uniqueId) {
    const auto found = AllSections.find(uniqueId);
    return found != AllSections.end() && found->second && !found->second->Owner().IsDestroyed() ? found->second
                                                                                                : nullptr;
}

std::vector<int> Section::ParseRoomUnlockCost() {
    return ParseIntegers(Shortcuts::GameParameters().RoomsNewUnlockCosts.Value());
}

std::vector<int> Section::ParseRoomUnlockLevels() {
    return ParseIntegers(Shortcuts::GameParameters().RoomsNewUnlockLevels.Value());
}

void Section::Describe(Fields& fields) {
    fields.Required("m_uniqueId", m_uniqueId);
    fields.Optional("m_cost", m_cost);
    fields.Optional("m_objectsToDisableOnUnlock", m_objectsToDisableOnUnlock);
    fields.Optional("Unlocked", Unlocked);
    fields.Optional("CanUnlockSection", CanUnlockSection);
    fields.Optional("Hidden", Hidden);
}

void Section::OnCreate() {
    // Has to come before the saved coins are compared with the cost. With 300 paid towards 400 and
    // a price that is now 250, the section opens.
    SetCostOfSection();
    auto& saved = Shortcuts::SaveData().SectionData;
    if (const auto entry = saved.find(m_uniqueId); entry != saved.end()) {
        // The price may have dropped below what was paid.
        if (entry->second.CoinSpent >= m_cost)
            entry->second.Unlocked = true;
        Unlocked = entry->second.Unlocked;
        CoinSpent = entry->second.CoinSpent;
    }

    Owner().SetActive(Unlocked);
    if (Unlocked) {
        for (const Ref<Object>& object : m_objectsToDisableOnUnlock)
            object->SetActive(false);
    }

    if (Find(m_uniqueId))
        Log::Error("Multiple sections with the same name {}", m_uniqueId);
    else
        AllSections[m_uniqueId] = this;
}

void Section::OnDestroy() {
    // A duplicate that was never entered, or an old section whose id has been taken over, must not
    // remove the entry of another.
    if (const auto entry = AllSections.find(m_uniqueId); entry != AllSections.end() && entry->second.Get() == this)
        AllSections.erase(entry);
}

// A tuned price of at least 1 is used as it is; 0, or the -1 for a missing room, falls through to
// the usual one. That one is scaled in place, so a second call would multiply it again. A cost of
// 100 with a multiplier of 1.5 becomes 150, and 375 once enough sections are unlocked.
void Section::SetCostOfSection() {
    const RoomUnlockSystem& table = Shortcuts::Get<DynamicRoomUnlock>()->Table();
    if (table.dynamicRoomCostEnable && Strings::Contains(m_uniqueId, "Z")) {
        if (const int tuned = table.GetRoomUnlockCost(m_uniqueId); tuned >= 1) {
            m_cost = tuned;
            return;
        }
    }
    m_cost = Scaled(m_cost, Shortcuts::Get<WorldManager>()->GetCoinMultiplier());
    if (static_cast<float>(Shortcuts::Get<GameLogic>()->SectionUnlocked) >=
        Shortcuts::GameParameters().SectionCostFactorMinSectionUnlocked)
        m_cost = Scaled(m_cost, kLargeBaseCostFactor);
}

// Coins beyond the cost are cut off and not handed back: with 90 of 100 paid, 20 more first gives
// 110 and then 100. Listeners are told of both values, so they have to cope with a sum above the
// cost.
void Section::Pay(int amount) {
    if (amount == 0)
        return;
    CoinSpent += amount;
    OnGoldUpdated();
    if (CoinSpent < m_cost) {
        UpdateSaveData();
        return;
    }
    CoinSpent = m_cost;
    OnGoldUpdated();
    UnlockSection();
    // Sent once for the whole cost and not for each instalment.
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Sink, "soft_currency",
                                                          static_cast<float>(CoinSpent), "base", "unlockSection");
}

void Section::UnlockSection() {
    // A repeated call must not replay the effects or raise the event again.
    if (Unlocked)
        return;
    Unlocked = true;
    Owner().SetActive(true);
    if (const Ref<PlayerController>& player = Shortcuts::Get<GameLogic>()->Player())
        player->OnUnlockSection(*this);
    Audio::Play("Unlock_Section");
    Haptics::Play(HapticPreset::Selection);

    m_growth = Tween::Scale(Owner(), 1, kUnlockSeconds).From(0).Ease(Ease::OutBack);
    for (const Ref<Object>& object : m_objectsToDisableOnUnlock)
        Tween::Scale(object, 0, kUnlockSeconds).OnComplete([object] { object->SetActive(false); });

    // Listeners already find the section unlocked and active, and what they change in its coins
    // still gets into the record.
    OnUnlocked();
    UpdateSaveData();
}

void Section::UpdateSaveData() {
    Shortcuts::SaveData().SectionData[m_uniqueId] = {.Unlocked = Unlocked, .CoinSpent = CoinSpent};
}

void Section::SetHidden(bool hidden) {
    if (Hidden == hidden)
        return;
    // Listeners have to go by the argument, since the field still holds the old value.
    OnHiddenStateChanged(hidden);
    Hidden = hidden;
}
