#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

class UIView;

/// The base of every screen and widget: a component inside a view, which tells it of showing and hiding. One that is
/// enabled or disabled while its view is visible gets the same callbacks as if the view had shown or hidden.
class UIBehaviour : public Component {
public:
    /// The nearest view on or above this object. Logs an error when there is none.
    Ref<UIView> GetUIView() const;

protected:
    /// An override of either calls the base's.
    void OnEnable() override;
    void OnDisable() override;

    virtual void OnShow() {}
    virtual void OnFullyShown() {}
    virtual void OnHiding() {}
    virtual void OnHidden() {}
    /// After every frame in which the view is visible, its animations included.
    virtual void VisibleUpdate() {}

private:
    friend class UIView;

    enum class UIBehaviourState { NONE, SHOWN, HIDDEN };

    // What one behaviour throws must not keep the callback from the others.
    void OnShowSafe();
    void OnFullyShownSafe() { Guarded(&UIBehaviour::OnFullyShown); }
    void OnHidingSafe() { GuardedHide(&UIBehaviour::OnHiding); }
    void OnHiddenSafe() { GuardedHide(&UIBehaviour::OnHidden); }
    void VisibleUpdateSafe() { Guarded(&UIBehaviour::VisibleUpdate); }
    void Guarded(void (UIBehaviour::*callback)());
    void GuardedHide(void (UIBehaviour::*callback)());

    mutable Ref<UIView> m_uiView;
    UIBehaviourState m_lastKnowState = UIBehaviourState::NONE;
};

} // namespace QuillLib
