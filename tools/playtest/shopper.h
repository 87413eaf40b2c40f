#pragma once

#include "core/save/game_enums.h"
#include "engine/math/math.h"
#include "engine/math/random.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

class Driver;

/// Spends the player's money between levels, on foot and by touch. It knows the prices, as anyone does who has been
/// round the base once.
class Shopper {
public:
    enum class Habit {
        BestValue, ///< Saves up when that is too dear.
        AtRandom,  ///< Anything that he can pay for, until nothing is left.
    };

    /// The driver's seed decides its tastes.
    Shopper(Driver& driver, Habit habit);

    /// Returns how many of each thing it bought, by name. Fails when something on sale cannot be had for its price.
    std::map<std::string, int> GoRound(const std::function<void()>& afterPurchase = [] {});
    /// How many things are on sale to him, whether he can pay or not.
    int CountOffers();

    /// Whether that place is the station of a room that the player cannot pay for yet.
    static bool IsRoomTooDear(Vec3 place);

private:
    struct Offer {
        std::string name;
        int price = 0;
        float worth = 1; ///< Divides the price when offers are compared.
        Vec3 place{0};
        std::string button = {};             ///< Empty where standing there pays.
        std::optional<WeaponType> card = {}; ///< To turn to first, at the weapon merchant's.
        bool isForGems = false;
    };

    static void ListRooms(std::vector<Offer>& offers);
    void ListDefences(std::vector<Offer>& offers) const;
    void ListUpgrades(std::vector<Offer>& offers) const;
    static void ListDroneParts(std::vector<Offer>& offers);
    void ListWeapons(std::vector<Offer>& offers);
    /// Of that weapon, or the weapon itself if he lacks it.
    static void ListWeapon(WeaponType wanted, Vec3 merchant, std::vector<Offer>& offers);
    WeaponType BestWeapon(int coins, int gems);
    float Strength(WeaponType weapon, int level);
    std::vector<Offer> ListOffers();
    bool IsOnSale(const Offer& offer);
    std::optional<Offer> Choose();
    float Taste(const std::string& name, float spread);

    void Buy(const Offer& offer);
    bool TryToBuy(const Offer& offer);
    void TakeStrongestWeapon();
    void MountBestModule();
    /// Ends within `slack`, or already at the edge if he is served there.
    bool GoTo(Vec3 place, float slack = 0, const std::function<bool()>& isServed = [] { return false; });
    bool TurnToCard(WeaponType weapon);
    bool Press(std::string_view button);

    Driver& m_driver;
    Habit m_habit;
    RandomGenerator m_chance; ///< Its own, so that it takes no draws from the game.
    std::map<std::string, float> m_tastes;
    Vec3 m_shop{0}; ///< Where he last bought.
};
