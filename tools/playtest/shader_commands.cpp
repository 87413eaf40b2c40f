// Finds the shaders of a fight that the loading screen does not have compiled.

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/assets/serial.h"
#include "engine/render/rendering.h"
#include "engine/render/shader_warm_up.h"

#include <nlohmann/json.hpp>

namespace {

// Each distinct use is kept once, however often it is seen, and nothing here empties the set.
std::set<ShaderUse> s_used;

void Survey(Driver& driver, Arguments&) {
    constexpr int kFramesBetweenLooks = 8;
    // The listener outlasts the command, so uses gather while later commands play.
    driver.OnFrame.Add(+[] {
        static int frame = 0;
        // Looks on frames 8, 16, 24 and so on, and only in a fight; the frames are counted outside
        // it too.
        if (++frame % kFramesBetweenLooks == 0 && Shortcuts::GameStateManager().State() == EGameState::INGAME)
            std::ranges::copy(Rendering::ShaderUses(), std::inserter(s_used, s_used.end()));
    });
}

nlohmann::json ColdShaders() {
    const auto& warm = Assets::Template("loading/shader_warm_up")->GetComponent<ShaderWarmUp>()->uses;
    nlohmann::json cold = nlohmann::json::array();
    // Without a survey the set is empty and so is the answer, which then says nothing about the
    // shaders.
    for (const ShaderUse& use : s_used) {
        if (std::ranges::find(warm, use) == warm.end())
            cold.push_back(nlohmann::json::parse(Serial::ToJson(use)));
    }
    return cold;
}

} // namespace

REGISTER_COMMAND("survey shaders", Survey);
REGISTER_STATUS("coldShaders", ColdShaders);
REGISTER_COMMAND("set multisampling", [](Driver&, Arguments& arguments) {
    // Switching off sets both to automatic, not to what they were before.
    const bool asAChip = arguments.Switch();
    Rendering::Settings().antiAliasing = asAChip ? AntiAliasing::Multisample : AntiAliasing::Automatic;
    Rendering::Settings().shadowDrawing = asAChip ? ShadowDrawing::ByDriver : ShadowDrawing::Automatic;
});
