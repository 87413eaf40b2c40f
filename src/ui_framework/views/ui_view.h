#pragma once

#include "engine/audio/sound_name.h"
#include "engine/physics/layers.h"
#include "ui_framework/animation/ui_animation_manager.h"
#include "ui_framework/views/ui_behaviour.h"

class Canvas;
class CanvasGroup;
class GraphicRaycaster;
class RectTransform;

inline namespace QuillLib {

/// One screen, popup or panel: a canvas that shows and hides, at once or through its two sequences, and tells the
/// `UIBehaviour`s below it. A named view is found through `UIViewManager`. A view inside another follows that one.
class UIView final : public Component {
public:
    /// What follows the end of a hide. A DESTROY_OBJECT view always shows itself when it starts.
    enum class UIViewHideBehavior { DISABLE_CANVAS, DISABLE_OBJECT, DESTROY_OBJECT };
    /// What a view takes of the lobby while it shows: see `LobbyFloor`. One that pauses the game covers it.
    enum class UIViewLobbyClaim { NONE, PANEL, COVER };

    /// Each is raised before the same callback reaches the behaviours. The argument says whether the change is instant.
    Event<bool> OnShow;
    Event<> OnFullyShown;
    Event<bool> OnHide;
    Event<> OnHidden;

    void Show(bool instantAction = false) { Show(instantAction, true); }
    void Hide(bool instantAction = false) { Hide(instantAction, true); }
    void ShowAnotherView(const std::string& viewName);
    void HideAnotherView(const std::string& viewName);

    const std::string& Name() const { return m_name; }
    bool IsNameless() const { return m_isNameless; }
    bool ShouldHideOnStart() const { return m_hideOnStart && m_hideBehaviour != UIViewHideBehavior::DESTROY_OBJECT; }
    bool AutoCreateOnStart() const { return m_autoCreateOnStart; }

    /// True during both animations too.
    bool IsVisible() const;
    bool IsShowing() const { return m_isShowing; }
    bool IsHiding() const { return m_isHiding; }
    bool LastVisibilityChangeInstantaneous() const { return m_lastVisibilityChangeInstantaneous; }

    Canvas& GetCanvas() const;
    /// A view may be without these two.
    Ref<CanvasGroup> GetCanvasGroup() const;
    Ref<GraphicRaycaster> GetGraphicRaycaster() const;
    RectTransform& GetRectTransform() const;
    UIAnimationManager& AnimationManager() const { return *GetComponent<UIAnimationManager>(); }

    /// One that registers while the children are being told of something is not told of that.
    void RegisterChildUIBehaviour(const Ref<UIBehaviour>& child) { m_childUIBehaviours.push_back(child); }
    void UnregisterChildUIBehaviour(const Ref<UIBehaviour>& child);

private:
    enum class UIViewCommandType { NONE, SHOW, HIDE };

    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

    /// A call that is not regular is the view's own housekeeping: no analytics, events or callbacks.
    void Show(bool instantAction, bool isRegularCall);
    void Hide(bool instantAction, bool isRegularCall);
    void BeginChange(UIViewCommandType command, bool instantAction, bool isRegularCall);
    void PlayShowSound(float delay);
    void RegainHearing();
    /// Whether it covers the lobby while it shows.
    bool Covers() const { return m_pauseWhenVisible || m_lobbyClaim == UIViewLobbyClaim::COVER; }
    void ClaimLobby();
    void OpenOnTop();
    void OnShowEnded(bool callEvents);
    void OnHideEnded(bool callEvents);
    void OnShowEndedFromAnimationSequence();
    void OnHideEndedFromAnimationSequence();
    void DisableOrDestroyObject();
    void OnParentShow(bool instantAction);
    void OnParentHide(bool instantAction);
    bool IsParentLeavingOrHidden() const;
    /// False when a child showed or hid the view, which ends the change numbered `change`.
    bool TellChildren(void (UIBehaviour::*callback)(), int change);

    void ApplyCamera();
    void SetCameraMask(LayerMask mask) const;
    void HandleAnalyticsEvent(bool shown);
    void TrackTime() const;

    std::string m_name = "NewScreen";
    bool m_isNameless = false;
    bool m_hideOnStart = true;
    bool m_autoCreateOnStart = false;
    UIViewHideBehavior m_hideBehaviour = UIViewHideBehavior::DISABLE_OBJECT;
    bool m_pauseWhenVisible = false;
    UIViewLobbyClaim m_lobbyClaim = UIViewLobbyClaim::NONE;
    float m_deafSeconds = 0; ///< Real time without touches, for a view that comes up by itself under a finger.
    bool m_useCustomCulling = false;
    LayerMask m_customCullingMask;
    LayerMask m_defaultCullingMask;
    bool m_keepOnSceneChange = true;
    bool m_autoApplyCamera = true;
    bool m_overridePlaneDistance = true;
    float m_planeDistanceOffset = 0.1f;
    UIAnimationSequence m_showAnimationSequence;
    UIAnimationSequence m_hideAnimationSequence;
    bool m_preventAnalyticsEventsOnShow = true;
    bool m_preventAnalyticsEventsOnHide = true;
    SoundName m_showSound;
    float m_showSoundDelay = 0; ///< Real seconds, for a view that is only seen after a while.
    SoundName m_hideSound;

    mutable Ref<Canvas> m_canvas;
    Ref<UIView> m_parentView;
    std::vector<Ref<UIBehaviour>>
        m_childUIBehaviours; ///< One that leaves during a walk is an empty entry until after it.
    int m_childWalks = 0;
    int m_change = 0; ///< Counts the shows and hides that began.
    UIViewCommandType m_lastCommandType = UIViewCommandType::NONE;
    UIViewCommandType m_childViewStateWantedType = UIViewCommandType::NONE; ///< For when its parent view next shows.
    bool m_isShowing = false;
    bool m_isHiding = false;
    bool m_lastVisibilityChangeInstantaneous = false;
    bool m_shallExecuteHideBehavior = false;
    bool m_startupDone = false;
    float m_deafLeft = 0;
    float m_timeDeaf = 0;
    float m_timeShown = 0; ///< Unscaled seconds, over all runs.
};

} // namespace QuillLib
