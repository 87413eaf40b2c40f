#include "ui_framework/widgets/auto_text_animation.h"

#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "ui_framework/views/ui_view.h"

inline namespace QuillLib {

REGISTER_COMPONENT(AutoTextAnimation, -1);

void AutoTextAnimation::Describe(Fields& fields) {
    Typewriter::Describe(fields);
    fields.Optional("m_playTypeWriterOnShow", m_playTypeWriterOnShow);
    fields.Optional("m_hideTextDirectlyOnShow", m_hideTextDirectlyOnShow);
    fields.Operation("PlayAnimation", this, &AutoTextAnimation::PlayAnimation);
}

void AutoTextAnimation::OnCreate() {
    m_view = GetComponentInParent<UIView>();
}

void AutoTextAnimation::OnEnable() {
    m_view->OnShow.Add(this, &AutoTextAnimation::OnViewShow);
    m_view->OnHidden.Add(this, &AutoTextAnimation::Skip);
    if (m_view->IsVisible())
        OnViewShow();
}

void AutoTextAnimation::OnDisable() {
    Typewriter::OnDisable();
    m_view->OnShow.RemoveAll(this);
    m_view->OnHidden.RemoveAll(this);
}

void AutoTextAnimation::OnViewShow() {
    if (m_hideTextDirectlyOnShow)
        ShowText(Target().GetText());
    if (m_playTypeWriterOnShow)
        StartRevealing();
}

} // namespace QuillLib
