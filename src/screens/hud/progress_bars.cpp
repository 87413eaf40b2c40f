#include "screens/hud/progress_bars.h"

#include "core/levels/base_level.h"
#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode_wave_logic.h"

REGISTER_COMPONENT(LevelProgressBarColor);

void LevelProgressBarColor::OnWaveStart(int /*waveIndex*/) {
    Recolor(Shortcuts::Get<InfiniteModeWaveLogic>()->IsBossWave());
}

void LevelProgressBarColor::Describe(Fields& fields) {
    fields.Required("m_images", m_images);
    fields.Required("m_bossColor", m_bossColor);
}

void LevelProgressBarColor::OnCreate() {
    for (const Ref<Image>& image : m_images)
        m_originalColors.push_back(image->GetColor());
}

void LevelProgressBarColor::OnStart() {
    if (const auto waves = Shortcuts::Get<InfiniteModeWaveLogic>())
        waves->OnWaveStart.Add(this, &LevelProgressBarColor::OnWaveStart);
}

void LevelProgressBarColor::OnShow() {
    // Views are shown before the level is loaded, so it is taken from the list.
    const Ref<BaseLevel> level = Shortcuts::LevelManager().GetLevelToLoad();
    Recolor(level && level->HasTag("boss") && !Shortcuts::Get<LevelLogic>()->IsInAlternateMode());
}

void LevelProgressBarColor::Recolor(bool boss) {
    for (std::size_t i = 0; i < m_images.size(); ++i)
        m_images[i]->SetColor(boss ? m_bossColor : m_originalColors[i]);
}

inline namespace QuillLib {

REGISTER_COMPONENT(WaveProgressBar);

void WaveProgressBar::Describe(Fields& fields) {
    fields.Required("m_progressMask", m_progressMask);
    fields.Optional("m_smoothing", m_smoothing);
}

void WaveProgressBar::OnCreate() {
    Shortcuts::LevelManager().OnLevelLoad.Add({this, &WaveProgressBar::OnLevelLoad});
}

void WaveProgressBar::VisibleUpdate() {
    if (const Ref<BaseLevel> level = Shortcuts::LevelManager().CurrentLevel()) {
        m_progressMask->SetFillAmount(Math::SmoothDamp(m_progressMask->FillAmount(), level->GetCompletionPercent(),
                                                       m_currentVelocity, m_smoothing, Time::Delta()));
    }
}

void WaveProgressBar::OnLevelLoad() {
    m_progressMask->SetFillAmount(0);
}

} // namespace QuillLib
