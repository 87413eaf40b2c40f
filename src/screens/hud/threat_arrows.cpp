#include "screens/hud/threat_arrows.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/render/camera.h"
#include "screens/common/rails.h"
#include "services/ads/ad_manager.h"
#include "ui_framework/widgets/spawn_alert_icon.h"
#include "world/base/barricade_manager.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_spawner.h"

REGISTER_COMPONENT(ThreatDetectionArrow);
REGISTER_COMPONENT(ThreatIndicatorHandler);
REGISTER_COMPONENT(ThreatDetectionArrowColorEffect);

namespace {

constexpr float kBannerShare = 0.08f; ///< Of the height.
constexpr float kButtonGap = 36;      ///< Canvas units, past a button's label and badge.
constexpr float kArrowPitch = 1.25f;  ///< In widths; leaves room for an alert between two arrows.

/// Where a point of the world lies in a rectangle of the HUD.
Vec2 Project(Vec3 world, const RectTransform& rect) {
    const Vec3 onScreen = Camera::Main()->WorldToScreenPoint(world);
    const Vec2 local = rect.ScreenToLocal(onScreen);
    // What is behind the camera projects to the opposite side.
    return onScreen.z > 0 ? local : -Math::Normalized(local) * (rect.Width() + rect.Height());
}

} // namespace

void ThreatDetectionArrow::Describe(Fields& fields) {
    fields.Required("_alert", _alert);
    fields.Optional("arrowPadding", arrowPadding);
    fields.Optional("zRotationOffset", zRotationOffset);
}

void ThreatDetectionArrow::OnCreate() {
    _arrowImage = GetComponent<Image>();
    _parentRect = GetComponentInParent<ThreatIndicatorHandler>()->ParentRect();
    Shortcuts::GameStateManager().RegisterOnExitState(EGameState::INGAME, {this, &ThreatDetectionArrow::OnLeaveLevel});
}

void ThreatDetectionArrow::OnStart() {
    _borderValue = arrowPadding / 100 * _parentRect->Width() / 2;
    bannerAdComp = _parentRect->Height() * kBannerShare;
    if (const auto player = Shortcuts::Get<PlayerController>())
        _fromPositionTransform = player->Owner();
    _spawner = Shortcuts::Get<LevelLogic>()->GetUntrackedSpawner();
}

void ThreatDetectionArrow::OnUpdate() {
    const ZombieInfo* threat = FindThreat();
    _alert->SetEnabled(threat && _spawner->AlertIcon() && _spawner->AlertIcon()->IsAlertActive());
    _arrowImage->SetEnabled(threat && _fromPositionTransform);
    if (_arrowImage->IsEnabled())
        PointAt(threat->Position());
}

void ThreatDetectionArrow::OnLeaveLevel() {
    if (_spawner)
        _spawner->isTracked = false;
    Shortcuts::GameStateManager().UnregisterOnExitState(EGameState::INGAME,
                                                        {this, &ThreatDetectionArrow::OnLeaveLevel});
    Owner().Destroy();
}

const ZombieInfo* ThreatDetectionArrow::FindThreat() const {
    if (!_spawner)
        return nullptr;
    auto& zombies = _spawner->TrackableZombies();
    for (auto zombie = zombies.begin(); zombie != zombies.end();) {
        if ((*zombie)->IsDead() || (*zombie)->IsDespawned())
            zombie = zombies.erase(zombie);
        else if ((*zombie)->ZombieState() == ZombieInfo::EZombieState::DIG_IN)
            ++zombie;
        else
            return zombie->get();
    }
    return nullptr;
}

