#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// A stored value cannot be decrypted: it was cut short, altered, or written with another key.
class SaveStoreError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// JSON texts under string keys. Each key has a file of its own, so that damage to one never reaches another. A worker
/// writes them, and whatever asks for a key here finds what was written last.
class SaveStore {
public:
    enum class Encryption { None = 0, AES = 1 };
    /// Which of `Files::kSaveFolders` holds the values.
    enum class Location { File = 0, Preferences = 1 };

    struct Settings {
        Encryption encryption = Encryption::None;
        std::string encryptionKey{};
        Location location = Location::File;
    };

    explicit SaveStore(Settings settings);

    bool Has(std::string_view key) const;
    /// Nothing when the key was never written. Throws SaveStoreError or FileError when the value cannot be read.
    std::optional<std::string> Read(std::string_view key) const;
    /// A failure is logged, and leaves the previous value whole.
    void Write(std::string_view key, std::string_view json) const;
    /// Comes after every write that was asked for earlier, also if the game crashes.
    void Remove(std::string_view key) const;
    /// In alphabetical order.
    std::vector<std::string> Keys() const;

    /// Turns the key's file, which need not be readable, into a side file that is no key and replaces no earlier one.
    /// Returns that file, or nothing when the key does not exist. Throws FileError.
    std::optional<std::filesystem::path> KeepAside(std::string_view key) const;
    std::filesystem::path PathOf(std::string_view key) const;

    /// The bytes of a value's file, and back.
    std::string Encode(std::string_view json) const;
    std::string Decode(std::string_view bytes) const;

private:
    std::filesystem::path Folder() const;

    Settings m_settings;
};
