#include "ui_framework/widgets/safe_area.h"

#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/screen.h"

namespace {

constexpr int kFrameRetries = 6;
constexpr int kTimedRetries = 6;
constexpr float kRetrySeconds = 0.5f;

} // namespace

inline namespace QuillLib {

REGISTER_COMPONENT(SafeArea);

void SafeArea::Describe(Fields& fields) {
    fields.Optional("m_conformX", m_conformX);
    fields.Optional("m_conformY", m_conformY);
}

void SafeArea::ApplySafeArea(int retryCount) {
    const Vec2 screen = Screen::Size();
    if (screen.x <= 0 || screen.y <= 0) {
        const auto retry = [this, retryCount] { ApplySafeArea(retryCount + 1); };
        if (retryCount < kFrameRetries)
            BehaviourExt::InvokeNextFrame(this, retry);
        else if (retryCount < kFrameRetries + kTimedRetries)
            BehaviourExt::InvokeAfterRealtime(this, kRetrySeconds, retry);
        return;
    }

    const PixelRect safe = Screen::SafeArea();
    const glm::bvec2 conform(m_conformX, m_conformY);
    const Vec2 min = glm::mix(Vec2(0), Vec2(safe.x, safe.y) / screen, conform);
    const Vec2 max = glm::mix(Vec2(1), Vec2(safe.x + safe.width, safe.y + safe.height) / screen, conform);
    if (std::min({min.x, min.y, max.x, max.y}) >= 0)
        RectTransform::Of(Owner()).SetAnchors(min, max);
}

} // namespace QuillLib
