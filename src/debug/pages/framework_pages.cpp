// The pages of the framework's services: saves, language, notifications, ads, money and levels.

#include "combat/player/player_controller.h"
#include "core/items/currency.h"
#include "core/items/inventory.h"
#include "core/levels/level_settings.h"
#include "core/levels/q_level_manager.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "debug/menu/debug_manager.h"
#include "debug/pages/debug_page.h"
#include "engine/platform/preferences.h"
#include "engine/scene/engine.h"
#include "services/ads/ad_manager.h"
#include "services/notifications/notification_manager.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"
#include "ui_framework/localisation/i18n.h"
#include "world/modes/away_mode.h"

namespace {

// Manages the save slots. Two of them matter: the active slot, which this run uses, and the
// current slot, which the next boot will load. They differ from the moment another slot is chosen
// until the restart.
class SaveManagerDebugMenu : public DebugPage {
public:
    SaveManagerDebugMenu() : DebugPage("Save", kTools) {}

private:
    static constexpr float kLoadWidth = 44;
    static constexpr float kAddWidth = 92;
    static constexpr Color kDarkGreen{0, 0.66f, 0, 1};

    void Draw() override {
        SaveManager& saves = SaveManager::Instance();
        // The page holds its own list, so removing a slot from within a row does not disturb the
        // loop.
        const std::vector<std::string> slots = saves.GetAllSaveSlots();
        // Also a copy: pressing "Load" in one row does not change how the rows after it are drawn
        // until the next frame.
        const std::string nextSlot = saves.GetCurrentSlot();
        BetterGUI::Label("Slots will be reloaded after reboot!", DebugColors::kYellow);
        BetterGUI::Label("<b>Save slots:</b>");
        for (const std::string& slot : slots)
            BetterGUI::Scope(slot, [&] { DrawSaveSlot(slot, slot == nextSlot, slot == saves.GetActiveSlot()); });

        BetterGUI::TextField("NewSlot", m_newSlotName, BetterGUI::WidthLeft(kAddWidth + kGap));
        // Trimmed in each frame, so that two slots cannot differ only by blanks at the ends.
        m_newSlotName = std::string(Strings::Trim(m_newSlotName));
        BetterGUI::AlignRight(kAddWidth);
        // An empty name or one already in the list leaves the button disabled.
        const bool isNew = !m_newSlotName.empty() && std::ranges::find(slots, m_newSlotName) == slots.end();
        if (ButtonIf(isNew, "Add new slot", kAddWidth))
            saves.AddSlot(std::exchange(m_newSlotName, {}));

        BetterGUI::Separator();
        BetterGUI::Label("App will stop if save data is reset!");
        // The order matters: the data is cleared, then saving stops, and only then is the quit
        // requested, so that the old game is not saved over the reset.
        if (BetterGUI::Button("Reset current slot save data", BetterGUI::kFill)) {
            saves.ResetData();
            // The old game runs to the end of this frame, and pays what it still owes as it quits.
            saves.StopSaving();
            Engine::Get().RequestQuit();
        }
        // Unlike the reset above, this leaves saving on as the app quits.
        if (RedButtonIf(true, "Kill App", BetterGUI::kFill))
            Engine::Get().RequestQuit();
    }

    // The label puts the active slot first and the colour puts the next one first, so both facts
    // can be read. With A running and B chosen, A is "Currently: A" in dark green and B is "Will
    // load: B" in bright green. With A in both roles, it is "Currently: A" in bright green.
    static void DrawSaveSlot(const std::string& slot, bool isNext, bool isActive) {
        // The two buttons and the gap between them take 44 + 4 + 22 = 70; the label leaves one gap
        // more.
        constexpr float kButtonsWidth = kLoadWidth + kGap + kSmallButton;
        const std::string label = isActive ? "Currently: " + slot : isNext ? "Will load: " + slot : slot;
        const Color color = isNext ? DebugColors::kGreen : isActive ? kDarkGreen : Color::White();
        BetterGUI::Label(label, color, BetterGUI::WidthLeft(kButtonsWidth + kGap));
        BetterGUI::AlignRight(kButtonsWidth);
        // This only marks the slot for the next boot. Pressing it on the active slot takes back an
        // earlier choice.
        if (ButtonIf(!isNext, "Load", kLoadWidth))
            SaveManager::Instance().SetSlotToLoadOnNextBoot(slot);
        BetterGUI::SameLine(kGap);
        // Neither slot in use can be removed: this run still needs the one, and the next boot the
        // other.
        if (RedButtonIf(!isNext && !isActive, "X", kSmallButton))
            SaveManager::Instance().RemoveSlot(slot);
    }

