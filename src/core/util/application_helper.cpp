/*
 * Clears the quitting flag at start and raises it when the engine quits.
 */
#include "core/util/application_helper.h"

#include "engine/scene/engine.h"

void ApplicationHelper::RunOnStart() {
    s_isQuitting = false;
    Engine::Get().OnQuit.Add([] { s_isQuitting = true; });
}
