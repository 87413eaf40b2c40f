/*
 * Sets up a fight against dummies in a scene of its own. FightSimulator instantiates the
 * arrangement there and then starts each ISimulationEntity in it. A SimulationZombie answers by
 * creating its ZombieInfo and entering it in both the simulator's list and the crowd, and leaves
 * the list again once dead.
 */
#include "debug/simulator/fight_simulator.h"

#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "engine/scene/scene.h"

REGISTER_COMPONENT(FightSimulator);
REGISTER_COMPONENT(SimulationZombie);

namespace {

constexpr float kDummyHealth = 100;
constexpr float kDummySpeed = 3;

} // namespace

void FightSimulator::Describe(Fields& fields) {
    fields.Required("m_arrangement", m_arrangement);
}

void FightSimulator::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void FightSimulator::OnStart() {
    m_scene = Scenes::CreateEmpty("Fight Simulator");
    StartSimulation();
}

void FightSimulator::StartSimulation() {
    const Ref<Scene> previous = Scenes::Active();
    // The active scene is switched just for the instantiation, so that the arrangement lands in
    // the simulator's scene, and then put back.
    Scenes::SetActive(m_scene);
    const Ref<Object> arrangement = Instantiate(m_arrangement);
    Scenes::SetActive(previous);
    for (const auto& entity : arrangement->GetComponentsInChildren<ISimulationEntity>(Inactive::Include))
        entity->OnSimulationStart();
}

void SimulationZombie::OnSimulationStart() {
    m_zombieInfo = std::make_shared<ZombieInfo>(Owner(), EZombieType::NORMAL);
    // The spread gives speeds from 2.4 to 3.6.
    m_zombieInfo->SetSpeed(kDummySpeed * Random::Range(0.8f, 1.2f));
    m_zombieInfo->SimulationInit(kDummyHealth);
    Shortcuts::Get<FightSimulator>()->Zombies().push_back(m_zombieInfo);
    Shortcuts::Get<CrowdController>()->AddZombie(m_zombieInfo);
}

void SimulationZombie::OnUpdate() {
    // There is no info until the simulation has started.
    if (!m_zombieInfo || !m_zombieInfo->IsDead())
        return;
    // The kill has taken it out of the crowd, and its health bar with it.
    std::erase(Shortcuts::Get<FightSimulator>()->Zombies(), m_zombieInfo);
    Owner().SetActive(false);
}
