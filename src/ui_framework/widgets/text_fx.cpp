#include "ui_framework/widgets/text_fx.h"

#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/text.h"
#include "engine/render/camera.h"

REGISTER_COMPONENT(TextFX);

namespace {

constexpr float kDistanceFromCamera = 7;
constexpr float kShrinkSeconds = 0.3f;
constexpr int kDefaultSortingOrder = 6;

} // namespace

void TextFX::Setup(const Ref<Object>& owner, const std::string& text, int layer) {
    m_followed = owner;
    m_anchor = owner ? owner->InverseTransformPoint(Position()) : Position();
    m_text->SetText(text);
    GetCanvas().SetSortingOrder(layer);
    m_sequence.Restart();
}

void TextFX::Setup(Vec3 pos, const std::string& text, int /*layer*/) {
    m_followed = nullptr;
    m_anchor = pos;
    if (!Strings::EqualsIgnoringCase(m_text->GetText(), text))
        m_text->SetText(text);
    m_sequence.Restart();
}

void TextFX::Describe(Fields& fields) {
    fields.Required("m_text", m_text);
    fields.Optional("m_scrollSpeed", m_scrollSpeed);
    fields.Optional("m_delayBeforeDisappear", m_delayBeforeDisappear);
    fields.Optional("m_spawnDuration", m_spawnDuration);
    fields.Optional("m_spawnEase", m_spawnEase);
}

void TextFX::OnCreate() {
    const Vec3 authoredScale = Owner().LocalScale();
    m_sequence = Tween::Sequence(this)
                     .Append(Tween::Scale(Owner(), authoredScale, m_spawnDuration).From(0).Ease(m_spawnEase))
                     .AppendInterval(m_delayBeforeDisappear)
                     .Append(Tween::Scale(Owner(), 0, kShrinkSeconds))
                     .OnComplete([this] { Owner().SetActive(false); })
                     .Pause();
    GetCanvas().SetSortingOrder(kDefaultSortingOrder);
}

void TextFX::OnUpdate() {
    m_anchor += Math::kUp * (Time::Delta() * m_scrollSpeed);
    // The pools are filled before the scene's camera exists, so it is looked up here.
    const Ref<Camera> camera = Camera::Main();
    if (!camera)
        return;
    const Vec2 onScreen = camera->WorldToScreenPoint(m_followed ? m_followed->TransformPoint(m_anchor) : m_anchor);
    Owner().SetPositionAndRotation(camera->ScreenToWorldPoint({onScreen, kDistanceFromCamera}),
                                   camera->Owner().Rotation());
}

Canvas& TextFX::GetCanvas() const {
    return *m_text->GetComponentInParent<Canvas>();
}
