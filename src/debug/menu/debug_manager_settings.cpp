/*
 * Fills the password from the settings registered as "debug_manager", where it may be left out.
 */
#include "debug/menu/debug_manager_settings.h"

#include "engine/assets/fields.h"

REGISTER_SETTINGS(DebugManagerSettings, "debug_manager");

void DebugManagerSettings::Describe(Fields& fields) {
    fields.Optional("DebugManagerPassword", DebugManagerPassword);
}
