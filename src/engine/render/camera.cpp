/*
 * Keeps enabled cameras in the render system's list and converts between world, viewport and
 * screen points. The conversions rest on ViewHeightAt, which gives the size of the visible slice
 * at a distance, and on Aspect; screen points are viewport points times the pixel size. Render
 * records a picture at once and leaves it pending for its target texture.
 */
#include "engine/render/camera.h"

#include "engine/assets/fields.h"
#include "engine/platform/screen.h"
#include "engine/render/render_system.h"
#include "engine/render/texture.h"
#include "engine/render/view_recorder.h"

#include <glm/ext/matrix_clip_space.hpp>

// Early, so that create hooks find the main camera.
REGISTER_COMPONENT(Camera, -20000);

Ref<Camera> Camera::Main() {
    const auto& cameras = RenderSystem::Get().cameras;
    // A tagged camera is taken even if it draws to a texture; only the fallback demands one
    // without.
    auto found = std::ranges::find_if(cameras, [](Camera* camera) { return camera->Owner().Tag() == "MainCamera"; });
    if (found == cameras.end())
        found = std::ranges::find_if(cameras, [](Camera* camera) { return !camera->targetTexture; });
    return found == cameras.end() ? nullptr : *found;
}

Event<const Camera&>& Camera::OnBeforeDraw() {
    static Event<const Camera&> event;
    return event;
}

std::vector<Ref<Camera>> Camera::All() {
    const auto& cameras = RenderSystem::Get().cameras;
    return {cameras.begin(), cameras.end()};
}

glm::ivec2 Camera::PixelSize() const {
    // At least 1 each way, so that Aspect never divides by zero.
    return glm::max(targetTexture ? targetTexture->Size() : Screen::Size(), 1);
}

float Camera::Aspect() const {
    const Vec2 size = PixelSize();
    return size.x / size.y;
}

float Camera::ViewHeightAt(float distance) const {
    // At 60 degrees and a distance of 10 this is 2 * 10 * tan(30°), about 11.5. An orthographic
    // camera ignores the distance: a size of 5 gives 10 everywhere.
    return 2 * (orthographic ? orthographicSize : distance * std::tan(fieldOfView * Math::kDegToRad / 2));
}

Mat4 Camera::ViewMatrix() const {
    // The view undoes the object's rotation and position. For a unit quaternion the conjugate is
    // the inverse, and the position has to be turned by it as well. The object's scale is left
    // out.
    const Quat back = glm::conjugate(Owner().Rotation());
    return Math::Compose(back * -Position(), back, Vec3(1));
}

Mat4 Camera::ProjectionMatrix() const {
    if (!orthographic)
        return glm::perspectiveLH_NO(fieldOfView * Math::kDegToRad, Aspect(), nearClip, farClip);
    const Vec2 half = Vec2(Aspect(), 1) * orthographicSize;
    return glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, nearClip, farClip);
}

Vec3 Camera::WorldToViewportPoint(Vec3 world) const {
    const Vec3 local = Owner().InverseTransformDirection(world - Position());
    const float height = ViewHeightAt(local.z);
    // In perspective the visible slice shrinks to nothing at the camera itself, so the centre
    // stands in for a division by zero. Behind the camera the height is negative, which mirrors x
    // and y.
    if (height == 0)
        return {0.5f, 0.5f, local.z};
    return {Vec2(local) / Vec2(height * Aspect(), height) + 0.5f, local.z};
}

Vec3 Camera::WorldToScreenPoint(Vec3 world) const {
    return WorldToViewportPoint(world) * Vec3(PixelSize(), 1);
}

Vec3 Camera::ViewportToWorldPoint(Vec3 viewport) const {
    // The reverse of WorldToViewportPoint: z is a distance in front of the camera, and it sets how
    // far an offset from the centre reaches.
    const Vec2 offset = (Vec2(viewport) - 0.5f) * Vec2(Aspect(), 1) * ViewHeightAt(viewport.z);
    return Position() + Owner().TransformDirection({offset, viewport.z});
}

Vec3 Camera::ScreenToWorldPoint(Vec3 screen) const {
    return ViewportToWorldPoint(screen / Vec3(PixelSize(), 1));
}

Ray Camera::ViewportPointToRay(Vec2 viewport) const {
    // The slice at distance 1 gives the sideways slope of a perspective ray. Orthographic rays are
    // parallel, so only their starting points differ.
    const Vec2 spread = orthographic ? Vec2(0) : (viewport - 0.5f) * Vec2(Aspect(), 1) * ViewHeightAt(1);
    return {ViewportToWorldPoint({viewport, nearClip}), Owner().TransformDirection(glm::normalize(Vec3(spread, 1)))};
}

Ray Camera::ScreenPointToRay(Vec2 screen) const {
    return ViewportPointToRay(screen / Vec2(PixelSize()));
}

void Camera::Render() {
    if (!targetTexture)
        throw std::logic_error("Only a camera with a target texture can render on demand");
    RenderSystem::Get().pendingPictures.Add(targetTexture, RecordCamera(*this, PixelSize()));
}

void Camera::Describe(Fields& fields) {
    fields.Optional("fieldOfView", fieldOfView);
    fields.Optional("orthographic", orthographic);
    fields.Optional("orthographicSize", orthographicSize);
    fields.Optional("nearClip", nearClip);
    fields.Optional("farClip", farClip);
    fields.Optional("cullingMask", cullingMask);
    fields.Optional("depth", depth);
    fields.Optional("clearsColor", clearsColor);
    fields.Optional("background", background);
}

void Camera::OnEnable() {
    RenderSystem::Get().cameras.push_back(this);
}

void Camera::OnDisable() {
    // Main and All go by this list, so a disabled camera must leave it.
    std::erase(RenderSystem::Get().cameras, this);
}
