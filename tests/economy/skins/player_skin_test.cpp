#include "economy/skins/player_skin.h"

#include "combat/weapons/weapon_base.h"
#include "economy/skins/player_skin_reference.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/canvas/image.h"
#include "engine/particles/particle_system.h"
#include "engine/render/model.h"
#include "engine/render/model_renderer.h"
#include "engine/render/texture.h"
#include "screens/common/player_appearance_replicator.h"
#include "support/player_test.h"
#include "ui_framework/views/ui_view.h"

using enum EPlayerSkinType;

class PlayerSkinTest : public PlayerTest {
protected:
    static PlayerSkin& Skin() { return *Shortcuts::Get<PlayerSkin>(); }
    static PlayerSkinReference& Catalogue() { return *Shortcuts::Get<PlayerSkinReference>(); }
    static ModelRenderer& Body() { return *Player().CharacterVisual()->GetComponent<ModelRenderer>(); }
};

TEST_F(PlayerSkinTest, WearingASkinUnlocksItAndOutlastsARestart) {
    EXPECT_EQ(Save().CurrentPlayerSkin, DEFAULT);
    EXPECT_TRUE(Save().PlayerSkinData.at(PINK).Unlocked);
    EXPECT_TRUE(Save().PlayerSkinData.at(NINJA).Seen && !Save().PlayerSkinData.at(NINJA).Unlocked);

    std::string events;
    Skin().OnPlayerSkinUnlocked.Add(this, [&] { events += "unlocked "; });
    Skin().OnPlayerSkinChanged.Add(this, [&] { events += "changed "; });
    Skin().ApplySkin(KNIGHT);
    Skin().ApplySkin(KNIGHT);
    EXPECT_EQ(events, "unlocked changed changed ");
    EXPECT_EQ(Player().Health(), 2);

    RestartGame();
    BootGame();
    EXPECT_EQ(Body().GetModel(), Assets::Load<Model>("people/skins/knight"));
    EXPECT_EQ(Player().Health(), 2);
}

TEST_F(PlayerSkinTest, EverySkinHasItsOwnLookAndTheRightBonus) {
    // Coins, damage, fire rate, speed, health.
    using Bonus = std::array<float, 5>;
    const std::map<EPlayerSkinType, Bonus> bonuses = {
        {PIRATE, {1.1f, 1, 1, 1, 0}},   {AGENT, {1.1f, 1, 1, 1, 0}},      {RAMBO, {1, 1.1f, 1, 1, 0}},
        {WIZARD, {1, 1.1f, 1, 1, 0}},   {SUPER_HERO, {1, 1.1f, 1, 1, 0}}, {NINJA, {1, 1, 1.1f, 1, 0}},
        {MONKEY, {1, 1, 1.1f, 1, 0}},   {ALIEN, {1, 1, 1, 1.1f, 0}},      {FUTURISTIC_FEMALE, {1, 1, 1, 1.1f, 0}},
        {VIP, {1, 1.05f, 1.05f, 1, 0}}, {CYBORG, {1, 1, 1, 1, 1}},        {KNIGHT, {1, 1, 1, 1, 1}},
    };
    std::set<std::pair<const Model*, const Material*>> looks;
    for (const EPlayerSkinType type : EnumValues<EPlayerSkinType>()) {
        Skin().ApplySkin(type);
        RunFrames();
        ASSERT_TRUE(Body().GetModel()) << EnumName(type);
        looks.emplace(Body().GetModel().Get(), Body().GetMaterial().Get());
        const Bonus found{Skin().GetCoinMultiplier(), Player().GetBulletDamage(), Player().GetFireRate(),
                          Skin().GetSpeedMultiplier(), Player().MaxHealth() - 1};
        EXPECT_EQ(found, bonuses.contains(type) ? bonuses.at(type) : (Bonus{1, 1, 1, 1, 0})) << EnumName(type);
        EXPECT_EQ(Catalogue().SkinPreviewTextures.at(static_cast<int>(type)).Texture->Size(), glm::ivec2(64, 1));
    }
    EXPECT_EQ(looks.size(), 33u);
}

