#include "economy/pickups/pickup_text.h"

#include "core/items/currency.h"
#include "core/levels/base_level.h"
#include "core/levels/q_level_manager.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "ui_framework/widgets/text_fx.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"

REGISTER_COMPONENT(PickupText);

void PickupText::Add(const Ref<GCurrency>& currency, float amount, Vec3 position) {
    if (m_hauls.empty())
        BehaviourExt::InvokeAfter(this, m_gatherSeconds, [this] { ShowHauls(); });
    const auto known = std::ranges::find(m_hauls, currency, &Haul::currency);
    Haul& haul = known != m_hauls.end() ? *known : m_hauls.emplace_back(currency);
    haul.amount += amount;
    haul.position = position;
}

void PickupText::Describe(Fields& fields) {
    fields.Optional("m_gatherSeconds", m_gatherSeconds);
    fields.Optional("m_offset", m_offset);
}

void PickupText::OnCreate() {
    Shortcuts::InitSingleton(this);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &PickupText::OnEnterLobby});
}

void PickupText::ShowHauls() {
    for (const Haul& haul : std::exchange(m_hauls, {})) {
        const int worth = TakeWorth(haul);
        if (worth <= 0)
            continue;
        const Vec3 position = haul.position + m_offset * Vec3(m_side, 1, 1);
        m_side = -m_side;
        const Ref<Object> label = Shortcuts::Get<MasterPoolReference>()->GetCoinTextFXTemplate(haul.currency);
        MasterPool::SpawnObject<TextFX>(label, position)->Setup(position, fmt::format("+{}", worth), 0);
    }
}

int PickupText::TakeWorth(const Haul& haul) {
    // A run pays for its waves, and what its zombies drop is for show.
    if (InfiniteMode::IsRunning())
        return 0;
    const LevelLogic& flow = *Shortcuts::Get<LevelLogic>();
    if (!flow.UsingCustomEconomyData() || flow.IsInAlternateMode())
        return Math::RoundToInt(haul.amount);

    // This level's pay is fixed, whatever is picked up. So that the labels promise no more, they share it out.
    const Ref<BaseLevel> level = Shortcuts::LevelManager().CurrentLevel();
    if (!level || haul.currency != Shortcuts::MainCurrency() ||
        Shortcuts::GameStateManager().State() == EGameState::LOBBY)
        return 0;
    const int earned =
        Math::RoundToInt(level->GetCompletionPercent() * static_cast<float>(flow.GetCurrentLevelCoinsEarned(true)));
    return earned - std::exchange(m_announcedCoins, earned);
}
