#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "remote_config/polytrial/observable.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"

namespace DaskoGames::Vireo {

/// Drops one legacy type prefix ("B_", "I_", "F_" or "S_") and the letter case: "s_Health" and "HEALTH" are one key.
std::string NormalizeKey(std::string_view key);

/// Remote variables of one type, by name. An observable that was handed out keeps following its key.
template <class T>
class DvrCollection {
public:
    using Entry = std::shared_ptr<Observable<T>>;

    /// For reference: `NormalizeKey` does not read it.
    static constexpr std::array<std::string_view, 4> LegacyPrefixes{"B_", "I_", "F_", "S_"};

    /// Null when there is none.
    Entry TryGet(std::string_view key) const {
        const auto found = m_dvrs.find(NormalizeKey(key));
        return found == m_dvrs.end() ? nullptr : found->second;
    }

    Entry GetOrCreate(std::string_view key, T defaultValue) {
        if (!TryGet(key))
            AddOrSet(key, std::move(defaultValue));
        return TryGet(key);
    }

    /// True when the value is new.
    bool AddOrSet(std::string_view key, T value) {
        if (const Entry existing = TryGet(key))
            return existing->SetValue(std::move(value));
        m_dvrs.emplace(NormalizeKey(key), std::make_shared<Observable<T>>(std::move(value)));
        return true;
    }

    void Clear() { m_dvrs.clear(); }
    size_t Count() const { return m_dvrs.size(); }
    auto begin() const { return m_dvrs.begin(); }
    auto end() const { return m_dvrs.end(); }

private:
    std::map<std::string, Entry> m_dvrs;
};

/// The variables of the configuration, each in the table of its JSON kind; objects and arrays count as text. The tables
/// never shrink: a variable that a later configuration leaves out keeps its value.
class DvrDatabase {
public:
    DvrCollection<bool> Booleans;
    DvrCollection<int> Ints;
    DvrCollection<double> Doubles;
    DvrCollection<std::string> Strings;
    DvrCollection<Dasko::Sdk::JsonToken> Raw; ///< Every variable, exactly as received.

    size_t Count() const { return Booleans.Count() + Ints.Count() + Doubles.Count() + Strings.Count(); }

    /// A variable that cannot be stored is logged, and costs the others nothing.
    void Update(const Dasko::Sdk::JsonMap& parameters);
    void SetCollectionParameter(std::string_view key, const Dasko::Sdk::JsonToken& value);
};

template <class T>
concept RemoteValue =
    std::same_as<T, bool> || std::same_as<T, int> || std::same_as<T, double> || std::same_as<T, std::string>;

/// The way to read a remote variable. It answers only once the store is initialized.
template <RemoteValue T>
class DynamicVariable {
public:
    static std::optional<T> TryGet(std::string_view key);
    static T Get(std::string_view key, T defaultValue);
    static void Set(std::string_view key, T value);
    static void Clear();

private:
    static DvrCollection<T>& Values();
};

} // namespace DaskoGames::Vireo
