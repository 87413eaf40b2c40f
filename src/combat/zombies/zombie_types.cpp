/*
 * Keeps one constant row for each zombie type and finds it by using the enum value as the index.
 * The order of the rows is therefore part of their meaning, and a compile-time check stops the
 * build when a row is absent, surplus or out of place.
 */
#include "combat/zombies/zombie_types.h"

namespace {

using enum EZombieType;
using P = GameParameterList;

// Makes the name and the member pointer from one word, so that the two cannot drift apart.
#define RECORD(name) #name, &ZombieConfiguration::name

// Either parameter pointer may be null, as the points of GOLD and the color of BUTCHER are, so
// test it before use.
constexpr ZombieTypeInfo kTypes[] = {
    {NORMAL, "nor", RECORD(normal), &P::NormalZombiePoints, &P::NormalZombieColor},
    {FAST, "fst", RECORD(fast), &P::FastZombiePoints, &P::FastZombieColor},
    {FAT, "fat", RECORD(fat), &P::FatZombiePoints, &P::FatZombieColor},
    {BOSS, "bos", RECORD(boss), nullptr, &P::BossZombieColor, true},
    {KAMIKAZE, "kam", RECORD(kamikaze), &P::KamikazeZombiePoints, &P::KamikazeZombieColor},
    {GOLD, "gld", RECORD(gold), nullptr, &P::GoldZombieColor},
    {GEM, "gem", RECORD(gem), nullptr, &P::GemZombieColor},
    {SPITTER, "spt", RECORD(spitter), &P::SpitterZombiePoints, &P::SpitterZombieColor},
    {BOSS_SPITTER, "bsp", RECORD(bossSpitter), nullptr, &P::BossSpitterZombieColor, true},
    {FROZEN, "fzn", RECORD(frozen), &P::FrozenZombiePoints, &P::FrozenZombieColor},
    {BOSS_FROZEN, "bfn", RECORD(bossFrozen), nullptr, &P::BossFrozenZombieColor, true},
    {BUTCHER, "btr", RECORD(butcher), &P::ButcherZombiePoints},
    {DIGGER, "dig", RECORD(digger), &P::DiggerZombiePoints},
};

#undef RECORD

consteval bool HasARowForEachType() {
    for (std::size_t i = 0; i < std::size(kTypes); ++i) {
        if (static_cast<std::size_t>(kTypes[i].type) != i)
            return false;
    }
    return std::size(kTypes) == EnumCount<EZombieType>();
}
static_assert(HasARowForEachType(), "Each type of zombie needs a row, in the order of EZombieType");

} // namespace

// The index is not checked, so the type must be a real enumerator.
const ZombieTypeInfo& ZombieTypeInfo::Of(EZombieType type) {
    return All()[static_cast<std::size_t>(type)];
}

std::span<const ZombieTypeInfo> ZombieTypeInfo::All() {
    return kTypes;
}
