/*
 * Each frame, starts the dissolve of the oldest ragdolls beyond the limit; they count until they
 * are disabled.
 */
#include "combat/zombies/ragdoll_manager.h"

#include "combat/zombies/ragdoll.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/material.h"

REGISTER_COMPONENT(RagdollManager, -100);

void RagdollManager::Describe(Fields& fields) {
    fields.Required("m_ragdollMaterials", m_ragdollMaterials);
}

void RagdollManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void RagdollManager::OnUpdate() {
    // With 20 enabled, indices 0 and 1 go. The sum avoids an unsigned subtraction that would wrap
    // below 18.
    for (std::size_t i = 0; i + RAGDOLL_THRESHOLD < m_enabledRagdolls.size(); ++i)
        m_enabledRagdolls[i]->ForceDespawn();
}

void RagdollManager::DespawnAllRagdolls() {
    for (const Ref<Ragdoll>& ragdoll : m_enabledRagdolls)
        ragdoll->ForceDespawn();
}
