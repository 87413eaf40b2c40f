/*
 * Writes two texts about the current level when their view shows: its number, and the money it
 * earned. The number is set at once, while the money runs up in a routine over several frames.
 */
#include "ui_framework/level_map/level_text.h"

#include "core/items/currency.h"
#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/text.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(LevelText);
REGISTER_COMPONENT(UILevelRewardMoney);

void LevelText::Describe(Fields& fields) {
    fields.Optional("m_offset", m_offset);
    fields.Optional("m_displayPrefix", m_displayPrefix);
}

void LevelText::UpdateText() {
    const int number = Shortcuts::LevelManager().CurrentLevelIndex() + m_offset + 1;
    TranslateTMP& translator = *GetComponent<TranslateTMP>();
    // The translator is switched off when the bare number goes straight to its text component.
    translator.SetEnabled(m_displayPrefix);
    if (m_displayPrefix)
        translator.SetTextFast("ui_level", number);
    else
        translator.TextComponent()->SetText(std::to_string(number));
}

void UILevelRewardMoney::Describe(Fields& fields) {
    fields.Required("m_currency", m_currency);
    fields.Optional("m_delayBeforeCount", m_delayBeforeCount);
    fields.Optional("m_countSpeed", m_countSpeed);
}

void UILevelRewardMoney::RefreshMoneyCount() {
    // Two counts at once would write over each other in the same text.
    m_count.Stop();
    m_count = StartRoutine(Count(Math::TruncateToInt(Shortcuts::LevelManager().GetLevelCurrencyAmount(m_currency))));
}

Routine UILevelRewardMoney::Count(int target) {
    const auto show = [this](int amount) { GetComponent<Text>()->SetText(fmt::format("+ {0}", amount)); };
    // Shown before the delay, so that the last amount is not seen while waiting.
    show(0);
    co_await Seconds(m_delayBeforeCount);
    for (double timer = 0; timer <= 1; co_await NextFrame()) {
        timer += Time::Delta() * m_countSpeed;
        // The cap makes the last step show exactly the target. At a speed of 1.5 the count takes
        // about 0.67 seconds.
        show(Math::TruncateToInt(std::min(timer, 1.0) * target));
    }
}