void ThreatDetectionArrow::PointAt(Vec3 target) {
    const Vec3 direction = Math::Normalized(target - Math::Flat(_fromPositionTransform->Position()));
    Owner().SetLocalEulerAngles({0, 0, zRotationOffset + std::atan2(direction.z, direction.x) * Math::kRadToDeg});
    _alert->Owner().SetRotation({});

    const Vec2 point = Project(target, *_parentRect);
    const Rect area = _parentRect->LocalRect();
    const bool inSight = point.x > area.min.x && point.x < area.max.x && point.y > area.min.y && point.y < area.max.y;
    Owner().SetLocalScale(inSight ? 0 : 1);
    if (inSight)
        return;
    const float bottomMargin = Shortcuts::Get<AdManager>()->IsBannerActive() ? bannerAdComp : 0;
    const Vec2 lowest = area.min + Vec2(_borderValue, _borderValue + bottomMargin);
    Owner().SetLocalPosition({glm::clamp(point, lowest, area.max - _borderValue), 0});
    StepAside();
}

Ref<OverFloor> ThreatDetectionArrow::FindButton(const Ref<OverFloor>& last) const {
    const Rect place = RectTransform::Of(Owner()).ScreenRect();
    if (const Ref<OverFloor> button = OverFloor::FindOn(place))
        return button;
    // It goes back only when there is room to spare, or it would hop to and fro at the button's edge.
    const Vec2 spare = place.Size() / 2.0f;
    return last && last->LiesOn({place.min - spare, place.max + spare}) ? last : nullptr;
}

void ThreatDetectionArrow::StepAside() {
    const float width = RectTransform::Of(Owner()).Width();
    Vec3 position = Owner().LocalPosition();
    const float inward = position.x > _parentRect->LocalRect().Centre().x ? -1.f : 1.f;
    const auto goTo = [&](float x) { position.x = inward * std::max(inward * position.x, inward * x); };
    const Ref<OverFloor> lastButton = std::exchange(m_button, nullptr);
    // Beside one thing it may meet the next. It only ever goes inward, and so it arrives.
    float before = 0;
    do {
        before = position.x;
        if (const Ref<OverFloor> button = FindButton(lastButton)) {
            const Rect place = RectTransform::Of(button->Owner()).ScreenRect();
            const float edge = _parentRect->ScreenToLocal(inward > 0 ? place.max : place.min).x;
            goTo(edge + inward * (width / 2 + kButtonGap));
            m_button = button;
        }
        // The arrows before it keep their places.
        for (int i = 0; Owner().Parent()->Child(i) != &Owner(); ++i) {
            const Object& other = *Owner().Parent()->Child(i);
            const bool isShown = other.GetComponent<Image>()->IsEnabled() && other.LocalScale().x > 0;
            if (isShown && glm::distance(Vec2(other.LocalPosition()), Vec2(position)) < width)
                goTo(other.LocalPosition().x + inward * kArrowPitch * width);
        }
        Owner().SetLocalPosition(position);
    } while (inward * position.x > inward * before);
}

void ThreatIndicatorHandler::Describe(Fields& fields) {
    fields.Required("m_arrowTemplate", m_arrowTemplate);
}

void ThreatIndicatorHandler::OnCreate() {
    _parentRect = GetComponentInParent<RectTransform>();
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME,
                                                       {this, &ThreatIndicatorHandler::OnEnterLevel});
}

void ThreatIndicatorHandler::OnEnterLevel() {
    const auto flow = Shortcuts::Get<LevelLogic>();
    if (!flow || flow->IsInAlternateMode())
        return;
    const std::size_t count = Shortcuts::Get<BarricadeManager>()->Barricades.size();
    for (std::size_t i = 0; i < count; ++i)
        Instantiate(m_arrowTemplate, Owner());
}

void ThreatDetectionArrowColorEffect::Describe(Fields& fields) {
    fields.Optional("startColor", startColor);
    fields.Optional("endColor", endColor);
    fields.Optional("duration", duration);
    fields.Optional("loop", loop);
}

void ThreatDetectionArrowColorEffect::OnStart() {
    _image = GetComponent<Image>();
    _image->SetColor(startColor);
}

void ThreatDetectionArrowColorEffect::OnUpdate() {
    _timer += Time::Delta();
    const float progress = _timer < duration ? _timer / duration : 1;
    _image->SetColor(Math::Lerp(startColor, endColor, _forward ? progress : 1 - progress));
    if (progress < 1)
        return;
    if (_forward && !loop)
        SetEnabled(false);
    _timer = 0;
    _forward = !_forward;
}
