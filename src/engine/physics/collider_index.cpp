/*
 * Keeps a collider's bounds and entry at the same slot of two parallel arrays, and the slot number
 * in the collider itself, so that moving or removing one needs no search.
 */
#include "engine/physics/collider_index.h"

void ColliderIndex::Put(Collider& collider, const PhysicsShape& shape) {
    if (collider.m_serial == 0)
        collider.m_serial = ++m_lastSerial;
    List& list = m_lists.at(collider.Layer());
    if (collider.m_indexLayer != collider.Layer()) {
        Remove(collider);
        collider.m_indexLayer = collider.Layer();
        collider.m_indexSlot = static_cast<int>(list.entries.size());
        list.bounds.emplace_back();
        list.entries.push_back({.collider = &collider, .shape = shape});
    }
    list.entries[collider.m_indexSlot].isTrigger = collider.IsTrigger();
    Move(collider, shape);
}

void ColliderIndex::Move(const Collider& collider, const PhysicsShape& shape) {
    if (collider.m_indexLayer < 0)
        return;
    List& list = m_lists[collider.m_indexLayer];
    list.entries[collider.m_indexSlot].shape = shape;
    list.bounds[collider.m_indexSlot] = shape.Bounds();
}

void ColliderIndex::Remove(Collider& collider) {
    if (collider.m_indexLayer < 0)
        return;
    List& list = m_lists[std::exchange(collider.m_indexLayer, -1)];
    const int slot = collider.m_indexSlot;
    // The last element fills the hole, so order is not kept, and its collider must learn the new
    // slot. If the removed one is itself the last, it is just copied onto itself.
    list.bounds[slot] = list.bounds.back();
    list.entries[slot] = list.entries.back();
    list.entries[slot].collider->m_indexSlot = slot;
    list.bounds.pop_back();
    list.entries.pop_back();
}
