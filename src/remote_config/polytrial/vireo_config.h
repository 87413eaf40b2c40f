#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "remote_config/polytrial/dvr_database.h"

namespace DaskoGames::Vireo {

struct DebugOptions;
struct PolytrialEnvironment;

/// What ties an ad report to the player's segments and configuration.
struct SegmentationIdentifiers {
    std::optional<std::string> PlayerSegmentsId;
    std::optional<std::string> ConfigHash; ///< Of the configuration that is in the tables.
    std::vector<std::string> SegmentationNames;
    Event<> IdentifiersChanged;
};

/// Happens once. A listener that comes too late is still called, at the start of the next frame.
class InitializedNotification {
public:
    void Add(const Delegate<>& listener);
    template <class Owner, class Function>
    void Add(const Owner& owner, Function function) {
        Add({owner, function});
    }
    void Remove(const Delegate<>& listener) { std::erase(m_listeners, listener); }
    template <class Owner, class Function>
    void Remove(const Owner& owner, Function function) {
        Remove({owner, function});
    }

private:
    friend class Config;

    bool m_hasHappened = false;
    std::vector<Delegate<>> m_listeners;
};

/// The store of remote variables. It holds the cached or shipped configuration first, and then each newer one that the
/// segmented-testing service obtains. Main thread only.
class Config {
public:
    static constexpr const char* DefaultId = "000";

    /// Follows the first request, however that went.
    static inline InitializedNotification OnInitialized;
    /// Follows each new configuration, also one that was not copied into the tables.
    static inline Event<> ConfigUpdated;

    static inline Vireo::DvrDatabase DvrDatabase;
    static inline Vireo::SegmentationIdentifiers SegmentationIdentifiers;
    static inline Observable<std::vector<std::string>> VariantIds;
    static inline Observable<std::optional<std::string>> POLYTRIAL_ID; ///< The variant ids as a JSON array.
    static inline Observable<std::string> ScopeId{DefaultId};
    static inline Observable<std::string> VariantId{DefaultId};
    static inline Observable<std::string> OverrideId{DefaultId};
    static constexpr std::string_view ExternalToken0{}, ExternalToken1{}, ExternalToken2{}, ExternalToken3{},
        ExternalToken4{};
    /// When false, a new configuration waits for ApplyPendingConfigUpdates.
    static inline bool AutomaticallyApplyConfigUpdates = true;

    static bool Initialized() { return OnInitialized.m_hasHappened; }
    static std::optional<std::string> LastConfigHash();
    static const Vireo::DebugOptions& DebugOptions();
    static std::optional<Vireo::PolytrialEnvironment> PolytrialEnvironment();

    /// Publishes what the device has, asks the server once, and announces itself whatever went wrong on the way: the
    /// loading screen waits for that.
    static Task<> Initialize();
    static Task<> UpdateConfiguration();
    static Task<> SendUserAttributes(Dasko::Sdk::JsonMap attributes);
    static void ApplyPendingConfigUpdates();
    /// Empties the store, for a new run.
    static void Reset();
};

} // namespace DaskoGames::Vireo
