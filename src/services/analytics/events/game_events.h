/*
 * Defines the events of play: a free-form one, and fixed ones for levels, items and resource flow.
 * DesignEvent builds its data when asked, from the name and dimensions it keeps. The others list
 * their properties while they are constructed, and also keep the values in const fields that a
 * receiver can read directly. They set no design name, so their design form is the one that
 * AnalyticsEvent gives.
 */
#pragma once

#include "services/analytics/analytics_types.h"
#include "services/analytics/events/listed_event.h"

namespace Dasko::Sdk {

// An empty key or a missing score counts as not given, and is left out of the data.
struct DesignDimensions {
    std::string Key1{}, Key2{}, Key3{}, Key4{}, Key5{};
    std::optional<float> Score{};
};

/// An event that is known only by its name.
class DesignEvent final : public AnalyticsEvent {
public:
    explicit DesignEvent(std::string eventName, DesignDimensions dimensions = {})
        : AnalyticsEvent("design_event"), m_eventName(std::move(eventName)), m_dimensions(std::move(dimensions)) {}

    std::string EventName() const override { return m_eventName; }

    JsonMap GetData() const override {
        JsonMap data;
        int number = 0;
        for (const auto& key :
             {m_dimensions.Key1, m_dimensions.Key2, m_dimensions.Key3, m_dimensions.Key4, m_dimensions.Key5}) {
            // Counted before the test, so a key keeps its number when one before it is empty: Key1
            // and Key3 alone give key1 and key3.
            ++number;
            if (!key.empty())
                data.Set("key" + std::to_string(number), key);
        }
        if (m_dimensions.Score)
            data.Set("score", *m_dimensions.Score);
        return data;
    }

private:
    std::string m_eventName;
    DesignDimensions m_dimensions;
};

// The bridge drops the game's progression and resource calls, so only a caller of the tracker sends those below.

struct LevelEvent : ListedEvent {
    const int LevelId;

    explicit LevelEvent(int levelId) : ListedEvent("progression_event"), LevelId(levelId) { Add("LevelId", levelId); }
};

struct LevelStarted final : LevelEvent {
    using LevelEvent::LevelEvent;
};

struct LevelCompleted final : LevelEvent {
    using LevelEvent::LevelEvent;
};

struct LevelFailed final : LevelEvent {
    using LevelEvent::LevelEvent;
};

struct LevelFirstCompletion final : LevelEvent {
    const float Duration; ///< Seconds.
    const int Attempts;

    LevelFirstCompletion(int levelId, float duration, int attempts)
        : LevelEvent(levelId), Duration(duration), Attempts(attempts) {
        // LevelId is in the list already, because the base constructor runs before this body.
        Add("Duration", duration);
        Add("Attempts", attempts);
    }
};

struct ItemEvent : ListedEvent {
    const std::string Item;

    // Adds the field, not the parameter, which has been moved from by then.
    explicit ItemEvent(std::string item) : ListedEvent("item_event"), Item(std::move(item)) { Add("Item", Item); }
};

struct ItemConsumed final : ItemEvent {
    using ItemEvent::ItemEvent;
};

struct ItemObtained final : ItemEvent {
    using ItemEvent::ItemEvent;
};

struct ResourceFlow final : ListedEvent {
    const ResourceFlowType Flow;
    const std::string Currency;
    const float Amount;
    const std::string ItemType;
    const std::string ItemId;

    ResourceFlow(ResourceFlowType flow, std::string currency, float amount, std::string itemType, std::string itemId)
        : ListedEvent("resource_event"), Flow(flow), Currency(std::move(currency)), Amount(amount),
          ItemType(std::move(itemType)), ItemId(std::move(itemId)) {
        // Goes out as the enum's number, so renumbering ResourceFlowType would change what the
        // data means.
        Add("Flow", static_cast<int>(Flow));
        // The texts are read from the fields, as the parameters have been moved from.
        Add("Currency", Currency);
        Add("Amount", Amount);
        Add("ItemType", ItemType);
        Add("ItemId", ItemId);
    }
};

} // namespace Dasko::Sdk
