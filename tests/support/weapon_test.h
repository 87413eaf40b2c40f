#pragma once

#include "combat/projectiles/bullet_base.h"
#include "combat/weapons/weapon_base.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/scene/scene.h"
#include "support/player_test.h"

/// The player on open ground, facing +Z and holding his fire, so that the test pulls the trigger.
class WeaponTest : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        Player().PreventShoot.AddToken(this);
        Player().OverrideRotation(Math::kForward);
        RunSeconds(0.6);
    }

    static WeaponManager& Manager() { return *Shortcuts::Get<WeaponManager>(); }

    /// In the player's hand, grown to its full size.
    Ref<WeaponBase> Equip(WeaponType type, int level = 0) {
        WeaponData& record = Save().AllWeaponData[type];
        record.Unlocked = type != WeaponType::DYNAMITE; // Nobody owns that one.
        record.Level = level;
        Player().SwitchToWeapon(type, true);
        RunSeconds(0.4);
        return Player().CurrentWeapon();
    }

    /// Standing by itself at the height of a hand, as on a drone: it gets no level stats.
    Ref<WeaponBase> Mount(std::string_view name) {
        const Ref<Object> object = Spawn(fmt::format(R"({{"template": "weapons/{}"}})", name));
        object->SetPosition(kField + Vec3(0, 0.9f, 0));
        const Ref<WeaponBase> weapon = object->GetComponent<WeaponBase>();
        weapon->Setup(Player(), Player());
        return weapon;
    }

    static bool Fire(const Ref<WeaponBase>& weapon, const ZombiePtr& target) {
        return weapon->Shoot(std::span(&target, 1), 1, 1);
    }

    static float Wound(const ZombiePtr& zombie) { return zombie->MaxHealth - zombie->Health; }

    template <class T = BulletBase>
    static std::vector<Ref<T>> InFlight() {
        std::vector<Ref<T>> bullets = Scenes::FindAll<T>();
        std::erase_if(bullets, [](const Ref<T>& bullet) { return !bullet->IsActiveAndEnabled(); });
        return bullets;
    }
};
