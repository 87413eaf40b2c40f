#pragma once

#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "remote_config/tuning/segment.h"

/// Sorts the player into segments a limited number of times, on entering the lobby, and applies the treatment of the
/// first segment that fits. The treatment stays in the save. It also counts the player's time in the game.
class PlayerSegmentation : public Component {
public:
    /// Raised when a treatment has been applied.
    static inline Event<> OnPlayerSegmented;

    const ::PlayerSegmentationRules& PlayerSegmentationRules() const { return m_playerSegmentationRules; }
    /// Whether a pass has been made, and so whether the saved treatment counts.
    bool IsSegmentEnabled() const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    Routine CountPlaytime();
    void OnLobby();
    bool ShouldPerformSegmentation() const;
    void SegmentPlayer();

    ::PlayerSegmentationRules m_playerSegmentationRules;
    std::vector<std::shared_ptr<Segment>> m_segments; ///< In order of precedence.
};
