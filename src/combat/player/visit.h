#pragma once

class Collider;
class Component;

/// The player's contact with a spot on the floor that serves him: a shop, a room's pad, a broken gate. It counts if it
/// comes at a good moment, and if the player came to the spot rather than the spot to him. Otherwise he has to leave
/// and come back, unless the tutorial's arrow points there. A screen of the lobby only interrupts a payment:
///
///     void OnTriggerEnter(Collider& other) override { m_visit.OnContact(other); }
///     void OnTriggerStay(Collider& other) override { if (m_visit.Begins(other, IsOpen())) Welcome(); }
class Visit {
public:
    enum class To {
        /// Floats above the spot, and may open in the thick of a fight.
        Sign,
        /// Covers the view, which a player needs who has a zombie in his sights.
        Screen,
        /// Takes coins for as long as he is on it. The first go after half a second, so that running across costs
        /// nothing.
        Till,
    };
    Visit(const Component& spot, To what) : m_spot(spot), m_what(what) {}

    void OnContact(const Collider& other);
    /// Whether the spot serves him in this step. `isOnOffer` tells whether it has anything for him.
    bool Counts(const Collider& other, bool isOnOffer = true);
    /// Whether it serves him from this step on.
    bool Begins(const Collider& other, bool isOnOffer = true);
    /// Serves a player who is still on the spot as if he had just come.
    void Renew();

private:
    enum class Stage {
        Due,
        Served,
        Missed, ///< Until he comes back.
    };

    bool IsServable(const Collider& other, bool isOnOffer);
    bool IsPaymentOnHold() const;
    bool IsGoodMoment() const;
    bool IsSpringingUp() const;

    const Component& m_spot;
    To m_what;
    Stage m_stage = Stage::Missed;
    bool m_isLed = false;
    float m_seconds = 0; ///< Since it has counted.
};
