#pragma once

#include <string>
#include <string_view>

#include "core/fwd.h"
#include "core/save/save_records.h"
#include "engine/assets/described.h"

/// The parameter `PlayerSegmentationConfiguration`: when players are sorted, by what thresholds, and what follows.
struct PlayerSegmentationRules {
    /// One thing that is measured of the player.
    struct Criterion {
        int ThresholdMin = 0;
        int ThresholdMax = 0;
        /// "LOW:MEDIUM:HIGH", each eight values joined by "_" in the order of PlayerSegmentationTreatment.
        std::string Treatments;
    };

    int playerSegmentFrequency = 0;  ///< Passes happen at level numbers that are multiples of this.
    int playerSegmentIterations = 0; ///< Passes in a player's lifetime.
    Criterion fail;
    Criterion RV;
    Criterion playtime;  ///< Seconds.
    Criterion retention; ///< Days.
    Criterion IAP;

    void Describe(Fields& fields);
};

enum class SegmentClassification { HIGH, MEDIUM, LOW };

/// One band of one criterion, such as "fails a lot", and the treatment of the players in it.
class Segment : public Described {
public:
    /// Throws when the criterion's treatment text has no complete group for this band.
    void SetupSegment(const PlayerSegmentationRules& rules);
    bool IsPlayerInCurrentSegment() const;
    /// Stores the treatment in the save and paces the ads by it.
    void SegmentTreatment() const;
    int Label() const { return m_segmentLabel; }

    void Describe(Fields& fields) override;

protected:
    struct Definition {
        PlayerSegmentationRules::Criterion PlayerSegmentationRules::* criterion;
        int GameSaveData::* measure;
        int lowLabel; ///< MEDIUM and HIGH have the next two.
    };

    explicit Segment(Definition definition) : m_definition(definition) {}

private:
    /// 0 for LOW, 1 for MEDIUM, 2 for HIGH.
    int Band() const { return static_cast<int>(SegmentClassification::LOW) - static_cast<int>(m_classification); }
    void ParseSegmentTreatments(std::string_view text);

    Definition m_definition;
    SegmentClassification m_classification = SegmentClassification::HIGH;
    int m_minThreshold = 0;
    int m_maxThreshold = 0;
    int m_segmentLabel = 0;
    PlayerSegmentationTreatment m_treatment;
};
