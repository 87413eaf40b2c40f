#pragma once

#include <glm/glm.hpp>
#include <vector>

class AnimatorController;
class Model;

/// Every clip of a set played on one model and kept as a table, so that the GPU can pose a whole crowd from it.
///
/// A row is one moment. It holds three vectors for each joint: the top three rows of the matrix that takes a vertex
/// from the rest pose to that moment, in model space.
class BakedClips {
public:
    static constexpr float kRowsPerSecond = 60;

    /// The result lives as long as the assets do.
    static const BakedClips& Get(const Model& model, const AnimatorController& clips);

    int Row(int clip, float seconds) const;
    int RowCount() const { return m_firstRows.back(); }
    int JointCount() const { return m_jointCount; }
    /// RowCount() rows of JointCount() * 3 vectors. Baked on first use, so a run that draws nothing never pays for it.
    const std::vector<glm::vec4>& Table() const;

private:
    BakedClips(const Model& model, const AnimatorController& clips);

    void Bake() const;

    const Model& m_model;
    const AnimatorController& m_clips;
    int m_jointCount = 0;
    std::vector<int> m_firstRows{0}; ///< For each clip, and one past the last.
    mutable std::vector<glm::vec4> m_table;
};
