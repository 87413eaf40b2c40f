/*
 * Registers the asset type and maps its two string lists to fields, both optional.
 */
#include "core/util/shortcut_definition_list.h"

#include "engine/assets/fields.h"

REGISTER_ASSET(ShortcutDefinitionList);

void ShortcutDefinitionList::Describe(Fields& fields) {
    fields.Optional("ShortcutDefinitions", ShortcutDefinitions);
    fields.Optional("UsingDefinitions", UsingDefinitions);
}
