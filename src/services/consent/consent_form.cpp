/*
 * Shows one consent form at a time and turns its buttons into the result of a task. Ask makes a
 * form from the template, or joins the one still waiting in s_latest. The operations named in
 * Describe lead to Answer, which hides the form and completes the task.
 */
#include "services/consent/consent_form.h"

#include "engine/assets/asset.h"
#include "engine/assets/fields.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/mobile_toggle.h"

REGISTER_COMPONENT(ConsentForm);

void ConsentForm::Describe(Fields& fields) {
    fields.Required("m_trackingToggle", m_trackingToggle);
    fields.Required("m_tailoringToggle", m_tailoringToggle);
    fields.Required("m_closeButton", m_closeButton);
    fields.Operation("AcceptAll", this, &ConsentForm::AcceptAll);
    fields.Operation("RefuseAll", this, &ConsentForm::RefuseAll);
    fields.Operation("SaveChoices", this, &ConsentForm::SaveChoices);
    fields.Operation("Close", this, &ConsentForm::Close);
}

Task<std::optional<ConsentAnswers>> ConsentForm::Ask(std::optional<ConsentAnswers> earlier) {
    // A second Ask during the wait shares the open form, and its earlier answers are ignored.
    if (!IsWaiting()) {
        const Ref<Object> form = Instantiate(Assets::Template("consent_form"));
        form->KeepAcrossScenes();
        s_latest = form->GetComponent<ConsentForm>();
        s_latest->m_closeButton->SetActive(earlier.has_value());
        s_latest->ShowAnswers(earlier.value_or(ConsentAnswers()));
    }
    return s_latest->m_answer.GetTask();
}

bool ConsentForm::IsWaiting() {
    // Null before the first Ask. An answered form no longer counts, so the next Ask makes a new
    // one.
    return s_latest && !s_latest->m_answer.IsDone();
}

void ConsentForm::SaveChoices() {
    Answer(ConsentAnswers{m_trackingToggle->IsOn(), m_tailoringToggle->IsOn()});
}

void ConsentForm::Answer(std::optional<ConsentAnswers> answers) {
    // The first answer stands, and a later press does nothing.
    if (m_answer.IsDone())
        return;
    // AcceptAll and RefuseAll bypass the toggles, so these are moved to match. Close leaves them
    // alone.
    if (answers)
        ShowAnswers(*answers);
    GetUIView()->Hide();
    m_answer.SetResult(answers);
}

void ConsentForm::ShowAnswers(ConsentAnswers answers) {
    m_trackingToggle->UpdateToggleState(answers.Tracking);
    m_tailoringToggle->UpdateToggleState(answers.AdsTailoring);
}
