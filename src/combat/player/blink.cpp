/*
 * Stamps the renderer with the current time every 0.2 seconds until the cooldown is used up: one
 * of 0.5 seconds gives three stamps, one of 0 none.
 */
#include "combat/player/blink.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/base/time.h"
#include "engine/render/renderer.h"

Routine BlinkWhileImmortal(Ref<Renderer> renderer) {
    constexpr float kBlinkSeconds = 0.2f;
    static const ShaderProperty kLastDamageTime("_LastDamageTime");
    for (float left = Shortcuts::GameParameters().InvicibilityCooldown; left > 0; left -= kBlinkSeconds) {
        renderer->Values().SetFloat(kLastDamageTime, Time::Now());
        co_await Seconds(kBlinkSeconds);
    }
}
