#include "screens/end_of_level/resource_earned_display.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/canvas/text.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(ResourceEarnedDisplay);

void ResourceEarnedDisplay::Describe(Fields& fields) {
    fields.Optional("m_currencyType", m_currencyType);
    fields.Required("m_resourceDisplay", m_resourceDisplay);
    fields.Optional("m_countDelay", m_countDelay);
    fields.Optional("m_countDuration", m_countDuration);
    fields.Optional("m_countSound", m_countSound);
}

void ResourceEarnedDisplay::OnCreate() {
    m_tmpText = GetComponent<Text>();
}

void ResourceEarnedDisplay::OnShow() {
    const auto level = Shortcuts::Get<LevelLogic>();
    if (m_currencyType == CurrencyType::Coins)
        CountUpTo(level->GetCurrentLevelCoinsEarned(true));
    else if (LevelLogic::PaysLevelGems())
        CountUpTo(level->GetCurrentLevelGemsEarned(true));
    else
        m_resourceDisplay->SetActive(false);
}

void ResourceEarnedDisplay::CountUpTo(int amount) {
    const auto show = [this, amount](float share) {
        std::string number = std::to_string(Math::RoundToInt(static_cast<double>(amount) * share));
        if (number == m_tmpText->GetText())
            return;
        m_tmpText->SetText(std::move(number));
        Audio::Play(m_countSound, 1, 1 + share / 2);
    };
    m_tmpText->SetText("0");
    m_count.Kill();
    m_count = Tween::Value(this, 0, 1, m_countDuration, show).Delay(m_countDelay).Unscaled();
}
