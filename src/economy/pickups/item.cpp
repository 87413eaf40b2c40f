#include "economy/pickups/item.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "engine/base/time.h"
#include "engine/physics/rigidbody.h"
#include "engine/platform/haptics.h"

namespace {

constexpr float kChestHeight = 1.5f;
constexpr float kTopSpeed = 20;
constexpr float kAcceleration = 100;
constexpr float kHapticInterval = 0.08f;

} // namespace

void Item::OnCreate() {
    m_rigidbody = GetComponent<::Rigidbody>();
}

void Item::OnEnable() {
    m_mustMoveToPlayer = m_isDestroying = m_collectedItem = false;
    m_timeBeforeGrab = m_timeBeforeDeath = kNever;
    m_rigidbody->SetDetectCollisions(true);
    m_rigidbody->SetKinematic(false);
    m_rigidbody->SetInterpolate(true);
}

void Item::OnUpdate() {
    if (Time::Now() > m_timeBeforeDeath) {
        if (!std::exchange(m_isDestroying, true))
            DestroyItem();
        return;
    }
    const PlayerController* player = Shortcuts::Get<PlayerController>().Get();
    if (Time::Now() < m_timeBeforeGrab || !player)
        return;

    m_cachedPosition = Position();
    const Vec3 feet = player->CurrentPosition();
    if (m_mustMoveToPlayer) {
        if (m_speed < kTopSpeed)
            m_speed += kAcceleration * Time::Delta();
        Owner().SetPosition(
            Math::MoveTowards(m_cachedPosition, feet + Math::kUp * kChestHeight, m_speed * Time::Delta()));
    }
    const float sqrDistance = Math::SqrLength(Math::Flat(m_cachedPosition - feet));
    if (sqrDistance < GrabDistance() && !m_collectedItem)
        Collect();
    else if (!m_mustMoveToPlayer && sqrDistance < MagnetDistance())
        GoToPlayer();
}

void Item::Collect() {
    m_collectedItem = true;
    CollectItemEffect();
    if (Time::UnscaledNow() - s_lastHapticTime > kHapticInterval) {
        Haptics::Play(HapticPreset::Selection);
        s_lastHapticTime = Time::UnscaledNow();
    }
}

void Item::GoToPlayer() {
    if (!std::exchange(m_mustMoveToPlayer, true))
        Freeze();
}

void Item::Freeze() {
    m_rigidbody->SetDetectCollisions(false);
    m_rigidbody->SetKinematic(true);
    m_rigidbody->SetInterpolate(false);
}
