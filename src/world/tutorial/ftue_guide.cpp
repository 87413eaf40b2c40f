#include "world/tutorial/ftue_guide.h"

#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/upgrades/money_fx.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "screens/story/narrator_dialogue_screen.h"
#include "screens/weapons/weapon_stat_panel.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/base/barricade.h"
#include "world/base/barricade_manager.h"
#include "world/base/section.h"
#include "world/tutorial/ftue_arrow.h"

REGISTER_COMPONENT(FTUEGuide);

namespace {

constexpr float kMarkSpacing = 0.9f;
constexpr float kMarksPerSecond = 2;
constexpr float kMarkHeight = 0.09f;
constexpr float kTrailMargin = 0.6f; ///< Left clear round the player.
constexpr float kGoalMargin = 1.6f;  ///< Round the halo, in which a sign would hide half a mark.
constexpr float kPlayerRadius = 0.4f;
constexpr float kReach = 1.8f;     ///< Of the widest circle that an arrow points at, and the player's own girth.
constexpr float kWorthADetour = 4; ///< Metres that the player rather walks than have a panel open on his way.

bool IsLeavingWorld() {
    const Ref<UIView> button = UIViewManager::GetGetAliveView("NextWorldButton");
    return button && button->IsVisible();
}

} // namespace

bool FTUEGuide::HasLedTo(Vec3 player) {
    return std::ranges::any_of(FTUEArrow::FTUEArrows, [player](const auto& arrow) {
        const Ref<FTUEGuide> guide = arrow.second->template GetComponent<FTUEGuide>();
        return guide && guide->IsLeading() && glm::distance(Math::Flat(guide->Position()), Math::Flat(player)) < kReach;
    });
}

void FTUEGuide::Describe(Fields& fields) {
    fields.Required("m_marker", m_marker);
    fields.Required("m_trail", m_trail);
    fields.Required("m_line", m_line);
    fields.Required("m_earnLine", m_earnLine);
    fields.Optional("m_detours", m_detours);
    fields.Optional("m_walls", m_walls);
    fields.Optional("m_triggers", m_triggers);
    fields.Optional("m_sectionId", m_sectionId);
    fields.Optional("m_leadsToRepair", m_leadsToRepair);
}

void FTUEGuide::OnLateUpdate() {
    if (Shortcuts::GameStateManager().State() != EGameState::LOBBY)
        return Give(Advice::None);
    // Whoever got this far without following the arrow has no more use for it.
    if (IsLeavingWorld())
        return Owner().SetActive(false);
    // Coins on their way to the pad have left the wallet, but not yet reached the price.
    const int underway = Shortcuts::Get<PlayerController>()->MoneyFX()->CurrentSpawnedValue();
    const float coins = Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()) + static_cast<float>(underway);
    const bool canPay = coins >= static_cast<float>(Price());
    Give(canPay ? Advice::GoThere : Advice::EarnCoins);
    Speak();
    if (m_leadsToRepair)
        MoveToDamagedBarricade();
    if (canPay)
        LayTrail();
}

int FTUEGuide::Price() const {
    if (m_leadsToRepair)
        return Shortcuts::GameParameters().BarricadeRepairPrice.Value();
    const Ref<Section> section = Section::Find(m_sectionId);
    return section ? section->Cost() - section->CoinSpent : 0;
}

void FTUEGuide::Give(Advice advice) {
    if (std::exchange(m_advice, advice) == advice)
        return;
    m_marker->SetActive(advice == Advice::GoThere);
    m_trail->SetActive(advice == Advice::GoThere);
    Hush();
    if (advice == Advice::EarnCoins)
        UIViewManager::ShowView("StartButton");
}

void FTUEGuide::Hush() {
    m_line->Hush();
    m_earnLine->Hush();
    m_hasSpoken = false;
}

