#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/layers.h"

#include <array>
#include <bit>

/// Every collider that is switched on, with its shape in the world, in one flat list per layer. With the few hundred
/// colliders of a level, scanning the wanted layers' bounds costs less than keeping a tree over a moving crowd.
class ColliderIndex {
public:
    /// Adds the collider, or brings its shape and layer up to date.
    void Put(Collider& collider, const PhysicsShape& shape);
    /// These two do nothing for a collider that is not listed.
    void Move(const Collider& collider, const PhysicsShape& shape);
    void Remove(Collider& collider);

    /// Calls `visit(collider, shape)`, which must not change the index, for each whose bounds overlap.
    template <class Visit>
    void ForEachNear(const ShapeBounds& bounds, LayerMask layers, Visit visit) const {
        for (std::uint32_t left = layers.bits; left != 0; left &= left - 1) {
            const List& list = m_lists[std::countr_zero(left)];
            for (std::size_t i = 0; i < list.bounds.size(); ++i) {
                if (list.bounds[i].Overlaps(bounds))
                    visit(*list.entries[i].collider, list.entries[i].shape);
            }
        }
    }

    template <class Visit>
    void ForEachTrigger(Visit visit) const {
        for (const List& list : m_lists) {
            for (const Entry& entry : list.entries) {
                if (entry.isTrigger)
                    visit(*entry.collider, entry.shape);
            }
        }
    }

private:
    struct Entry {
        Collider* collider = nullptr;
        PhysicsShape shape;
        bool isTrigger = false;
    };
    struct List {
        std::vector<ShapeBounds> bounds;
        std::vector<Entry> entries;
    };

    std::array<List, Object::kLayerCount> m_lists;
    std::uint32_t m_lastSerial = 0;
};
