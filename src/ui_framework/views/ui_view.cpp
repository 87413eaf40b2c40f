#include "ui_framework/views/ui_view.h"

#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "core/time/behaviour_ext.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view_manager.h"

namespace {

constexpr int kViewAnimationPriority = 10;
constexpr int kCurrencyBarOrder = 500; ///< It lies over every screen that spends from it.
/// A longer frame is a return from the background, not time spent looking.
constexpr float kLongestCountedFrame = 5;
constexpr float kLongestDeafFrame = 0.1f;
constexpr float kMostDeafSpans = 3;

using ConflictMode = UIAnimationManager::AnimationConflictMode;

Ref<Camera> FindFirstActiveCamera(int layer) {
    Ref<Camera> first;
    for (const Ref<Camera>& camera : Camera::All()) {
        if (camera->cullingMask.Contains(layer) && (!first || camera->depth < first->depth))
            first = camera;
    }
    return first ? first : Camera::Main();
}

} // namespace

inline namespace QuillLib {

REGISTER_COMPONENT(UIView, -8500);

void UIView::Describe(Fields& fields) {
    fields.Optional("m_name", m_name);
    fields.Optional("m_isNameless", m_isNameless);
    fields.Optional("m_hideOnStart", m_hideOnStart);
    fields.Optional("m_autoCreateOnStart", m_autoCreateOnStart);
    fields.Optional("m_hideBehaviour", m_hideBehaviour);
    fields.Optional("m_pauseWhenVisible", m_pauseWhenVisible);
    fields.Optional("m_lobbyClaim", m_lobbyClaim);
    fields.Optional("m_deafSeconds", m_deafSeconds);
    fields.Optional("m_useCustomCulling", m_useCustomCulling);
    fields.Optional("m_customCullingMask", m_customCullingMask);
    fields.Optional("m_defaultCullingMask", m_defaultCullingMask);
    fields.Optional("m_keepOnSceneChange", m_keepOnSceneChange);
    fields.Optional("m_autoApplyCamera", m_autoApplyCamera);
    fields.Optional("m_overridePlaneDistance", m_overridePlaneDistance);
    fields.Optional("m_planeDistanceOffset", m_planeDistanceOffset);
    fields.Optional("m_showAnimationSequence", m_showAnimationSequence);
    fields.Optional("m_hideAnimationSequence", m_hideAnimationSequence);
    fields.Optional("m_preventAnalyticsEventsOnShow", m_preventAnalyticsEventsOnShow);
    fields.Optional("m_preventAnalyticsEventsOnHide", m_preventAnalyticsEventsOnHide);
    fields.Optional("m_showSound", m_showSound);
    fields.Optional("m_showSoundDelay", m_showSoundDelay);
    fields.Optional("m_hideSound", m_hideSound);
    fields.Operation("Show", this, static_cast<void (UIView::*)(bool)>(&UIView::Show));
    fields.Operation("Hide", this, static_cast<void (UIView::*)(bool)>(&UIView::Hide));
    fields.Operation("ShowAnotherView", this, &UIView::ShowAnotherView);
    fields.Operation("HideAnotherView", this, &UIView::HideAnotherView);
}

void UIView::OnLoaded() {
    if (!GetComponent<Canvas>() || !GetComponent<UIAnimationManager>())
        throw AssetError("a view needs a Canvas and a UIAnimationManager");
}

void UIView::OnCreate() {
    const Ref<Object> parent = Owner().Parent();
    if (!m_isNameless) {
        UIViewManager::RegisterAliveView(this);
        if (!parent && m_keepOnSceneChange)
            Owner().KeepAcrossScenes();
    }
    m_parentView = parent ? parent->GetComponentInParent<UIView>() : nullptr;
    if (m_parentView) {
        m_parentView->OnShow.Add(this, &UIView::OnParentShow);
        m_parentView->OnHide.Add(this, &UIView::OnParentHide);
    }
    Hide(true, false);
    m_lastCommandType = m_childViewStateWantedType = UIViewCommandType::NONE;
}

void UIView::OnEnable() {
    if (m_parentView && !m_parentView->IsVisible())
        Hide(true, false);
    else if (m_parentView && m_parentView->IsHiding())
        Hide(false, true);
}

void UIView::OnStart() {
    ApplyCamera();
    if (!ShouldHideOnStart())
        Show(Time::Frame() < 2);
    m_startupDone = true;
}

void UIView::OnUpdate() {
    if (m_shallExecuteHideBehavior)
        DisableOrDestroyObject();
}

void UIView::OnLateUpdate() {
    if (!IsVisible())
        return;
    if (m_deafLeft > 0)
        RegainHearing();
    TellChildren(&UIBehaviour::VisibleUpdateSafe, m_change);
    if (Time::UnscaledDelta() < kLongestCountedFrame)
        m_timeShown += Time::UnscaledDelta();
}

void UIView::RegainHearing() {
    // The frame in which it is built may be long, and whoever still taps has not seen it yet.
    const float elapsed = std::min(Time::UnscaledDelta(), kLongestDeafFrame);
    m_timeDeaf += elapsed;
    const bool isTapped =
        std::ranges::any_of(Input::Touches(), [](const Touch& touch) { return touch.phase == TouchPhase::Began; });
    m_deafLeft = isTapped ? std::min(m_deafSeconds, m_deafSeconds * kMostDeafSpans - m_timeDeaf) : m_deafLeft - elapsed;
    if (m_deafLeft <= 0 && !m_isHiding)
        GetCanvasGroup()->SetInteractable(true);
}

void UIView::OnDestroy() {
    if (const auto pause = QuillLibCoreShortcuts::Get<PauseManager>(); pause && m_pauseWhenVisible)
        pause->RemovePauseToken(this, false);
    LobbyFloor::Release(this);
    // A rejected duplicate must not overwrite the time of the view that holds the name.
    if (!m_isNameless && UIViewManager::UnregisterAliveView(this))
        TrackTime();
}

void UIView::Show(bool instantAction, bool isRegularCall) {
    if (IsVisible() && !m_isHiding)
        return;
    if (isRegularCall && IsParentLeavingOrHidden()) {
        m_childViewStateWantedType = UIViewCommandType::SHOW;
        return;
    }

    const int change = m_change + 1;
    m_shallExecuteHideBehavior = false;
    GetCanvas().SetEnabled(true);
    BeginChange(UIViewCommandType::SHOW, instantAction, isRegularCall);
    if (m_hideBehaviour == UIViewHideBehavior::DISABLE_OBJECT)
        Owner().SetActive(true);
    if (isRegularCall || !instantAction)
        PlayShowSound(instantAction ? 0 : m_showSoundDelay);
    if (isRegularCall && change == m_change) {
        OnShow(instantAction);
        TellChildren(&UIBehaviour::OnShowSafe, change);
    }
    if (change != m_change)
        return;

    m_showAnimationSequence.GoOnFrom(m_hideAnimationSequence);
    AnimationManager().StopAnimationSequence(m_hideAnimationSequence);
    if (instantAction)
        OnShowEnded(isRegularCall);
    else
        AnimationManager().PlayAnimationSequence(m_showAnimationSequence, kViewAnimationPriority, 0,
                                                 {this, &UIView::OnShowEndedFromAnimationSequence},
                                                 ConflictMode::KILL_IF_PLAYING_BEFORE);
}

void UIView::Hide(bool instantAction, bool isRegularCall) {
    if (!IsVisible() || m_isHiding) {
        if (isRegularCall && IsParentLeavingOrHidden())
            m_childViewStateWantedType = UIViewCommandType::HIDE;
        return;
    }
    if (isRegularCall && m_parentView && !m_parentView->IsVisible()) {
        m_childViewStateWantedType = UIViewCommandType::HIDE;
        return OnHideEnded(false);
    }

    const int change = m_change + 1;
    BeginChange(UIViewCommandType::HIDE, instantAction, isRegularCall);
    if (isRegularCall && change == m_change) {
        OnHide(instantAction);
        TellChildren(&UIBehaviour::OnHidingSafe, change);
    }
    if (change != m_change)
        return;

    if (instantAction) {
        AnimationManager().StopAllAnimationSequence();
        return OnHideEnded(isRegularCall);
    }
    m_hideAnimationSequence.GoOnFrom(m_showAnimationSequence);
    AnimationManager().StopAnimationSequence(m_showAnimationSequence);
    AnimationManager().PlayAnimationSequence(m_hideAnimationSequence, kViewAnimationPriority, 0,
                                             {this, &UIView::OnHideEndedFromAnimationSequence},
                                             ConflictMode::KILL_IF_PLAYING_AFTER);
}

void UIView::BeginChange(UIViewCommandType command, bool instantAction, bool isRegularCall) {
    const bool showing = command == UIViewCommandType::SHOW;
    ++m_change;
    m_lastCommandType = m_childViewStateWantedType = command;
    m_isShowing = showing;
    m_isHiding = !showing;
    m_lastVisibilityChangeInstantaneous = instantAction;

    m_deafLeft = showing ? m_deafSeconds : 0;
    m_timeDeaf = 0;
    if (const auto group = GetCanvasGroup())
        group->SetInteractable(showing && m_deafLeft == 0);
    if (const auto raycaster = GetGraphicRaycaster())
        raycaster->SetEnabled(showing);
    SetCameraMask(showing ? m_customCullingMask : m_defaultCullingMask);
    if (!showing && (isRegularCall || !instantAction))
        Audio::Play(m_hideSound);
    if (isRegularCall)
        HandleAnalyticsEvent(showing);
    if (m_pauseWhenVisible) {
        const auto pause = QuillLibCoreShortcuts::Get<PauseManager>();
        showing ? pause->AddPauseToken(this) : pause->RemovePauseToken(this, false);
    }
    if (showing)
        ClaimLobby();
}

void UIView::ClaimLobby() {
    if (Covers()) {
        LobbyFloor::Take(this, LobbyFloor::Claim::Cover);
        OpenOnTop();
    } else if (m_lobbyClaim == UIViewLobbyClaim::PANEL) {
        LobbyFloor::Take(this, LobbyFloor::Claim::Panel);
    }
}

void UIView::OpenOnTop() {
    Canvas& canvas = GetCanvas();
    canvas.SetLift(0);
    const int ownOrder = canvas.SortingOrder();
    int order = ownOrder;
    for (const Ref<UIView>& view : UIViewManager::GetAllAliveNamedViews()) {
        if (const int below = view->GetCanvas().SortingOrder();
            view.Get() != this && view->Covers() && view->IsVisible() && !view->IsHiding() && below < kCurrencyBarOrder)
            order = std::max(order, below + 1);
    }
    canvas.SetLift(order - ownOrder);
}

void UIView::PlayShowSound(float delay) {
    if (delay <= 0) {
        Audio::Play(m_showSound);
        return;
    }
    BehaviourExt::InvokeAfterRealtime(this, delay, [this, change = m_change] {
        if (change == m_change)
            Audio::Play(m_showSound);
    });
}

void UIView::OnShowEnded(bool callEvents) {
    m_isShowing = false;
    if (!callEvents)
        return;
    if (const auto record = UIViewManager::SaveData(); record && !m_isNameless) {
        if (const auto stored = record->UIViewDuration.find(m_name); stored != record->UIViewDuration.end())
            m_timeShown = stored->second;
    }
    const int change = m_change;
    OnFullyShown();
    TellChildren(&UIBehaviour::OnFullyShownSafe, change);
}

void UIView::OnHideEnded(bool callEvents) {
    GetCanvas().SetEnabled(false);
    m_isHiding = false;
    m_hideAnimationSequence.RestoreState();
    m_showAnimationSequence.RestoreState();
    if (callEvents) {
        const int change = m_change;
        OnHidden();
        if (!TellChildren(&UIBehaviour::OnHiddenSafe, change))
            return;
    }
    LobbyFloor::Release(this);
    if (m_startupDone)
        DisableOrDestroyObject();
    else
        m_shallExecuteHideBehavior = true;
}

void UIView::OnShowEndedFromAnimationSequence() {
    if (m_lastCommandType == UIViewCommandType::SHOW)
        OnShowEnded(true);
}

void UIView::OnHideEndedFromAnimationSequence() {
    if (m_lastCommandType == UIViewCommandType::HIDE)
        OnHideEnded(true);
}

void UIView::DisableOrDestroyObject() {
    if (m_hideBehaviour == UIViewHideBehavior::DISABLE_OBJECT)
        Owner().SetActive(false);
    else if (m_hideBehaviour == UIViewHideBehavior::DESTROY_OBJECT)
        Owner().Destroy();
}

void UIView::OnParentShow(bool instantAction) {
    if (m_childViewStateWantedType == UIViewCommandType::SHOW)
        Show(instantAction);
}

void UIView::OnParentHide(bool instantAction) {
    const UIViewCommandType wanted = m_childViewStateWantedType;
    Hide(instantAction);
    m_childViewStateWantedType = wanted;
}

bool UIView::IsParentLeavingOrHidden() const {
    return m_parentView && (!m_parentView->IsVisible() || m_parentView->IsHiding());
}

bool UIView::TellChildren(void (UIBehaviour::*callback)(), int change) {
    ++m_childWalks;
    for (std::size_t i = 0, count = m_childUIBehaviours.size(); i < count && change == m_change; ++i) {
        if (UIBehaviour* child = m_childUIBehaviours[i].Get(); child && child->IsActiveAndEnabled())
            (child->*callback)();
    }
    if (--m_childWalks == 0)
        std::erase(m_childUIBehaviours, nullptr);
    return change == m_change;
}

void UIView::UnregisterChildUIBehaviour(const Ref<UIBehaviour>& child) {
    std::ranges::replace(m_childUIBehaviours, child, Ref<UIBehaviour>());
    if (m_childWalks == 0)
        std::erase(m_childUIBehaviours, nullptr);
}

void UIView::ShowAnotherView(const std::string& viewName) {
    UIViewManager::ShowView(viewName);
}

void UIView::HideAnotherView(const std::string& viewName) {
    UIViewManager::GetView(viewName)->Hide();
}

bool UIView::IsVisible() const {
    return GetCanvas().IsEnabled();
}

Canvas& UIView::GetCanvas() const {
    if (!m_canvas)
        m_canvas = GetComponent<Canvas>();
    return *m_canvas;
}

Ref<CanvasGroup> UIView::GetCanvasGroup() const {
    return GetComponent<CanvasGroup>();
}

Ref<GraphicRaycaster> UIView::GetGraphicRaycaster() const {
    return GetComponent<GraphicRaycaster>();
}

RectTransform& UIView::GetRectTransform() const {
    return RectTransform::Of(Owner());
}

void UIView::ApplyCamera() {
    Canvas& canvas = GetCanvas();
    if (m_autoApplyCamera && !canvas.GetCamera()) {
        if (const auto camera = FindFirstActiveCamera(Owner().Layer())) {
            canvas.SetCamera(camera);
            m_defaultCullingMask = camera->cullingMask;
        }
    }
    if (const auto camera = canvas.GetCamera(); camera && m_overridePlaneDistance)
        canvas.SetPlaneDistance(camera->nearClip + m_planeDistanceOffset);
}

void UIView::SetCameraMask(LayerMask mask) const {
    if (const auto camera = m_useCustomCulling ? GetCanvas().GetCamera() : nullptr)
        camera->cullingMask = mask;
}

void UIView::HandleAnalyticsEvent(bool shown) {
    const auto analytics = QuillLibCoreShortcuts::Get<AnalyticManager>();
    const auto record = UIViewManager::SaveData();
    if (m_isNameless || !analytics || !record)
        return;
    const int count = ++(shown ? record->UIViewShowCount : record->UIViewHideCount)[m_name];
    if (!(shown ? m_preventAnalyticsEventsOnShow : m_preventAnalyticsEventsOnHide))
        analytics->TrackDesignEvent("View:" + m_name + (shown ? ":Show" : ":Hide"), static_cast<float>(count));
    if (!shown)
        TrackTime();
}

void UIView::TrackTime() const {
    const auto analytics = QuillLibCoreShortcuts::Get<AnalyticManager>();
    const auto record = UIViewManager::SaveData();
    if (!analytics || !record)
        return;
    // A view that has not been fully shown in this run has not read the total of the earlier ones.
    float& total = record->UIViewDuration[m_name];
    total = std::max(total, m_timeShown);
    analytics->TrackDesignEvent("View:" + m_name + ":Duration", total);
}

} // namespace QuillLib
