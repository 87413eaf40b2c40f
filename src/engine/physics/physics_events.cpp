/*
 * Turns the outcome of a step into hook calls, in two phases: gather, then tell. Overlaps come
 * from shape tests over the collider index, while new contacts are read from Bullet's manifolds.
 * Pairs carry a key made of both serials, and comparing this step's sorted overlaps with the last
 * step's tells entering, staying and leaving apart. `FindOverlaps` has to run once before each
 * `Send`, because it turns the current list into the last one.
 */
#include "engine/physics/physics_events.h"

#include "engine/physics/collider_index.h"
#include "engine/physics/physics_body.h"
#include "engine/scene/lifecycle.h"

#include <BulletCollision/NarrowPhaseCollision/btPersistentManifold.h>

PhysicsEvents::Pair::Pair(Collider& a, Collider& b) : first(a), second(b), key(KeyOf(a, b)) {}

// The key was taken when the pair was made, so a collider that has since got another serial fails
// the comparison even though it still exists.
bool PhysicsEvents::Pair::IsCurrent() const {
    return first && second && KeyOf(*first, *second) == key;
}

std::uint64_t PhysicsEvents::KeyOf(const Collider& a, const Collider& b) {
    // The smaller serial goes into the upper half, so the order of the arguments does not matter:
    // 7 and 3 give 3 << 32 | 7 either way.
    return std::uint64_t(std::min(a.m_serial, b.m_serial)) << 32 | std::max(a.m_serial, b.m_serial);
}

void PhysicsEvents::FindOverlaps(const ColliderIndex& colliders) {
    std::swap(m_overlaps, m_lastOverlaps);
    m_overlaps.clear();
    colliders.ForEachTrigger([&](Collider& trigger, const PhysicsShape& volume) {
        const LayerMask layers = Layers::CollidingWith(trigger.Layer());
        colliders.ForEachNear(volume.Bounds(), layers, [&](Collider& other, const PhysicsShape& shape) {
            // Scenery does not set off scenery, nor a body itself; two triggers find each other, and count once.
            if (other.m_carrier == trigger.m_carrier || (other.IsTrigger() && other.m_serial < trigger.m_serial))
                return;
            // `ForEachNear` only goes by bounds, so the shapes themselves decide here. Shapes that
            // just touch, with a gap of 0, do not overlap.
            if (shape.GapTo(volume).distance < 0)
                m_overlaps.emplace_back(trigger, other);
        });
    });
    std::ranges::sort(m_overlaps, {}, &Pair::key);
}

void PhysicsEvents::FindNewContacts(btDispatcher& dispatcher) {
    m_contacts.clear();
    for (btPersistentManifold* manifold : ManifoldsOf(dispatcher)) {
        // Bullet leaves this field to its user, and starts it at 0.
        const bool touches = manifold->getNumContacts() > 0;
        // The field remembers whether the manifold touched in the step before. It is written even
        // when nothing touches, so that a pair that parts and meets again is reported again.
        if (std::exchange(manifold->m_companionIdA, int(touches)) != 0 || !touches)
            continue;
        const btManifoldPoint& point = manifold->getContactPoint(0);
        const Ref<Collider> a = PhysicsBody::Of(*manifold->getBody0()).SolidCollider(point.m_index0);
        const Ref<Collider> b = PhysicsBody::Of(*manifold->getBody1()).SolidCollider(point.m_index1);
        if (a && b)
            m_contacts.push_back({{*a, *b}, FromBullet(point.m_positionWorldOnB), FromBullet(point.m_normalWorldOnB)});
    }
    std::ranges::sort(m_contacts, {}, [](const NewContact& contact) { return contact.pair.key; });
}

template <class Send, class News>
void PhysicsEvents::Tell(const Pair& pair, Collider& collider, Send send, News&& news) {
    // Looked up before anything is sent, since the first hook may change which body the collider
    // belongs to.
    const Ref<Rigidbody> body = collider.AttachedBody();
    // Whoever is told may switch either collider off, and then nobody else hears of it.
    const auto isCurrent = [&pair] { return pair.IsCurrent(); };
    send(collider.Owner(), news, isCurrent);
    if (body && &body->Owner() != &collider.Owner())
        send(body->Owner(), news, isCurrent);
}

void PhysicsEvents::Send() {
    const auto tellBoth = [](const Pair& pair, auto send) {
        if (!pair.IsCurrent())
            return;
        Tell(pair, *pair.first, send, *pair.second);
        Tell(pair, *pair.second, send, *pair.first);
    };
    // Both lists are sorted, so one cursor through the other list finds every match.
    const auto holds = [](const std::vector<Pair>& pairs, std::size_t& cursor, const Pair& pair) {
        // The cursor never goes back, so pairs must be asked for in ascending key order. With keys
        // 2, 5, 9 in the list, asking for 5 stops at 5 and matches; asking for 7 next stops at 9
        // and does not.
        while (cursor < pairs.size() && pairs[cursor].key < pair.key)
            ++cursor;
        return cursor < pairs.size() && pairs[cursor].key == pair.key;
    };

    for (std::size_t cursor = 0; const Pair& pair : m_lastOverlaps) {
        if (!holds(m_overlaps, cursor, pair))
            tellBoth(pair, Lifecycle::SendTriggerExit);
    }
    for (std::size_t cursor = 0; const Pair& pair : m_overlaps)
        tellBoth(pair, holds(m_lastOverlaps, cursor, pair) ? Lifecycle::SendTriggerStay : Lifecycle::SendTriggerEnter);

    for (const auto& [pair, point, normal] : m_contacts) {
        if (!pair.IsCurrent())
            continue;
        Tell(pair, *pair.first, Lifecycle::SendContactBegin, Contact{pair.second, point, normal});
        // Bullet's normal points toward the first body, so the second collider gets it reversed.
        Tell(pair, *pair.second, Lifecycle::SendContactBegin, Contact{pair.first, point, -normal});
    }
}
