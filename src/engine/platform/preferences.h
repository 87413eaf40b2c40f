#pragma once

#include <string>
#include <string_view>

/// Small values that outlive a run and belong to no save slot. A key holds one type; read as another it gives the
/// fallback. A worker writes the changes of a frame when it ends. Safe to use from any thread.
class Preferences {
public:
    static bool Has(std::string_view key);
    static std::string GetString(std::string_view key, std::string_view fallback = "");
    static int GetInt(std::string_view key, int fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);

    static void SetString(std::string_view key, std::string_view value);
    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void Remove(std::string_view key);
    static void RemoveAll();

    /// Has a worker write what changed. A failure is logged and leaves the previous file whole; the next change or
    /// flush tries again.
    static void Save();
    /// Returns once everything has been written, or could not be: other files that the worker was given too.
    static void Flush();
    /// Forgets what is in memory, as a restart would.
    static void Reload();
};
