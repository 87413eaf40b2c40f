/*
 * Holds the preferences as one JSON object in memory, read from the file on first use and guarded
 * by a mutex. Getters copy a value out; setters store one and note whether anything differs. Save
 * passes a snapshot to the background writer only after a change. A failed write sets a flag that
 * Flush turns back into a change.
 */
#include "engine/platform/preferences.h"

#include "engine/base/log.h"
#include "engine/platform/files.h"

#include <atomic>
#include <mutex>
#include <nlohmann/json.hpp>

namespace {

using Values = nlohmann::json;

std::mutex s_mutex;
std::unique_ptr<Values> s_values;
bool s_changed = false;
std::atomic<bool> s_failed = false; ///< The last write did, so the file lacks what has changed since.

std::filesystem::path FilePath() {
    return Files::DataFolder() / "preferences.json";
}

// A missing, unreadable or damaged file gives an empty object, so callers get their fallbacks.
Values ReadFile() {
    try {
        const auto text = Files::Read(FilePath());
        if (!text)
            return Values::object();
        // Only a flat object is ever written, so anything nested is dropped while it is read.
        const auto isFlat = [](int depth, Values::parse_event_t event, Values&) {
            return depth == 0 ||
                   (event != Values::parse_event_t::object_start && event != Values::parse_event_t::array_start);
        };
        if (Values values = Values::parse(*text, isFlat, false); values.is_object())
            return values;
        Log::Warning("{} is damaged; starting without preferences", FilePath().string());
    } catch (const FileError& error) {
        Log::Warning("{}", error.what());
    }
    return Values::object();
}

/// The values, locked for as long as this lives.
class Locked {
public:
    Locked() {
        if (s_values)
            return;
        // Reading may log, and whoever hears the log may want a preference.
        m_lock.unlock();
        Values values = ReadFile();
        m_lock.lock();
        // Another thread may have loaded the values while the lock was open. Its copy may already
        // hold changes, so it wins and this one is dropped.
        if (!s_values)
            s_values = std::make_unique<Values>(std::move(values));
    }

    Values* operator->() const { return s_values.get(); }

private:
    std::unique_lock<std::mutex> m_lock{s_mutex};
};

// Returns a copy, so the caller needs no lock afterwards. A missing key gives null, which fits
// none of the typed getters.
Values Get(std::string_view key) {
    const Locked values;
    const auto found = values->find(key);
    return found == values->end() ? Values() : *found;
}

void Set(std::string_view key, Values value) {
    const Locked values;
    Values& stored = values->operator[](std::string(key));
    // A new key starts as null and so differs. JSON numbers compare by value, 1 equal to 1.0, so
    // the kind is compared too: GetFloat would refuse a stored integer 1.
    s_changed |= stored != value || stored.is_number_float() != value.is_number_float();
    stored = std::move(value);
}

} // namespace

bool Preferences::Has(std::string_view key) {
    return !Get(key).is_null();
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) {
    const Values value = Get(key);
    return value.is_string() ? value.get<std::string>() : std::string(fallback);
}

int Preferences::GetInt(std::string_view key, int fallback) {
    const Values value = Get(key);
    // A whole number outside the range of int, such as 3000000000, gives the fallback instead of
    // being cut down.
    return value.is_number_integer() && std::in_range<int>(value.get<int64_t>()) ? value.get<int>() : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) {
    const Values value = Get(key);
    return value.is_number_float() ? value.get<float>() : fallback;
}

void Preferences::SetString(std::string_view key, std::string_view value) {
    Set(key, value);
}

void Preferences::SetInt(std::string_view key, int value) {
    Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value) {
    Set(key, value);
}

void Preferences::Remove(std::string_view key) {
    const Locked values;
    s_changed |= values->erase(std::string(key)) > 0;
}

void Preferences::RemoveAll() {
    const Locked values;
    s_changed |= !values->empty();
    values->clear();
}

void Preferences::Save() {
    const std::lock_guard lock(s_mutex);
    if (!std::exchange(s_changed, false))
        return;
    // Cleared before the write is queued, or a quick failure could be wiped out.
    s_failed = false;
    // Invalid UTF-8 in a string is replaced, where dump would otherwise throw.
    Files::WriteSoon(FilePath(), s_values->dump(2, ' ', false, Values::error_handler_t::replace),
                     [] { s_failed = true; });
}

void Preferences::Flush() {
    // Waits first, so that the outcome of earlier writes is known.
    Files::AwaitWrites();
    {
        // The block frees the mutex before Save, which locks it again.
        const std::lock_guard lock(s_mutex);
        s_changed |= s_failed;
    }
    Save();
    Files::AwaitWrites();
}

void Preferences::Reload() {
    // Writes under way must finish first, or the next read could find the old file.
    Files::AwaitWrites();
    const std::lock_guard lock(s_mutex);
    s_values.reset();
    s_changed = s_failed = false;
}
