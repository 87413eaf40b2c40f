/*
 * Decides whether the player falls in one band of one measure, and applies the treatment for that
 * band. The concrete types differ only in which criterion they take from the rules, which number
 * they read from the save and where their labels start. SetupSegment must come first: it copies
 * the thresholds, picks the band's part of the treatment text and works out the label. The
 * membership test then reads the save afresh, and the treatment goes to the save and the ad
 * settings.
 */
#include "remote_config/tuning/segment.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "remote_config/tuning/player_segmentation.h"
#include "services/ads/ad_settings.h"

namespace {

using Rules = PlayerSegmentationRules;

// Must cover the highest index that ParseSegmentTreatments reads. Fewer values are an error;
// further ones are ignored.
constexpr size_t kTreatmentValues = 8;

// The last number in each definition is the label of the LOW band. They lie three apart, one for
// each band, so no two types share a label.
struct PlaytimeSegment final : Segment {
    PlaytimeSegment() : Segment({&Rules::playtime, &GameSaveData::Playtime, 0}) {}
};

struct RetentionSegment final : Segment {
    RetentionSegment() : Segment({&Rules::retention, &GameSaveData::RetentionDay, 3}) {}
};

struct FailRateSegment final : Segment {
    FailRateSegment() : Segment({&Rules::fail, &GameSaveData::FailureRate, 6}) {}
};

struct RewardedVideoSegment final : Segment {
    RewardedVideoSegment() : Segment({&Rules::RV, &GameSaveData::RVWatched, 9}) {}
};

struct IAPSegment final : Segment {
    IAPSegment() : Segment({&Rules::IAP, &GameSaveData::IAPsBought, 12}) {}
};

} // namespace

REGISTER_TYPE(PlaytimeSegment);
REGISTER_TYPE(RetentionSegment);
REGISTER_TYPE(FailRateSegment);
REGISTER_TYPE(RewardedVideoSegment);
REGISTER_TYPE(IAPSegment);

void PlayerSegmentationRules::Describe(Fields& fields) {
    const auto describe = [&fields](Criterion& criterion, const char* min, const char* max, const char* treatments) {
        fields.Optional(min, criterion.ThresholdMin);
        fields.Optional(max, criterion.ThresholdMax);
        fields.Optional(treatments, criterion.Treatments);
    };
    fields.Optional("playerSegmentFrequency", playerSegmentFrequency);
    fields.Optional("playerSegmentIterations", playerSegmentIterations);
    describe(fail, "failThresholdMin", "failThresholdMax", "failsegmenttreatments");
    describe(RV, "RVThresholdMin", "RVThresholdMax", "RVsegmenttreatments");
    describe(playtime, "playtimeThresholdMin", "playtimeThresholdMax", "playtimesegmenttreatments");
    describe(retention, "retentionThresholdMin", "retentionThresholdMax", "retentionsegmenttreatments");
    describe(IAP, "IAPThresholdMin", "IAPThresholdMax", "IAPsegmenttreatments");
}

void Segment::Describe(Fields& fields) {
    // The band depends on this, so it has to be read before SetupSegment runs.
    fields.Required("m_classification", m_classification);
}

void Segment::SetupSegment(const PlayerSegmentationRules& rules) {
    const Rules::Criterion& criterion = rules.*m_definition.criterion;
    m_minThreshold = criterion.ThresholdMin;
    m_maxThreshold = criterion.ThresholdMax;
    ParseSegmentTreatments(criterion.Treatments);
    // A HIGH segment of the failure rate gets 6 + 2 = 8, a MEDIUM one of retention 3 + 1 = 4.
    m_segmentLabel = m_definition.lowLabel + Band();
}

void Segment::ParseSegmentTreatments(std::string_view text) {
    const auto groups = Strings::Split(text, ':');
    // The groups stand in the order of Band(), so MEDIUM takes the second. A missing group becomes
    // an empty text and ends in the error below.
    const auto values = Strings::Split(Band() < std::ssize(groups) ? groups.at(Band()) : "", '_');
    if (values.size() < kTreatmentValues)
        throw std::runtime_error(fmt::format("The treatments of {} have no complete {} group",
                                             Strings::TypeName(typeid(*this)), EnumName(m_classification)));
    // Only the number of values is checked: one that cannot be parsed counts as 0.
    const auto real = [&values](size_t i) { return Strings::ParseFloat(values[i]).value_or(0); };
    const auto whole = [&values](size_t i) { return Strings::ParseInt(values[i]).value_or(0); };
    // The position in the text decides the field, so a change of order here would give existing
    // configurations another meaning.
    m_treatment = {.ZombieHealthMultiplier = real(0),
                   .InterstitialCoolDown = real(1),
                   .RVCooldown = whole(2),
                   .BubbleRvCoolDown = real(3),
                   .StarterPackVariant = whole(4),
                   .StarterPackCoolDown = whole(5),
                   .PremiumPackVariant = whole(6),
                   .VipPopupCoolDown = whole(7)};
}

bool Segment::IsPlayerInCurrentSegment() const {
    const int value = Shortcuts::SaveData().*m_definition.measure;
    // The bands meet without overlap as long as the minimum is not above the maximum. With
    // thresholds 2 and 5, a value of 2 is LOW, 3 to 5 are MEDIUM and 6 is HIGH.
    switch (m_classification) {
    case SegmentClassification::HIGH:
        return value > m_maxThreshold;
    case SegmentClassification::MEDIUM:
        return value > m_minThreshold && value <= m_maxThreshold;
    case SegmentClassification::LOW:
        return value <= m_minThreshold;
    }
    return false;
}

void Segment::SegmentTreatment() const {
    // The save keeps the whole treatment, while the ad settings get their two delays at once.
    Shortcuts::SaveData().SegmentationTreatment = m_treatment;
    AdSettings& ads = *Shortcuts::Get<AdSettings>();
    ads.m_delayBetweenInterstitialAds = m_treatment.InterstitialCoolDown;
    ads.RVCoolDownSeconds = m_treatment.RVCooldown;
    // Raised last, so that listeners find the save and the ad settings already changed.
    PlayerSegmentation::OnPlayerSegmented();
}
