#pragma once

#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "ui_framework/views/ui_behaviour.h"

class Text;

/// Makes the text beside it count up to the coins or gems that the lobby will pay for the level just won.
class ResourceEarnedDisplay : public UIBehaviour {
public:
    enum class CurrencyType { Coins, Gems };

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHidden() override { m_count.Kill(); }

    void CountUpTo(int amount);

    CurrencyType m_currencyType = CurrencyType::Coins;
    Ref<Object> m_resourceDisplay; ///< Hidden when no gems will be paid.
    float m_countDelay = 0;        ///< Real seconds, as is the duration.
    float m_countDuration = 0;
    SoundName m_countSound;

    Ref<Text> m_tmpText;
    Tween m_count;
};
