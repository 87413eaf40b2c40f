#pragma once

#include "engine/scene/component.h"

class Material;
class Ragdoll;

/// Keeps the number of lying ragdolls down by making the oldest dissolve, and holds their materials. One to a scene.
class RagdollManager : public Component {
public:
    static constexpr int RAGDOLL_THRESHOLD = 18;

    /// Indexed by `Ragdoll::RagdollMaterial`.
    const std::vector<Ref<Material>>& RagdollMaterials() const { return m_ragdollMaterials; }
    /// Oldest first.
    const std::vector<Ref<Ragdoll>>& EnabledRagdolls() const { return m_enabledRagdolls; }

    void RegisterRagdoll(const Ref<Ragdoll>& ragdoll) { m_enabledRagdolls.push_back(ragdoll); }
    void UnregisterRagdoll(const Ref<Ragdoll>& ragdoll) { std::erase(m_enabledRagdolls, ragdoll); }
    void DespawnAllRagdolls();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    std::vector<Ref<Material>> m_ragdollMaterials;
    std::vector<Ref<Ragdoll>> m_enabledRagdolls;
};