TEST_F(PlayerSkinTest, RandomUnlocksGiveEachRandomSkinOnce) {
    std::vector<EPlayerSkinType> drawn;
    for (auto skin = Catalogue().GetRandomUnlockableSkin(); skin && drawn.size() < 40;
         skin = Catalogue().GetRandomUnlockableSkin()) {
        drawn.push_back(*skin);
        Skin().UnlockSkin(*skin);
    }
    EXPECT_FALSE(drawn.empty());
    EXPECT_THAT(drawn, testing::UnorderedElementsAreArray(Catalogue().RandomSkinsToUnlock));
}

TEST_F(PlayerSkinTest, TheColourParameterPaintsOnlyTheDefaultSkin) {
    const Color painted{0.1f, 0.2f, 0.3f, 1};
    Skin().ApplySkin(RED);
    const Color red = Body().GetColor();
    Parameters().PlayerColor.SetValue("PlayerColor", painted, false);
    EXPECT_EQ(Body().GetColor(), red);
    Skin().ApplySkin(DEFAULT);
    EXPECT_EQ(Body().GetColor(), painted);
    Skin().ApplySkin(RED);
    EXPECT_EQ(Body().GetColor(), red);
}

TEST_F(PlayerSkinTest, TheCopyInAMenuMirrorsThePlayerWhileItShows) {
    const Ref<Object> menu = Spawn(
        R"({"Canvas": {}, "UIView": {}, "UIAnimationManager": {}, "children": [{"template": "player/menu_copy"}]})");
    const Ref<UIView> view = menu->GetComponent<UIView>();
    const auto copy = menu->GetComponentInChildren<PlayerAppearanceReplicator>(Inactive::Include);
    RunFrames();
    view->Show(true);
    Skin().ApplySkin(NINJA);
    Player().RequestSwitch(WeaponType::SHOTGUN);
    WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    weapons.UpgradeWeapon(WeaponType::SHOTGUN);
    weapons.GoldenUpWeapon(WeaponType::SHOTGUN);
    RunSeconds(1);

    EXPECT_EQ(copy->GetComponentInChildren<ModelRenderer>()->GetModel(), Body().GetModel());
    const Ref<WeaponBase> shotgun = copy->CurrentWeapon();
    EXPECT_EQ(shotgun->WeaponType(), WeaponType::SHOTGUN);
    EXPECT_EQ(shotgun->WeaponObject().LocalScale(), Player().CurrentWeapon()->WeaponObject().LocalScale());
    EXPECT_EQ(shotgun->GetComponentInChildren<ModelRenderer>()->sortingOrder, 502);
    EXPECT_EQ(shotgun->GoldVFX()->sortingOrder, 501);
    EXPECT_TRUE(shotgun->GoldVFX()->IsEmitting());

    view->Hide(true);
    Player().RequestSwitch(WeaponType::UZI);
    EXPECT_EQ(copy->CurrentWeapon(), shotgun);
}

TEST_F(PlayerSkinTest, TheSkinCircleAnswersOnlyInTheLobby) {
    const Ref<Object> circle = Spawn(R"({"layer": "Trigger", "SphereCollider": {"radius": 1.5, "isTrigger": true},
        "SkinTrigger": {"m_circleImage": "Circle", "m_circleColorEntered": "gold"},
        "children": [{"name": "Circle", "sprite": "circle"}]})");
    circle->SetPosition(kField + Vec3(5, 0, 0));
    const Ref<Image> image = circle->GetComponentInChildren<Image>();
    const Color resting = image->GetColor();
    RunFrames();

    EnterState(EGameState::INGAME);
    Player().Teleport(circle->Position());
    RunSeconds(1);
    EnterState(EGameState::VICTORY);
    EnterState(EGameState::LOBBY);
    RunSeconds(1);
    EXPECT_EQ(image->GetColor(), resting) << "it grew back around the player";

    Player().Teleport(kField);
    RunFrames(2);
    Player().Teleport(circle->Position());
    RunSeconds(0.1);
    EXPECT_NE(image->GetColor(), resting);
}
