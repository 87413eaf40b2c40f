#include "world/base/shatter_plank.h"

#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/math/random.h"
#include "engine/physics/rigidbody.h"

REGISTER_COMPONENT(ShatterPlank);

namespace {

constexpr float kPieceSeconds = 3;
constexpr float kScaleSeconds = 0.3f;

} // namespace

void ShatterPlank::Describe(Fields& fields) {
    fields.Required("m_baseContainer", m_baseContainer);
    fields.Required("m_shatterContainer", m_shatterContainer);
    fields.Optional("m_explosionForce", m_explosionForce);
    fields.Optional("m_explosionRadius", m_explosionRadius);
    fields.Optional("m_explosionOffset", m_explosionOffset);
    fields.Optional("m_useTransform", m_useTransform);
    fields.Optional("m_plankRepairSound", m_plankRepairSound);
}

void ShatterPlank::OnCreate() {
    m_shatterContainer->SetActive(false);
    MakeSpare();
}

void ShatterPlank::MakeSpare() {
    m_tmpShatterContainer = InstantiateInactive(m_shatterContainer, m_shatterContainer->Parent());
}

void ShatterPlank::Break(Vec3 position) {
    SilentBreak();
    m_shatterContainer->SetActive(true);
    const Vec3 centre = (m_useTransform ? Position() : position) + Owner().TransformDirection(m_explosionOffset);
    for (const Ref<Rigidbody>& body : m_shatterContainer->GetComponentsInChildren<Rigidbody>()) {
        body->AddExplosionForce(m_explosionForce, centre + Owner().Forward() * Random::Range(-0.5f, 0.5f),
                                m_explosionRadius);
        Tween::Scale(body->Owner(), 0, kScaleSeconds)
            .Ease(Ease::InBack)
            .Delay(kPieceSeconds * Random::Range(0.8f, 1.2f))
            .OnComplete([body] { body->Owner().Destroy(); });
    }
}

void ShatterPlank::SilentBreak() {
    m_regrowth.Kill();
    m_baseContainer->SetActive(false);
    m_isShattered = true;
}

void ShatterPlank::Reset(float delay, float pitch, bool silently) {
    m_shatterContainer->Destroy();
    m_shatterContainer = m_tmpShatterContainer;
    MakeSpare();

    m_baseContainer->SetActive(true);
    m_regrowth.Kill();
    m_regrowth = Tween::Scale(m_baseContainer, 1, kScaleSeconds)
                     .From(0)
                     .Ease(Ease::OutBack)
                     .Delay(delay)
                     .Link(this)
                     .OnStart([this, pitch, silently] {
                         if (!silently)
                             Audio::PlayAt(m_plankRepairSound, Position(), 1, pitch);
                     })
                     .OnComplete([this] { m_isShattered = false; });
}
