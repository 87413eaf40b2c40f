/*
 * Registers the icon settings and makes all three icons required, since the log menu dereferences
 * whichever one it picks.
 */
#include "debug/console/ingame_log_resources.h"

#include "engine/assets/fields.h"
#include "engine/render/texture.h"

REGISTER_SETTINGS(IngameLogResources, "ingame_log");

void IngameLogResources::Describe(Fields& fields) {
    fields.Required("InfoIcon", InfoIcon);
    fields.Required("WarningIcon", WarningIcon);
    fields.Required("ErrorIcon", ErrorIcon);
}
