#pragma once

#include "core/fwd.h"
#include "ui_framework/views/ui_behaviour.h"

inline namespace QuillLib {

/// Writes the level's number through the `TranslateTMP` beside it, each time its view shows.
class LevelText : public UIBehaviour {
public:
    void UpdateText();

private:
    void Describe(Fields& fields) override;
    void OnShow() override { UpdateText(); }

    int m_offset = 0;
    bool m_displayPrefix = true; ///< "LEVEL 3" rather than "3".
};

/// Counts the `Text` beside it up to what the level has earned, each time its view shows.
class UILevelRewardMoney : public UIBehaviour {
public:
    void RefreshMoneyCount();

private:
    void Describe(Fields& fields) override;
    void OnShow() override { RefreshMoneyCount(); }
    Routine Count(int target);

    Ref<GCurrency> m_currency;
    float m_delayBeforeCount = 0.4f; ///< Scaled seconds.
    float m_countSpeed = 1.5f;       ///< Whole counts a second.
    RoutineHandle m_count;
};

} // namespace QuillLib
