#include "economy/piggy_bank/piggy_bank_manager.h"
#include "engine/particles/particle_system.h"
#include "screens/piggy_bank/piggy_bank_buttons.h"
#include "screens/shop/shop_test.h"

namespace {

constexpr const char* kButton = "OpenPiggyBankButton";
constexpr const char* kScreen = "PiggyBankFullscreen";

class PiggyBankScreens : public ShopTest {
protected:
    static PiggyBankManager& Bank() { return *Shortcuts::Get<PiggyBankManager>(); }
    void ReturnFrom(int levelIndex) {
        StartLevel(levelIndex);
        RunSeconds(0.5f);
        EXPECT_FALSE(PressablePoint("OpenPiggyBank"));
        Enter(LOBBY);
        RunSeconds(0.5f);
    }
};

TEST_F(PiggyBankScreens, TheButtonComesWithTheSeventhLevelAndIsPointedAtUntilTapped) {
    ReturnFrom(5);
    EXPECT_FALSE(PressablePoint("OpenPiggyBank") || Part(kButton, "Arrow")->IsActive());
    ReturnFrom(6);
    EXPECT_TRUE(Part(kButton, "Arrow")->IsActive());
    TapAndWait("OpenPiggyBank");
    EXPECT_FALSE(PressablePoint("MoreGems"));
    TapAndWait("Close");
    EXPECT_TRUE(PressablePoint("MoreGems"));
    ReturnFrom(6);
    EXPECT_FALSE(Part(kButton, "Arrow")->IsActive());
}

TEST_F(PiggyBankScreens, AFullBankSparklesFromTheNextLobbyUntilItIsEmptiedOnce) {
    const Ref<ParticleSystem> stars = Part(kButton, "Stars")->GetComponent<ParticleSystem>();
    ReturnFrom(6);
    EXPECT_FALSE(stars->IsEmitting());
    const int full = Bank().GetMaxGemsStorage();
    Bank().AddGemsInPiggyBank(full);
    ReturnFrom(6);
    EXPECT_TRUE(stars->IsEmitting());

    ResourceEvents events;
    SetGems(0);
    TapAndWait("OpenPiggyBank");
    EXPECT_TRUE(Part(kScreen, "Halo")->IsActive());
    EXPECT_TRUE(Shows("FULL!") && Shows(std::to_string(full)));
    EXPECT_FALSE(Shows("/"));
    Tap("EmptyPiggyBank");
    AwaitFlyIn();
    EXPECT_FALSE(stars->IsEmitting() || Part(kScreen, "Halo")->IsActive());
    EXPECT_TRUE(Shows("/"));
    TapAndWait("EmptyPiggyBank");
    EXPECT_EQ(Gems(), full);
    EXPECT_EQ(Save().PiggyBankStageIndex, 1);
    EXPECT_THAT(events.Take(), testing::ElementsAre(fmt::format("Source hard_currency {} purchase piggyBank", full)));
}

} // namespace
