// What the shipped worlds and levels hold, and how a save finds its place among them.

#include "combat/weapons/weapon_base.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/weapons/weapon_holder.h"
#include "economy/weapons/weapon_manager.h"
#include "support/level_test.h"
#include "world/worlds/world_manager.h"

#include <set>

namespace {

class CampaignContent : public LevelTest {
protected:
    static const WorldDefinitionDictionary& Worlds() { return Shortcuts::Get<WorldList>()->WorldDefinitions; }
    static WeaponManager& Weapons() { return *Shortcuts::Get<WeaponManager>(); }
    static const WeaponData& Record(WeaponType weapon) { return Shortcuts::SaveData().AllWeaponData.at(weapon); }
};

TEST_F(CampaignContent, EveryWorldShowsAWeaponToWinWhereItsCardSaysItIs) {
    std::set<WeaponType> shown;
    for (const auto& [start, world] : Worlds()) {
        SCOPED_TRACE(world->AssetName());
        int toWin = 0;
        for (const auto& pedestal : world->WorldTemplate->GetComponentsInChildren<WeaponHolder>(Inactive::Include)) {
            const WeaponType weapon = pedestal->GetWeaponType();
            EXPECT_TRUE(shown.insert(weapon).second) << EnumName(weapon);
            EXPECT_EQ(Weapons().GetWeaponTemplate(weapon)->UnlockInWorld(), world->WorldIndex + 1) << EnumName(weapon);
            toWin += Record(weapon).Unlocked ? 0 : 1;
        }
        EXPECT_GE(toWin, 1);
    }
    for (const auto& [type, weapon] : Weapons().Weapons) {
        const bool hasWorld = weapon->UnlockInWorld() >= 1 && weapon->UnlockInWorld() <= std::ssize(Worlds());
        EXPECT_EQ(shown.contains(type), hasWorld) << EnumName(type);
    }
}

TEST_F(CampaignContent, EveryLaterWorldHasItsMerchants) {
    for (const auto& [start, world] : Worlds()) {
        if (start == 0)
            continue;
        SCOPED_TRACE(world->AssetName());
        const Object& base = world->WorldTemplate->Owner();
        for (const char* place :
             {"StartZone", "WeaponMerchant", "UpgradeMerchant", "DroneMerchant", "Wardrobe", "TryTank"})
            EXPECT_TRUE(base.FindDescendant(place)) << place;
        EXPECT_FALSE(world->DroneModuleSellables.empty());
    }
}

TEST_F(CampaignContent, FromTheFourthWorldOnTheTagsFollowOnePattern) {
    for (int index = 30; index < Worlds().rbegin()->first + 20; ++index) {
        const int number = index % 10 + 1;
        const char* tag = number == 10 ? "boss" : number == 5 ? "miniboss" : number == 3 || number == 8 ? "bonus" : "";
        EXPECT_EQ(Shortcuts::LevelManager().GetLevelForIndex(index)->LevelTag(), tag) << "level " << index + 1;
    }
}

TEST_F(CampaignContent, ASaveFromWhenTheThirdWorldWasTheLastGoesOnInTheWorldOfItsLevel) {
    Weapons().UnlockWeapon(WeaponType::THUNDER_HAMMER);
    for (const int level : {30, 36, 49, 85}) {
        SCOPED_TRACE(level);
        Shortcuts::SaveData().WorldsData.resize(3);
        Shortcuts::LevelManager().SetCurrentLevelIndex(level);
        const float coins = Coins(), gems = Gems();
        RestartGame();
        Boot();

        const WorldManager& manager = *Shortcuts::Get<WorldManager>();
        EXPECT_EQ(Shortcuts::LevelManager().CurrentLevelIndex(), level);
        EXPECT_EQ(manager.GetCurrentWorldIndex(), std::min<int>(level / 10, static_cast<int>(Worlds().size()) - 1));
        EXPECT_EQ(Shortcuts::SaveData().WorldsData.size(), Worlds().size());
        EXPECT_EQ(Coins(), coins);
        EXPECT_EQ(Gems(), gems);
        EXPECT_TRUE(Record(WeaponType::THUNDER_HAMMER).Unlocked);
        EXPECT_TRUE(Record(WeaponType::CROSSBOW).Discovered) << "its world lies behind him";

        StartLevel(level);
        EXPECT_EQ(KillUpTo(3).size(), 3u);
        Enter(EGameState::LOBBY);
    }
}

} // namespace
