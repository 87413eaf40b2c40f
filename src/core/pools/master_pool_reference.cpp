/*
 * Fills the game's shared object pools from templates named in the component's data. Describe
 * binds those templates to fields, and OnCreate then picks the zombie list and registers a pool
 * for the templates that need one. A single table, kTemplates, drives both steps, so a shared
 * template needs a field and a row there. The getters choose between coin, gem and token templates
 * by comparing a currency with those that Shortcuts holds.
 */
#include "core/pools/master_pool_reference.h"

#include "core/pools/master_pool.h"
#include "core/save/game_enums.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/material.h"

REGISTER_COMPONENT(MasterPoolReference);

namespace {

using Self = MasterPoolReference;

// Growing makes another instance when none is idle, Circular hands out its oldest one even if
// still in use, and Unpooled is bound by Describe but gets no pool.
enum class Mode { Growing, Circular, Unpooled };

struct SharedTemplate {
    std::string_view name;
    // A pointer to member, so that one constant table can both bind and read the fields of the
    // component at hand.
    Ref<Object> Self::* field;
    Mode mode;
    // A starting size for a growing pool but a fixed one for a circular pool: with 10, the
    // eleventh DeathFX takes back the first.
    int instances;
};

constexpr SharedTemplate kTemplates[] = {
    {"ZombieRagdoll", &Self::ZombieRagdoll, Mode::Growing, 15},
    {"DeathFX", &Self::DeathFX, Mode::Circular, 10},
    {"ZombieHealthBar", &Self::ZombieHealthBar, Mode::Growing, 25},
    {"BarricadeHealthBar", &Self::BarricadeHealthBar, Mode::Growing, 4},
    {"PlayerHealthBar", &Self::PlayerHealthBar, Mode::Growing, 1},
    {"TankHealthBar", &Self::TankHealthBar, Mode::Growing, 1},
    {"WallPunchFX", &Self::WallPunchFX, Mode::Circular, 10},
    {"WallBreakFX", &Self::WallBreakFX, Mode::Circular, 10},
    {"CoinTextFX", &Self::CoinTextFX, Mode::Circular, 15},
    {"GemTextFX", &Self::GemTextFX, Mode::Circular, 10},
    {"WeaponTokenTextFX", &Self::WeaponTokenTextFX, Mode::Circular, 15},
    {"RocketExplosionFX", &Self::RocketExplosionFX, Mode::Growing, 5},
    {"StrikeExplosionFX", &Self::StrikeExplosionFX, Mode::Growing, 5},
    {"StunExplosionFX", &Self::StunExplosionFX, Mode::Growing, 5},
    {"KamikazeExplosionFX", &Self::KamikazeExplosionFX, Mode::Circular, 6},
    {"BananaExplosionFX", &Self::BananaExplosionFX, Mode::Growing, 5},
    {"FrozenZombieExplosionFX", &Self::FrozenZombieExplosionFX, Mode::Circular, 6},
    {"CoinTemplate", &Self::CoinTemplate, Mode::Growing, 200},
    {"GemTemplate", &Self::GemTemplate, Mode::Growing, 20},
    {"GetCoinFX", &Self::GetCoinFX, Mode::Circular, 10},
    {"GetGemFX", &Self::GetGemFX, Mode::Circular, 5},
    {"RepairDroneTemplate", &Self::RepairDroneTemplate, Mode::Growing, 15},
    {"GoldZombieDeathFX", &Self::GoldZombieDeathFX, Mode::Circular, 4},
    {"GemZombieDeathFX", &Self::GemZombieDeathFX, Mode::Circular, 4},
    {"ThunderHammerBoltFX", &Self::ThunderHammerBoltFX, Mode::Growing, 10},
    {"ThunderHammerHitFX", &Self::ThunderHammerHitFX, Mode::Growing, 2},
    {"BossFrozenColdBreatheFX", &Self::BossFrozenColdBreatheFX, Mode::Growing, 3},
    {"TeslaHitFX", &Self::TeslaHitFX, Mode::Circular, 10},
    {"AcidBall", &Self::AcidBall, Mode::Growing, 4},
    {"AcidPuddle", &Self::AcidPuddle, Mode::Growing, 4},
    {"DynamitePickup", &Self::DynamitePickup, Mode::Growing, 1},
    {"HealthPickup", &Self::HealthPickup, Mode::Growing, 1},
    {"ZombieBloodFX", &Self::ZombieBloodFX, Mode::Circular, 15},
    {"PlayerBloodFX", &Self::PlayerBloodFX, Mode::Circular, 3},
    {"ButcherGroundSmashEffect", &Self::ButcherGroundSmashEffect, Mode::Circular, 10},
    {"DiggerHoleEffect", &Self::DiggerHoleEffect, Mode::Circular, 15},
    {"DiggerAnticipation", &Self::DiggerAnticipation, Mode::Circular, 20},
    {"DiggerCracks", &Self::DiggerCracks, Mode::Circular, 15},
    {"HelicopterReference", &Self::HelicopterReference, Mode::Unpooled, 0},
};

// Only a starting size, since zombie pools are registered as growing.
int ZombiePoolSize(EZombieType type) {
    if (type == EZombieType::NORMAL)
        return 200;
    // The comparisons bind before the conditional: GOLD and GEM give 3, and the remaining types,
    // bosses included, give 30.
    return type == EZombieType::GOLD || type == EZombieType::GEM ? 3 : 30;
}

} // namespace

