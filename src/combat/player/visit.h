#pragma once

class Collider;

/// Whether the player comes up to what shows a panel beside itself. In a fight he has to stop there: whoever only runs
/// past needs to see what he runs from. Ask it from both hooks of the trigger.
class Visit {
public:
    /// On contact.
    bool BeginsWith(const Collider& other);
    /// While the contact lasts.
    bool BeginsDuring(const Collider& other);

private:
    bool m_awaitsStop = false;
};
