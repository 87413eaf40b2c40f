#include "ui_framework/views/ui_behaviour.h"

#include "core/util/application_helper.h"
#include "engine/scene/engine.h"
#include "engine/scene/lifecycle.h"
#include "ui_framework/views/ui_view.h"

inline namespace QuillLib {

Ref<UIView> UIBehaviour::GetUIView() const {
    if (!m_uiView)
        m_uiView = GetComponentInParent<UIView>();
    if (!m_uiView)
        Log::Error("{} Failed to find UIView!", Owner().Name());
    return m_uiView;
}

void UIBehaviour::OnEnable() {
    const Ref<UIView> view = GetUIView();
    if (!view)
        return;
    view->RegisterChildUIBehaviour(this);
    if (view->IsVisible()) {
        OnShowSafe();
        if (!view->IsShowing() && m_lastKnowState == UIBehaviourState::SHOWN)
            OnFullyShownSafe();
    } else if (m_lastKnowState == UIBehaviourState::SHOWN) {
        OnHiddenSafe();
    }
}

void UIBehaviour::OnDisable() {
    if (!m_uiView)
        return;
    m_uiView->UnregisterChildUIBehaviour(this);
    if (!m_uiView->IsVisible())
        return;
    if (!m_uiView->IsHiding())
        OnHidingSafe();
    OnHiddenSafe();
}

void UIBehaviour::OnShowSafe() {
    if (std::exchange(m_lastKnowState, UIBehaviourState::SHOWN) != UIBehaviourState::SHOWN)
        Guarded(&UIBehaviour::OnShow);
}

void UIBehaviour::Guarded(void (UIBehaviour::*callback)()) {
    Lifecycle::Guard(*this, [this, callback] { (this->*callback)(); });
}

void UIBehaviour::GuardedHide(void (UIBehaviour::*callback)()) {
    m_lastKnowState = UIBehaviourState::HIDDEN;
    if (!ApplicationHelper::IsQuitting() && !Engine::Get().IsQuitting())
        Guarded(callback);
}

} // namespace QuillLib
