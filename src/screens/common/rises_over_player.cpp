#include "screens/common/rises_over_player.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/camera.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(RisesOverPlayer);

namespace {

constexpr float kBarHeight = 0.6f; ///< Metres up the screen from where the bar hangs to above its top.

} // namespace

void RisesOverPlayer::Describe(Fields& fields) {
    fields.Required("m_tail", m_tail);
}

void RisesOverPlayer::OnCreate() {
    m_view = GetComponent<UIView>();
    m_rest = Owner().LocalPosition();
}

void RisesOverPlayer::OnLateUpdate() {
    if (!m_view->IsVisible())
        return;
    const Vec3 up = Camera::Main()->Owner().Up();
    const Vec3 rest = Owner().Parent()->TransformPoint(m_rest);
    const Vec3 bar = Shortcuts::Get<PlayerController>()->GetHealthBarPosition();
    Owner().SetPosition(rest + up * std::max(0.0f, glm::dot(bar - rest, up) + kBarHeight + m_tail));
}
