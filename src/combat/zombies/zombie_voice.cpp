/*
 * Ties each sound name to a field of the same name, all of them optional, so that a type of zombie
 * may go without some sounds.
 */
#include "combat/zombies/zombie_voice.h"

#include "engine/assets/fields.h"

REGISTER_COMPONENT(ZombieVoice);

void ZombieVoice::Describe(Fields& fields) {
    fields.Optional("Arrival", Arrival);
    fields.Optional("Groan", Groan);
    fields.Optional("Attack", Attack);
    fields.Optional("Special", Special);
    fields.Optional("Hit", Hit);
    fields.Optional("Death", Death);
    fields.Optional("Warning", Warning);
    fields.Optional("BossArrival", BossArrival);
    fields.Optional("BossDeath", BossDeath);
}
