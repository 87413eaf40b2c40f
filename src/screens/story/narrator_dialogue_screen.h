#pragma once

#include "ui_framework/views/ui_behaviour.h"

class Text;

enum class NarratorPosition { Top, Bottom, Middle };

/// A speech panel that types what the narrator says, on game time. Touches go through it.
class NarratorDialogueScreen : public UIBehaviour {
public:
    void ShowDialogue(const std::string& text, NarratorPosition position);
    void HideDialogue();
    void SetPosition(NarratorPosition position);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    /// The anchors move with the screen's size, and are not laid out before the first showing.
    void VisibleUpdate() override { SetPosition(m_currentPosition); }

    Ref<Object> m_TopPosition;
    Ref<Object> m_BottomPosition;
    Ref<Object> m_MiddlePosition;
    Ref<Object> m_Narrator;
    Ref<Text> m_DialogueText;
    float m_textSpeed = 10; ///< Letters a second.
    NarratorPosition m_currentPosition = NarratorPosition::Middle;
};

/// One thing for the narrator to say, so that authored events can ask for it.
class NarratorLine : public Component {
public:
    void Say();
    /// Sends the narrator away, unless another line has been said since.
    void Hush();

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnEnable() override;
    void OnDisable() override;

    /// Not beneath something that covers the lobby.
    Routine SayWhenHeard();

    static inline Ref<NarratorLine> s_latest;

    std::string m_key;
    NarratorPosition m_position = NarratorPosition::Top;
    bool m_whileEnabled = false; ///< It is said without being asked, for as long as its object is active.
};