    std::string m_newSlotName;
};

// Overrides the language through a preference and not through the save, so the choice does not
// depend on the slot.
class I18nDebugMenu : public DebugPage {
public:
    I18nDebugMenu() : DebugPage("Language", kTools) {}

private:
    void Draw() override {
        constexpr std::string_view kKey = I18n::kOverrideLanguageKey;
        BetterGUI::Label("Current Language: " + I18n::LoadedLanguage());
        BetterGUI::Separator();
        BetterGUI::Label("Override Language:");
        // There is something to reset only while an override is stored, so the button is left out
        // otherwise.
        if (Preferences::Has(kKey)) {
            BetterGUI::SameLine();
            if (BetterGUI::Button("Reset override", BetterGUI::kFill)) {
                Preferences::Remove(kKey);
                Reload();
            }
        }
        // A copy, since reloading replaces the table.
        for (const std::string& language : std::vector(I18n::SupportedLanguages())) {
            // The mark follows the override and not the language that is loaded.
            const char* mark = Preferences::GetString(kKey) == language ? "> " : "";
            if (BetterGUI::Button(fmt::format("{0}Set {1}##Set {1}", mark, language), BetterGUI::kFill)) {
                Preferences::SetString(kKey, language);
                Reload();
            }
        }
    }

    // Call this after the preference has been set or removed, since the language is chosen again
    // from what is stored. Saving first keeps the choice for the next run.
    static void Reload() {
        Preferences::Save();
        I18n::UpdateLanguage();
    }
};

class NotificationDebugMenu : public DebugPage {
public:
    NotificationDebugMenu() : DebugPage("Notifications", kTools) {}

private:
    void Draw() override {
        // The time is absolute and counted from the press. Half a minute is enough to put the app
        // in the background first.
        if (BetterGUI::Button("Send Notification in 30 seconds", BetterGUI::kFill)) {
            Shortcuts::Get<NotificationManager>()->ScheduleNotification(
                DateTime::Now() + TimeSpan::FromSeconds(30), {"Test Notification", "This is a test notification"});
        }
    }
};

// The toggles work on the ad manager's own flags, so a change takes effect without a further step,
// except for banners, which may be on the screen already.
class AdManagerDebugMenu : public DebugPage {
public:
    AdManagerDebugMenu() : DebugPage("Advertising", kTools) {}

private:
    void Draw() override {
        AdManager& ads = *Shortcuts::Get<AdManager>();
        BetterGUI::Toggle("Disable Interstitials", ads.InterstitialAdsDisabled);
        if (BetterGUI::Toggle("Disable Banners", ads.BannerAdsDisabled)) {
            // The toggle has already stored the new value, so the flag tells which way it went. A
            // banner is loaded again before it is shown, since disabling destroyed it.
            if (ads.BannerAdsDisabled) {
                ads.DestroyBanner();
            } else {
                ads.LoadBanner();
                ads.ShowBanner();
            }
        }
        BetterGUI::Toggle("Disable Rewarded Ads", ads.RewardedAdsDisabled);
        BetterGUI::Toggle("Details On Stand-ins", Dasko::Sdk::Ads::Dummy::DummyFullScreenAd::AreDetailsShown);

        DebugTags& tags = Shortcuts::Get<DebugManager>()->DebugManagerTag();
        tags["dm_ads_disable_interstitials"] = ads.InterstitialAdsDisabled;
        tags["dm_ads_disable_banners"] = ads.BannerAdsDisabled;
        tags["dm_ads_disable_rewarded"] = ads.RewardedAdsDisabled;
    }
};

// Lists the currencies, each with one row of amounts to take away and one to add.
class CurrencyDebugMenu : public DebugPage {
public:
    CurrencyDebugMenu() : DebugPage("Currency", kCheats) {}

private:
    // This list and the captions below are matched by index: "10k" stands fifth, as 10000 does. A
    // new step has to go into both at the same position.
    static constexpr float m_currencyStep[] = {1, 10, 100, 1000, 10000, 100000};
    static constexpr const char* m_currencyStepString[] = {"1", "10", "100", "1k", "10k", "100k"};

