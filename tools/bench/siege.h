#pragma once

#include "engine/assets/asset.h"
#include "engine/scene/engine.h"

class Barricade;

enum class Company { Alone, AllyAndDrone };
/// In real time the game writes its files beside the frames; a repeatable run waits for them.
enum class Pace { Repeatable, RealTime };

/// The real game in world one, overrun: the gates are down, the horde presses on an immortal player who keeps firing,
/// and each zombie that dies is replaced outside a gate.
class Siege : public Referable {
public:
    static constexpr double kWarmUpSeconds = 30;

    Siege(std::size_t zombies, int levelIndex, Company company, Pace pace = Pace::Repeatable);

    void Run(double seconds);
    void Frame(double seconds);
    /// Sends in what is missing from the horde. `Frame` does so by itself.
    void Reinforce();
    /// Ends the tutorial, and opens every room with the defences in it.
    void BuyTheBase();

private:
    static void KeepAnAlly();

    Engine m_engine;
    std::size_t m_zombies;
    Company m_company;
    std::size_t m_spawned = 0;
    std::vector<Ref<Barricade>> m_gates;
};
