#pragma once

#include "core/save/game_enums.h"
#include "engine/canvas/sprite.h"
#include "world/defences/defender.h"

class Text;

/// An allied gunner on a guard spot. He carries an ordinary weapon, with the factors of its template.
class NPCShooter : public Defender {
public:
    void Setup(int level, const Quat& restRotation) override;
    void SpawnWeapon(WeaponType type);
    void RefreshGunStats() override;
    bool Shoot() override;
    bool CanHit(const ZombieInfo& zombie) const override;
    Ref<Animator> GetAnimator() const override { return m_animator; }
    const Sprite& Portrait() const { return m_portrait; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    Object& Visual() const override { return *m_characterVisual; }

    Ref<Object> m_characterVisual;
    Ref<Object> m_weaponTransform;
    WeaponType m_weaponType = WeaponType::RIFLE;
    Ref<Text> m_levelText;
    Sprite m_portrait;
    Ref<Animator> m_animator;
};
