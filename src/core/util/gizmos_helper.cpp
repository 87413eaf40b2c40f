/*
 * Creates the shared helper on first request and registers it as the singleton, so later calls
 * return the same one while it stays registered.
 */
#include "core/util/gizmos_helper.h"

#include "core/holder.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(GizmosHelper, -9999);

Ref<GizmosHelper> GizmosHelper::GetGizmosHelper() {
    if (!QuillLibCoreShortcuts::IsSingletonSet<GizmosHelper>())
        QuillLibCoreShortcuts::InitSingleton(CreateHolder<GizmosHelper>("Gizmos Helper").Get());
    return QuillLibCoreShortcuts::Get<GizmosHelper>();
}
