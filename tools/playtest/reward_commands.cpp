/*
 * Works reward cards and priced buttons by the button's name, and holds the wallet to what the
 * screen promised. The commands that collect and buy first read the amounts off the screen, then
 * press, then compare both balances, so the reading has to come before the tap. Another command
 * puts a template into the scene, and a status field lists the badges that are lit.
 */
#include "buttons.h"
#include "core/items/currency.h"
#include "driver.h"
#include "engine/base/strings.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/scene/scene.h"
#include "screens/daily_rewards/daily_reward_screen.h"
#include "screens/lobby/reward_marker.h"
#include "screens/missions/goal_card.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/input_blocker.h"
#include "wallet.h"

#include <nlohmann/json.hpp>

namespace {

constexpr double kLongestClaimSeconds = 10;
constexpr double kLongestOpeningSeconds = 1;

/// The card or the slot that the frontmost button of that name belongs to.
Ref<Object> CardOf(std::string_view buttonName) {
    for (const Canvases::ButtonOnScreen& button : Canvases::Buttons()) {
        if (!button.CanPress() || !PathEndsIn(button.path, buttonName))
            continue;
        // A goal card's button lies below the card in the hierarchy, so the search goes upward; a
        // daily reward slot is itself the button.
        if (const auto card = button.object->GetComponentInParent<GoalCard>())
            return card->Owner();
        if (button.object->GetComponent<DailyRewardSlot>())
            return button.object;
    }
    Fail("no card or slot has a button {} that can be pressed", buttonName);
}

/// As a player reads it: the number beside that currency's icon.
int ShownAmount(const Object& card, const GCurrency& currency) {
    const auto images = card.GetComponentsInChildren<Image>();
    // A currency whose icon is not on the card counts as 0, so the same card can be asked for
    // coins and then for gems.
    if (std::ranges::none_of(images, [&](const auto& image) { return image->GetSprite() == currency.DefaultIcon(); }))
        return 0;
    const std::string text = card.FindDescendant("Amount")->GetComponent<Text>()->GetText();
    // The first character is skipped: "x25" gives 25.
    if (const std::optional<int> amount = Strings::ParseInt(text.substr(1)))
        return *amount;
    Fail("the card shows \"{}\", which is no amount", text);
}

void Collect(Driver& driver, Arguments& arguments) {
    const std::string name = arguments.Word();
    const Ref<Object> card = CardOf(name);
    // The totals to expect after the claim: 100 coins in the wallet and 25 on the card make 125.
    const int coins = Wallet::Coins() + ShownAmount(*card, *Shortcuts::MainCurrency());
    const int gems = Wallet::Gems() + ShownAmount(*card, *Shortcuts::HardCurrency());
    const std::optional<VisibleButton> button = FindPressable(name);
    if (!button)
        Fail("{} cannot be pressed", name);
    driver.Tap(button->point);
    driver.Settle();
    // The wallet is compared only once input is free again, and the claim gets ten seconds for
    // that.
    if (!driver.WaitUntil([] { return !Shortcuts::Get<InputBlocker>()->IsInputBlocked(); }, kLongestClaimSeconds))
        Fail("the claim does not end");
    if (Wallet::Coins() != coins || Wallet::Gems() != gems)
        Fail("the card promised {} coins and {} gems in all, but the wallet has {} and {}", coins, gems,
             Wallet::Coins(), Wallet::Gems());
}

/// The number on the frontmost button of that name, if it stands beside that currency's icon.
int ShownPrice(std::string_view buttonName, const GCurrency& currency) {
    for (const Canvases::ButtonOnScreen& button : Canvases::Buttons()) {
        if (!button.CanPress() || !PathEndsIn(button.path, buttonName))
            continue;
        const auto images = button.object->GetComponentsInChildren<Image>();
        // Without the icon the number belongs to the other currency, so it must not be read as
        // this one's price.
        if (std::ranges::none_of(images, [&](const auto& icon) { return icon->GetSprite() == currency.DefaultIcon(); }))
            return 0;
        for (const Ref<Text>& text : button.object->GetComponentsInChildren<Text>()) {
            // Texts that are not numbers, such as a caption, are passed over.
            if (const std::optional<int> price = Strings::ParseInt(text->GetText()))
                return *price;
        }
    }
    return 0;
}

void Buy(Driver& driver, Arguments& arguments) {
    const std::string name = arguments.Word();
    int coins = 0, gems = 0;
    // A panel that has just opened takes no touches yet.
    const bool isOffered = driver.WaitUntil(
        [&] {
            // Both prices are read anew at each look. A button that cannot be pressed yet gives 0
            // for both, which keeps the wait going; one that asks nothing fails once the wait is
            // over.
            coins = ShownPrice(name, *Shortcuts::MainCurrency());
            gems = ShownPrice(name, *Shortcuts::HardCurrency());
            return coins + gems > 0;
        },
        kLongestOpeningSeconds);
    if (!isOffered)
        Fail("{} shows no price", name);
    // Worked out before the tap: 100 coins and a price of 30 leave 70. If 80 are left instead, the
    // message reports 70 + 30 - 80 = 20 taken.
    const int coinsLeft = Wallet::Coins() - coins;
    const int gemsLeft = Wallet::Gems() - gems;
    driver.Execute("tap " + name);
    if (Wallet::Coins() != coinsLeft || Wallet::Gems() != gemsLeft)
        Fail("{} asked {} coins and {} gems, but took {} and {}", name, coins, gems,
             coinsLeft + coins - Wallet::Coins(), gemsLeft + gems - Wallet::Gems());
}

void Place(Driver& driver, Arguments& arguments) {
    // The words are taken in the order they are written: template, x, z. The height is fixed at 0.
    const Ref<Object> original = Assets::Template(arguments.Word());
    const auto x = static_cast<float>(arguments.Number());
    const auto z = static_cast<float>(arguments.Number());
    Instantiate(original, {x, 0, z});
    driver.Settle();
}

nlohmann::json LitBadges() {
    nlohmann::json names = nlohmann::json::array();
    for (const Ref<WaitingMarker>& marker : Scenes::FindAll<WaitingMarker>()) {
        // A lit marker on a hidden view is left out. The name comes from the object's own type,
        // which tells the derived markers apart.
        if (const WaitingMarker& badge = *marker; badge.GetUIView()->IsVisible() && badge.IsLit())
            names.push_back(Strings::TypeName(typeid(badge)));
    }
    return names;
}

} // namespace

REGISTER_COMMAND("buy", Buy);
REGISTER_COMMAND("collect", Collect);
REGISTER_COMMAND("place", Place);
REGISTER_GAME_STATUS("badges", LitBadges);
