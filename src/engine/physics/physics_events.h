#pragma once

#include "engine/physics/collider.h"

class ColliderIndex;
class btDispatcher;

/// Works out after each step who entered, stayed in and left a trigger and who began to touch, and then tells the
/// objects. Hooks may change anything meanwhile: a pair with a collider that has since been switched off is dropped.
class PhysicsEvents {
public:
    void FindOverlaps(const ColliderIndex& colliders);
    void FindNewContacts(btDispatcher& dispatcher);
    void Send();

private:
    struct Pair {
        Pair(Collider& a, Collider& b);
        bool IsCurrent() const;

        Ref<Collider> first;
        Ref<Collider> second;
        std::uint64_t key = 0; ///< Both colliders' serials, so that one switched off and on again makes a new pair.
    };
    struct NewContact {
        Pair pair;
        Vec3 point;
        Vec3 normal; ///< Toward the pair's first.
    };

    /// Tells the collider's object, and its body's too when that is another.
    template <class Send, class News>
    static void Tell(const Pair& pair, Collider& collider, Send send, News&& news);
    static std::uint64_t KeyOf(const Collider& a, const Collider& b);

    std::vector<Pair> m_overlaps; ///< Both are sorted by key.
    std::vector<Pair> m_lastOverlaps;
    std::vector<NewContact> m_contacts;
};
