#pragma once

#include "engine/animation/tween.h"
#include "ui_framework/views/ui_behaviour.h"

class IZombieKiller;
class Text;
class ZombieInfo;

/// A banner that cheers a burst of kills by traps or by exploding zombies. A bigger burst interrupts a smaller one's
/// banner.
class KillText : public UIBehaviour {
public:
    struct KillTextMessage {
        Color m_color;
        std::string m_key;

        void Describe(Fields& fields);
    };

    void OnKill(ZombieInfo& zombie, const Ref<IZombieKiller>& killer);

private:
    enum class Category { None, Low, Medium, High };

    static Category CategoryOf(int kills);

    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnStart() override;
    void OnLateUpdate() override;

    void ShowBanner(Category category);

    Ref<Text> m_text;
    std::vector<KillTextMessage> m_lowKillTexts;
    std::vector<KillTextMessage> m_mediumKillTexts;
    std::vector<KillTextMessage> m_highKillTexts;

    int m_nextKillCount = 0;
    float m_nextValidateTime = 0;
    Category m_lastTextCategory = Category::None;
    Tween m_textAnimKill;
};