    void Draw() override {
        GInventory& wallet = Shortcuts::Inventory();
        for (const Ref<GCurrency>& currency : Shortcuts::Get<GCurrencyList>()->Currencies) {
            // The amounts are the same for all currencies, so the asset's name keeps their buttons
            // apart.
            BetterGUI::Scope(currency->AssetName(), [&] {
                BetterGUI::Label(fmt::format("{}: {}", currency->CurrencyName, wallet.GetMoney(currency)));
                // A press on "-1k" takes 1000 away; in the row without a sign, "1k" adds 1000. No
                // value means that nothing was pressed in this frame.
                if (const std::optional<float> step = DrawSteps("-"))
                    wallet.RemoveMoney(currency, *step);
                if (const std::optional<float> step = DrawSteps(""))
                    wallet.AddMoney(currency, *step);
            });
        }
    }

    static std::optional<float> DrawSteps(const std::string& sign) {
        const float width = BetterGUI::ColumnWidth(std::size(m_currencyStep));
        std::optional<float> pressed;
        // The loop goes on after a press, so the row is drawn whole in that frame too.
        for (std::size_t i = 0; i < std::size(m_currencyStep); ++i) {
            if (i > 0)
                BetterGUI::SameLine();
            if (BetterGUI::Button(sign + m_currencyStepString[i], width))
                pressed = m_currencyStep[i];
        }
        return pressed;
    }
};

class LevelDebugMenu : public DebugPage {
public:
    LevelDebugMenu() : DebugPage("Level System", kCheats) {}

    // The settings are used unchecked, so they must be set whenever the menu asks which pages to
    // list, even outside the game scene.
    bool IsMenuUsable() const override { return Shortcuts::Get<LevelSettings>()->UseLevelSystem; }

private:
    void Draw() override {
        QLevelManager& levels = Shortcuts::LevelManager();
        BetterGUI::Label(fmt::format("Current Level {}", levels.CurrentLevelIndex()));
        BetterGUI::TextField("Level", m_levelToLoadText, BetterGUI::ColumnWidth(2));
        BetterGUI::SameLine();
        if (BetterGUI::Button("Set Level", BetterGUI::kFill)) {
            // Text that is no number changes nothing, and a negative number counts as 0: "-3" sets
            // level 0.
            if (const std::optional<int> index = Strings::ParseInt(m_levelToLoadText))
                levels.SetCurrentLevelIndex(std::max(*index, 0));
        }

        BetterGUI::Separator();
        BetterGUI::Label("Game Over will reload level. You can trigger it manually.");
        // Read once, so that the caption and the disabled state agree. Outside a level, the
        // caption says what is needed first.
        const bool inLevel = Shortcuts::GameStateManager().State() == EGameState::INGAME;
        if (ButtonIf(inLevel, inLevel ? "Trigger Game Over" : "Launch level to trigger game over", BetterGUI::kFill))
            TriggerGameOver();
    }

    // This page can be drawn without the game scene, so the player is tested before use. Outside
    // those modes the state is set directly, and the player is not killed.
    static void TriggerGameOver() {
        // The arena and infinite mode have their own way home; the defeat screen would leave the player out there.
        if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>(); player && AwayMode::IsUnderWay())
            player->Die(EZombieType::NORMAL, 0);
        else
            Shortcuts::GameStateManager().SetState(EGameState::GAMEOVER);
    }

    // Starts at 0 and is not filled from the current level.
    std::string m_levelToLoadText = "0";
};

} // namespace

// The order of these lines does not matter, as the registry sorts by place. The tools lie between
// 40 and 80, and the two cheats follow the game's own, which end at 170.
REGISTER_DEBUG_MENU(AdManagerDebugMenu, 40);
REGISTER_DEBUG_MENU(SaveManagerDebugMenu, 50);
REGISTER_DEBUG_MENU(I18nDebugMenu, 60);
REGISTER_DEBUG_MENU(NotificationDebugMenu, 80);
REGISTER_DEBUG_MENU(CurrencyDebugMenu, 180);
REGISTER_DEBUG_MENU(LevelDebugMenu, 190);
