#include "app/load_phases.h"

#include "combat/effects/death_fx.h"
#include "combat/zombies/zombie_animator.h"
#include "core/components/device_settings.h"
#include "core/items/item_system.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameters_manager.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/save_game_on_quit.h"
#include "core/save/save_manager.h"
#include "core/skins/skin_system.h"
#include "core/states/game_state_manager.h"
#include "core/time/away_pause.h"
#include "core/time/pause_manager.h"
#include "core/util/application_helper.h"
#include "debug/console/ingame_log.h"
#include "debug/console/log_notification_gui.h"
#include "debug/menu/debug_manager.h"
#include "debug/performance/performance_gui.h"
#include "economy/chests/treasure_chest_object.h"
#include "economy/pickups/coin.h"
#include "economy/pickups/item.h"
#include "economy/products/product_holdings.h"
#include "engine/base/log.h"
#include "remote_config/startup/sdk_startup.h"
#include "remote_config/tuning/game_parameter_ab_applier.h"
#include "services/ads/ad_manager.h"
#include "services/analytics/analytic_manager.h"
#include "services/mediation/application_events.h"
#include "services/notifications/notification_manager.h"
#include "services/rating/rating_manager.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/themes/theme_manager.h"
#include "ui_framework/transitions/screen_transition_handler.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/ui_shine_effect.h"
#include "world/base/section.h"
#include "world/defences/npc_shooter_holder.h"
#include "world/intro/world_scenario.h"
#include "world/tutorial/ftue_arrow.h"

namespace {

struct LoadHook {
    LoadPhase phase;
    const char* name;
    void (*run)();
};

#define HOOK(phase, function) {LoadPhase::phase, #function, &function}

/// Within a phase, hooks run in this order.
constexpr LoadHook kHooks[] = {
    // First, so that the console hears what the others log.
    HOOK(Registration, IngameLog::Init),
    HOOK(Registration, SaveManager::RunOnStart),
    HOOK(Registration, QLevelManager::RunOnStart),
    HOOK(Registration, Section::RunOnStart),
    HOOK(Registration, WorldScenario::ResetData),
    HOOK(Registration, FTUEArrow::RunOnStart),
    HOOK(Registration, PauseManager::RunOnStart),
    HOOK(Registration, MasterPool::Reset),
    HOOK(Registration, MasterPoolReference::RunOnStart),
    HOOK(Registration, DeathFX::ResetData),
    HOOK(Registration, ZombieAnimator::RunOnStart),
    HOOK(Registration, NPCShooterHolder::ResetData),
    HOOK(Registration, TreasureChestObject::ResetData),
    HOOK(Registration, Item::RunOnStart),
    HOOK(Registration, Coin::RunOnStart),
    HOOK(Registration, UIViewManager::RunOnStart),
    HOOK(Registration, ShineEffectHandler::RunOnStart),
    HOOK(Registration, I18n::RunOnStart),
    HOOK(Registration, IPayer::RunOnStart),
    HOOK(Registration, CurrencyFXUI::RunOnStart),
    HOOK(Registration, PerformanceManager::RunOnStart),
    HOOK(Registration, Dasko::Sdk::SdkStartup::OnApplicationLoad),
    HOOK(Registration, GameParameterABApplier::RunOnStart),

    HOOK(AfterCodeLoad, GameParametersManager::Init),
    HOOK(AfterCodeLoad, ItemSystem::RunOnStart),
    HOOK(AfterCodeLoad, SkinManager::RunOnStart),
    HOOK(AfterCodeLoad, ThemeManager::RunOnStart),
    HOOK(AfterCodeLoad, ProductHoldings::RunOnStart),

    // First, because other hooks of this phase subscribe to it.
    HOOK(BeforeFirstScene, GameStateManager::RunOnStart),
    HOOK(BeforeFirstScene, QLevelManager::InitLevelManager),
    HOOK(BeforeFirstScene, SaveGameOnQuit::RunOnStart),
    HOOK(BeforeFirstScene, AwayPause::RunOnStart),
    HOOK(BeforeFirstScene, UIViewManager::RunOnStartLate),
    HOOK(BeforeFirstScene, ScreenTransitionHandler::RunOnStart),
    HOOK(BeforeFirstScene, OnGUIManager::RunOnStart),
    HOOK(BeforeFirstScene, DebugManager::RunOnStart),
    HOOK(BeforeFirstScene, AdManager::RunOnStart),
    HOOK(BeforeFirstScene, NotificationManager::RunOnStart),
    HOOK(BeforeFirstScene, RatingManager::RunOnStart),

    HOOK(AfterFirstScene, ApplicationHelper::RunOnStart),
    HOOK(AfterFirstScene, ThemeManager::RunOnStartLate),
    HOOK(AfterFirstScene, IngameLog::LateInit),
    HOOK(AfterFirstScene, LogNotificationGUI::RunOnStart),
    HOOK(AfterFirstScene, PerformanceGUI::OnInit),
    HOOK(BeforeFirstScene, AnalyticManager::RunOnStart),

    HOOK(AfterFirstScene, Dasko::Sdk::MediationMax::GameClock::Init),
    HOOK(AfterFirstScene, Dasko::Sdk::SdkStartup::OnFirstSceneLoaded),
};

} // namespace

void RunLoadPhase(LoadPhase phase) {
    for (const LoadHook& hook : kHooks) {
        if (hook.phase != phase)
            continue;
        try {
            hook.run();
        } catch (const AssetError&) {
            throw;
        } catch (...) {
            Log::Exception(hook.name);
        }
    }
}

void RunLoadPhasesBeforeFirstScene() {
    SettingsAssets::LoadAll();
    RunLoadPhase(LoadPhase::Registration);
    RunLoadPhase(LoadPhase::AfterCodeLoad);
    RunLoadPhase(LoadPhase::BeforeFirstScene);
}
