#pragma once

#include "engine/assets/described.h"
#include "engine/base/ref.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

class Object;

/// Data that cannot be used. The message is one line that names the file, the object and the field.
struct AssetError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A JSON file read into a class, once, and shared for the rest of the run. A subclass (or its family's base) has
/// `static constexpr std::string_view kFolder = "models"` and is registered with `REGISTER_ASSET`. A file names its
/// class by "$type", unless only one class is registered for its folder.
class Asset : public Referable, public Described {
public:
    /// The path below its folder, without ".json".
    const std::string& AssetName() const { return m_assetName; }

protected:
    /// Called once its fields are read. Throw to reject the data.
    virtual void OnLoaded() {}

private:
    friend class AssetStore;

    std::string m_assetName;
};

/// The files below `assets/`. Everything here throws `AssetError` for what is missing or broken.
namespace Assets {

Asset& LoadAsset(std::string_view folder, std::string_view name, const std::type_info& wanted);
[[noreturn]] void ThrowWrongType(const Asset& asset, const std::type_info& wanted);

template <class T>
Ref<T> Load(std::string_view name) {
    Asset& asset = LoadAsset(T::kFolder, name, typeid(T));
    if (T* typed = dynamic_cast<T*>(&asset))
        return typed;
    ThrowWrongType(asset, typeid(T));
}

/// The inactive object tree in `templates/NAME.json`, or else in `NAME.json` (such as "views/victory").
Ref<Object> Template(std::string_view name);

/// Where a file such as "i18n/texts.csv" is, if it exists.
std::optional<std::filesystem::path> Locate(std::string_view file);
std::string ReadText(std::string_view file);
/// The JSON files below a folder, sorted, as names relative to it and without ".json".
std::vector<std::string> List(std::string_view folder);

/// Loads every scene, template and asset without activating anything; returns one line for each broken file. A file
/// with `"partial": true`, or whose name starts with "_", works only as a piece of others and is not loaded by itself.
std::vector<std::string> CheckAll();

} // namespace Assets
