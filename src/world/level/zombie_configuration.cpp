#include "world/level/zombie_configuration.h"

#include "combat/zombies/zombie_types.h"
#include "engine/assets/fields.h"

void ZombieData::Describe(Fields& fields) {
    fields.Optional("speed", speed);
    fields.Optional("health", health);
    fields.Optional("barricadeDamage", barricadeDamage);
    fields.Optional("coin", coin);
}

const ZombieData& ZombieConfiguration::Of(EZombieType type) const {
    return this->*ZombieTypeInfo::Of(type).record;
}

void ZombieConfiguration::Describe(Fields& fields) {
    for (const ZombieTypeInfo& info : ZombieTypeInfo::All())
        fields.Optional(info.recordName, this->*info.record);
}
