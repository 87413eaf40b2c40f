#include "screens/modes/mode_panels.h"

#include "core/shortcuts.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/canvas/text.h"
#include "ui_framework/level_map/level_text.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "world/game_logic.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_wave_logic.h"

REGISTER_COMPONENT(BonusLevelPanel);
REGISTER_COMPONENT(InfiniteModePanel);
REGISTER_COMPONENT(WaveText);

namespace {

constexpr float kAnnouncementDelay = 1.1f;

} // namespace

void BonusLevelPanel::Describe(Fields& fields) {
    fields.Required("m_killCount", m_killCount);
    fields.Required("m_coinCount", m_coinCount);
    fields.Required("m_gemCount", m_gemCount);
    fields.Required("m_waveCount", m_waveCount);
}

void BonusLevelPanel::OnCreate() {
    const Ref<BonusLevelManager> arena = Shortcuts::Get<BonusLevelManager>();
    if (!arena)
        return;
    const auto follow = [this](Event<int>& total, const Ref<Text>& counter) {
        counter->SetText("0");
        total.Add(this, [counter](int value) { counter->SetText(std::to_string(value)); });
    };
    follow(arena->OnKillCountChanged, m_killCount);
    follow(arena->OnEarnedCoinsChanged, m_coinCount);
    follow(arena->OnEarnedGemsChanged, m_gemCount);
    arena->OnWaveCountChanged.Add(this, &BonusLevelPanel::OnWaveCountChanged);
}

void BonusLevelPanel::OnWaveCountChanged(int wave) {
    m_punch.Complete();
    m_punch = Tween::PunchScale(m_waveCount->Owner(), Vec3(0.15f), 0.5f, 1, 1);
    m_waveCount->SetTextFast("ui_wave_x", wave);
    if (wave > 1)
        Audio::Play("Wave_Start");
}

void InfiniteModePanel::Describe(Fields& fields) {
    fields.Required("m_waveCount", m_waveCount);
}

void InfiniteModePanel::OnCreate() {
    if (const Ref<InfiniteModeWaveLogic> waves = Shortcuts::Get<InfiniteModeWaveLogic>())
        waves->OnWaveStart.Add(this, &InfiniteModePanel::OnWaveStart);
}

void InfiniteModePanel::OnWaveStart(int waveIndex) {
    if (waveIndex == 0)
        m_waveCount->SetTextFast("ui_wave_x", 1);
    BehaviourExt::InvokeAfter(Shortcuts::Get<GameLogic>(), kAnnouncementDelay,
                              Delegate<>(this, &InfiniteModePanel::AnnounceWave));
}

void InfiniteModePanel::AnnounceWave() {
    const InfiniteModeWaveLogic& waves = *Shortcuts::Get<InfiniteModeWaveLogic>();
    m_punch.Complete();
    m_punch = Tween::PunchScale(m_waveCount->Owner(), Vec3(0.5f), 1.5f, 1, 0);
    m_waveCount->SetTextFast("ui_wave_x", waves.WaveIndex() + 1);
    Audio::Play(waves.IsBossWave() ? "Alert_Boss" : "Wave_Start");
}

void WaveText::Describe(Fields& fields) {
    fields.Optional("m_offset", m_offset);
}

void WaveText::OnCreate() {
    m_text = GetComponent<Text>();
    m_levelText = GetComponent<LevelText>();
    if (const Ref<InfiniteMode> mode = Shortcuts::Get<InfiniteMode>()) {
        mode->OnStartInfiniteMode.Add(this, &WaveText::OnRunStart);
        mode->OnEndInfiniteMode.Add(this, &WaveText::OnRunEnd);
        Shortcuts::Get<InfiniteModeWaveLogic>()->OnWaveStart.Add(this, &WaveText::ShowWave);
    }
}

void WaveText::OnRunStart() {
    m_levelText->SetEnabled(false);
    ShowWave(0);
}

void WaveText::OnRunEnd() {
    m_levelText->SetEnabled(true);
    m_levelText->UpdateText();
}

void WaveText::ShowWave(int waveIndex) {
    m_text->SetText(std::to_string(waveIndex + m_offset + 1));
}