void FTUEGuide::Speak() {
    // His words would lie over the pedestal's sign, which the last step has just brought the player to read.
    if (WeaponStatPanel::IsAnyOpen())
        return Hush();
    // The narrator types on game time, and would stop at his first letter during a close-up.
    if (Time::Scale() > 0 && !std::exchange(m_hasSpoken, true))
        (IsLeading() ? m_line : m_earnLine)->Say();
}

void FTUEGuide::MoveToDamagedBarricade() {
    const std::vector<Ref<Barricade>>& barricades = Shortcuts::Get<BarricadeManager>()->Barricades;
    const auto damaged = std::ranges::find_if(barricades, [](const auto& gate) { return gate->CanBeRepaired(); });
    if (damaged != barricades.end())
        Owner().SetPosition((*damaged)->Position() - (*damaged)->Owner().Forward() * kTrailMargin);
}

std::vector<Vec3> FTUEGuide::WayFrom(Vec3 start) const {
    struct Stop {
        Vec3 place;
        float cost = Math::kInfinity; ///< From there to the goal.
        const Stop* next = nullptr;
        bool isSettled = false;
    };
    std::vector<Stop> stops{{Position(), 0}, {start}};
    for (const Vec3& detour : m_detours)
        stops.push_back({detour});
    for (std::size_t round = 0; round < stops.size(); ++round) {
        const auto unsettledCost = [](const Stop& stop) { return stop.isSettled ? Math::kInfinity : stop.cost; };
        Stop& nearest = *std::ranges::min_element(stops, {}, unsettledCost);
        nearest.isSettled = true;
        for (Stop& stop : stops) {
            if (stop.isSettled)
                continue;
            if (const float cost = nearest.cost + LegCost(stop.place, nearest.place); cost < stop.cost)
                stop = {stop.place, cost, &nearest};
        }
    }

    std::vector<Vec3> way{start};
    for (const Stop* stop = stops[1].next; stop; stop = stop->next)
        way.push_back(stop->place);
    if (way.size() == 1)
        way.push_back(Position());
    return way;
}

float FTUEGuide::LegCost(Vec3 from, Vec3 to) const {
    if (Physics::Linecast(from + Math::kUp, to + Math::kUp, m_walls, Triggers::Ignore))
        return Math::kInfinity;
    const float length = glm::distance(from, to);
    std::array<CastHit, 8> hits;
    const int count = Physics::SphereCast(from + Math::kUp, kPlayerRadius, to - from,
                                          std::max(length - kGoalMargin, 0.0f), hits, m_triggers);
    // Where the player stands already, there is nothing left to avoid.
    const bool opensPanel =
        std::ranges::any_of(std::span(hits).first(count), [](const CastHit& hit) { return hit.distance > 0; });
    return length + (opensPanel ? kWorthADetour : 0);
}

void FTUEGuide::LayTrail() {
    const std::vector<Vec3> way = WayFrom(Math::Flat(Shortcuts::Get<PlayerController>()->Position()));
    float length = -kGoalMargin;
    for (std::size_t i = 1; i < way.size(); ++i)
        length += glm::distance(way[i - 1], way[i]);

    float along = kTrailMargin + std::fmod(static_cast<float>(Time::RealNow()) * kMarksPerSecond, 1.0f) * kMarkSpacing;
    std::size_t leg = 1;
    float legStart = 0;
    for (Object* mark : m_trail->ChildSpan()) {
        while (leg + 1 < way.size() && along > legStart + glm::distance(way[leg - 1], way[leg])) {
            legStart += glm::distance(way[leg - 1], way[leg]);
            ++leg;
        }
        const Vec3 direction = Math::Normalized(way[leg] - way[leg - 1]);
        mark->SetPosition(way[leg - 1] + direction * (along - legStart) + Math::kUp * kMarkHeight);
        mark->SetForward(direction);
        // They grow out of the player's feet and shrink into the goal.
        mark->SetLocalScale(Math::Clamp(std::min(along - kTrailMargin, length - along) / kTrailMargin, 0.0f, 1.0f));
        along += kMarkSpacing;
    }
}
