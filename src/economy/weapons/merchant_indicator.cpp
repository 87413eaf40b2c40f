/*
 * Moves a HUD marker in each late update, once InitializeIndicator has given it a target and a
 * parent rectangle. The target is projected into that rectangle, and whether it lies inside
 * decides between HandleOnScreen, which sets the marker upright, and HandleOffScreen, which turns
 * it towards the target. Either way the position is then clamped to the free area. The premium
 * variant extends these two hooks to switch its crown.
 */
#include "economy/weapons/merchant_indicator.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/render/camera.h"
#include "services/ads/ad_manager.h"

REGISTER_COMPONENT(MerchantIndicator);
REGISTER_COMPONENT(MerchantIndicatorPremium);

namespace {

/// Of the screen's height.
constexpr float kBannerShare = 0.08f;

} // namespace

void MerchantIndicator::Describe(Fields& fields) {
    fields.Optional("arrowPadding", arrowPadding);
    fields.Optional("zRotationOffset", zRotationOffset);
}

void MerchantIndicator::InitializeIndicator(const Ref<Object>& target, const Ref<RectTransform>& parentRect) {
    _targetToPoint = target;
    _parentRect = parentRect;
    _arrowImage = GetComponent<Image>();
    // Without a player at this moment the origin stays empty, and OnLateUpdate returns early from
    // then on.
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        _fromPositionTransform = player->Owner();
}

void MerchantIndicator::OnLateUpdate() {
    if (!_targetToPoint || !_fromPositionTransform || !Camera::Main())
        return;
    const Vec2 point = TargetOnCanvas();
    if (CheckForOffscreenTarget(point))
        HandleOffScreen();
    else
        HandleOnScreen();

    // Measured in every frame, since the window can be resized.
    const Vec2 half = _parentRect->Size() / 2.0f;
    // The padding is taken from the width for both axes. A parent of 1080 by 1920 with a padding
    // of 10 loses 54 on each side, so reach is (486, 906).
    const Vec2 reach = half - arrowPadding / 100 * half.x;
    const float banner = Shortcuts::Get<AdManager>()->IsBannerActive() ? _parentRect->Height() * kBannerShare : 0;
    Owner().SetLocalScale(1);
    // An active banner raises just the lower limit: at a height of 1920 it takes 153.6, which
    // moves that limit from -906 to -752.4.
    Owner().SetLocalPosition(Vec3(glm::clamp(point, Vec2(0, banner) - reach, reach), 0));
}

Vec2 MerchantIndicator::TargetOnCanvas() const {
    const Vec3 projected = Camera::Main()->WorldToScreenPoint(_targetToPoint->Position());
    const Vec2 point = _parentRect->ScreenToLocal(Vec2(projected));
    // What lies behind the camera is projected to the opposite side.
    return projected.z < 0 ? -point : point;
}

bool MerchantIndicator::CheckForOffscreenTarget(Vec2 point) const {
    // Tests the full rectangle, not the padded one, so a target inside the margin still counts as
    // on screen.
    return std::abs(point.x) >= _parentRect->Width() / 2 || std::abs(point.y) >= _parentRect->Height() / 2;
}

void MerchantIndicator::HandleOffScreen() {
    // The angle comes from the ground plane, seen from the player: a target along +x gives 0
    // degrees, one along +z gives 90, before the offset.
    const Vec3 direction = _targetToPoint->Position() - _fromPositionTransform->Position();
    _arrowImage->SetEnabled(true);
    Owner().SetLocalEulerAngles({0, 0, zRotationOffset + glm::degrees(std::atan2(direction.z, direction.x))});
}

void MerchantIndicator::HandleOnScreen() {
    Owner().SetLocalRotation({});
}

void MerchantIndicatorPremium::Describe(Fields& fields) {
    MerchantIndicator::Describe(fields);
    fields.Required("premiumCrownImage", premiumCrownImage);
}

void MerchantIndicatorPremium::HandleOffScreen() {
    MerchantIndicator::HandleOffScreen();
    premiumCrownImage->SetActive(false);
}

void MerchantIndicatorPremium::HandleOnScreen() {
    MerchantIndicator::HandleOnScreen();
    premiumCrownImage->SetActive(true);
}
