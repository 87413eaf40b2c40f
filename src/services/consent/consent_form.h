#pragma once

#include <optional>

#include "engine/async/task.h"
#include "ui_framework/views/ui_behaviour.h"

inline namespace QuillLib {
class MobileToggle;
}

/// What the player allows.
struct ConsentAnswers {
    bool Tracking = false;
    bool AdsTailoring = false;
};

/// Asks about tracking and tailored ads. It is made from its template, since it is first needed over the loading
/// screen, when there are no named views yet.
class ConsentForm final : public UIBehaviour {
public:
    /// With earlier answers the form starts from them and can be closed, which gives nothing. Without, it must be
    /// answered.
    static Task<std::optional<ConsentAnswers>> Ask(std::optional<ConsentAnswers> earlier);
    /// From `Ask` until the answer.
    static bool IsWaiting();

private:
    void Describe(Fields& fields) override;

    void AcceptAll() { Answer(ConsentAnswers{true, true}); }
    void RefuseAll() { Answer(ConsentAnswers{false, false}); }
    void SaveChoices();
    void Close() { Answer(std::nullopt); }
    void Answer(std::optional<ConsentAnswers> answers);
    void ShowAnswers(ConsentAnswers answers);

    static inline Ref<ConsentForm> s_latest;

    Ref<MobileToggle> m_trackingToggle;
    Ref<MobileToggle> m_tailoringToggle;
    Ref<Object> m_closeButton;
    TaskSource<std::optional<ConsentAnswers>> m_answer;
};
