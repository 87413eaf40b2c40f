#pragma once

class Collider;

/// A player's coming to something on the floor that has a panel or a screen for him. It begins once, and waits until
/// the lobby's own screens are done:
///
///     void OnTriggerEnter(Collider& other) override { m_visit.OnContact(other); }
///     void OnTriggerStay(Collider& other) override { if (m_visit.Begins(other)) Welcome(); }
class Visit {
public:
    enum class To {
        /// Floats above a spot that he builds on. It opens as he comes, in a fight too.
        Sign,
        /// Stands beside the player, who runs on. It opens as he comes; in a fight, where whoever only runs past needs
        /// to see what he runs from, once he stops.
        Panel,
        /// Covers the floor or holds the player. It opens once he stops, but not for one who fights from there.
        Screen,
    };
    explicit Visit(To what) : m_what(what) {}

    void OnContact(const Collider& other);
    bool Begins(const Collider& other);
    /// Whoever stands here is served again, though he has not just come: he has to take a step and stop. For what has
    /// closed, or could not open, while he stood here. Call it as the lobby begins.
    void Renew();

private:
    To m_what;
    bool m_isDue = false;
    bool m_hasJustCome = false;
};
