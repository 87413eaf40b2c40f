#pragma once

#include "ui_framework/views/ui_behaviour.h"

class StartButton;

/// Offers the bonus arena in place of the next level.
class StartBonusLevelPopup : public UIBehaviour {
public:
    void Setup(const Ref<StartButton>& startButton) { m_startButton = startButton; }
    void StartBonusLevel();
    /// Declines. The start button's next tap starts the level.
    void StartRegularLevel();

private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    std::vector<Ref<Object>> m_freeLevelObjects;
    std::vector<Ref<Object>> m_payingLevelObjects;
    Ref<Object> m_noThanks;
    Ref<StartButton> m_startButton;
};
