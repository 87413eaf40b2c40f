#include "world/level/zombie_configuration.h"

#include "engine/assets/fields.h"

namespace {

struct Entry {
    std::string_view key;
    ZombieData ZombieConfiguration::* data;
};

#define ENTRY(name) Entry(#name, &ZombieConfiguration::name)

/// In the order of `EZombieType`.
constexpr std::array kEntries{ENTRY(normal),     ENTRY(fast),    ENTRY(fat),     ENTRY(boss),        ENTRY(kamikaze),
                              ENTRY(gold),       ENTRY(gem),     ENTRY(spitter), ENTRY(bossSpitter), ENTRY(frozen),
                              ENTRY(bossFrozen), ENTRY(butcher), ENTRY(digger)};
static_assert(kEntries.size() == EnumCount<EZombieType>());

} // namespace

void ZombieData::Describe(Fields& fields) {
    fields.Optional("speed", speed);
    fields.Optional("health", health);
    fields.Optional("barricadeDamage", barricadeDamage);
    fields.Optional("coin", coin);
}

const ZombieData& ZombieConfiguration::Of(EZombieType type) const {
    static constexpr ZombieData kNeutral;
    const auto index = static_cast<std::size_t>(type);
    return index < kEntries.size() ? this->*kEntries[index].data : kNeutral;
}

void ZombieConfiguration::Describe(Fields& fields) {
    for (const Entry& entry : kEntries)
        fields.Optional(entry.key, this->*entry.data);
}