Ref<Object> MasterPoolReference::GetCoinTemplate(const Ref<GCurrency>& currency) const {
    return currency == Shortcuts::HardCurrency() ? GemTemplate : CoinTemplate;
}

Ref<Object> MasterPoolReference::GetCoinFXTemplate(const Ref<GCurrency>& currency) const {
    return currency == Shortcuts::HardCurrency() ? GetGemFX : GetCoinFX;
}

// Tokens are the fallback here, whereas the two getters above fall back to coins.
Ref<Object> MasterPoolReference::GetCoinTextFXTemplate(const Ref<GCurrency>& currency) const {
    if (currency == Shortcuts::MainCurrency())
        return CoinTextFX;
    return currency == Shortcuts::HardCurrency() ? GemTextFX : WeaponTokenTextFX;
}

void MasterPoolReference::Describe(Fields& fields) {
    fields.Optional("m_zombieTemplates", m_zombieTemplates);
    fields.Optional("m_zombieTemplateFallbacks", m_zombieTemplateFallbacks);
    // Unpooled rows are bound too, as the mode matters only in OnCreate.
    for (const SharedTemplate& shared : kTemplates)
        fields.Optional(shared.name, this->*shared.field);
    fields.Optional("CoinMaterial", CoinMaterial);
    fields.Optional("WeaponTokenMaterial", WeaponTokenMaterial);
}

void MasterPoolReference::OnCreate() {
    Shortcuts::InitSingleton(this);
    // An empty fallback list leaves the normal templates in use even in fallback mode.
    m_actualZombieTemplates =
        InFallbackMode && !m_zombieTemplateFallbacks.empty() ? m_zombieTemplateFallbacks : m_zombieTemplates;
    // The index is the enum value, so entry 5 is GOLD and starts with 3 instances. Empty entries
    // are skipped because RegisterObject throws without a template. If two types share a template,
    // the earlier one sets the size, as a second registration does nothing.
    for (std::size_t type = 0; type < m_actualZombieTemplates.size(); ++type) {
        if (const Ref<Object>& zombie = m_actualZombieTemplates[type])
            MasterPool::RegisterObject(zombie, false, ZombiePoolSize(static_cast<EZombieType>(type)));
    }
    for (const SharedTemplate& shared : kTemplates) {
        // With instancing, the zombies' health bars are one draw and no objects.
        const bool drawnInstanced = shared.field == &Self::ZombieHealthBar && !InFallbackMode;
        // Spawning from a template left out here throws, unless it was registered elsewhere.
        if (this->*shared.field && shared.mode != Mode::Unpooled && !drawnInstanced)
            MasterPool::RegisterObject(this->*shared.field, shared.mode == Mode::Circular, shared.instances);
    }
}
