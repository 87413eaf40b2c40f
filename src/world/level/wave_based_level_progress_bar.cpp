#include "world/level/wave_based_level_progress_bar.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "world/level/zombie_game_level_polytry.h"

REGISTER_COMPONENT(WaveBasedLevelProgressBar);

namespace {

struct Marker {
    int waves;       ///< It shows in levels of this many.
    float completed; ///< From this completion on.
};
constexpr std::array<Marker, 3> kMarkers{{{3, 0.32f}, {2, 0.5f}, {3, 0.66f}}};

} // namespace

void WaveBasedLevelProgressBar::Describe(Fields& fields) {
    LevelProgressBar::Describe(fields);
    fields.Required("waveIndicators", waveIndicators);
    fields.Required("completedWaveIndicators", completedWaveIndicators);
}

void WaveBasedLevelProgressBar::OnCreate() {
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME,
                                                       {this, &WaveBasedLevelProgressBar::OnLevelStart});
}

void WaveBasedLevelProgressBar::OnLevelStart() {
    m_currentLevelPolytry = dynamic_cast<ZombieGameLevelPolytry*>(Shortcuts::LevelManager().CurrentLevel().Get());
    const int totalWavesInLevel = m_currentLevelPolytry ? m_currentLevelPolytry->totalWavesInLevel : 0;
    for (std::size_t i = 0; i < kMarkers.size(); ++i) {
        waveIndicators.at(i)->Owner().SetActive(kMarkers[i].waves == totalWavesInLevel);
        completedWaveIndicators.at(i)->Owner().SetActive(false);
    }
}

void WaveBasedLevelProgressBar::CheckWaveIndicators() {
    if (!m_currentLevelPolytry)
        return;
    // Whatever the number of waves: a completed look that is its marker's child shows only with it.
    const float completion = m_currentLevelPolytry->GetCompletionPercent();
    for (std::size_t i = 0; i < kMarkers.size(); ++i) {
        if (completion >= kMarkers[i].completed)
            completedWaveIndicators.at(i)->Owner().SetActive(true);
    }
}
