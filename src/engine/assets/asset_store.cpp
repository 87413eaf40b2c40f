#include "engine/assets/asset_store.h"

#include "engine/assets/document.h"
#include "engine/assets/fields.h"
#include "engine/assets/object_builder.h"
#include "engine/scene/lifecycle.h"

#include <fstream>
#include <nlohmann/json.hpp>

namespace fs = std::filesystem;

namespace {

std::unique_ptr<AssetStore> g_store;

const std::vector<const TypeInfo*>& AssetTypes() {
    static const auto types = [] {
        auto all = TypeRegistry::All();
        std::erase_if(all, [](const TypeInfo* type) { return type->kind != TypeInfo::Kind::Asset; });
        return all;
    }();
    return types;
}

const TypeInfo& ClassOf(const Reader& reader, std::string_view folder, const std::type_info& wanted) {
    if (reader.Has(kTypeKey)) {
        const TypeInfo* named = TypeRegistry::Find(reader.Member(kTypeKey).String());
        if (!named || named->kind != TypeInfo::Kind::Asset)
            reader.Fail("\"$type\" does not name a kind of asset");
        return *named;
    }
    if (const TypeInfo* type = TypeRegistry::Find(wanted))
        return *type;
    auto candidates = AssetTypes();
    std::erase_if(candidates, [folder](const TypeInfo* type) { return type->folder != folder; });
    if (candidates.size() != 1)
        reader.Fail("\"$type\" is missing");
    return *candidates.front();
}

void CheckOne(const std::string& name) {
    std::string_view folder;
    for (const TypeInfo* type : AssetTypes()) {
        if (type->folder.size() > folder.size() && name.starts_with(std::string(type->folder) + "/"))
            folder = type->folder;
    }
    const std::string below = name.substr(name.find('/') + 1);
    if (!folder.empty()) {
        Assets::LoadAsset(folder, name.substr(folder.size() + 1), typeid(Asset));
    } else if (name.starts_with("scenes/")) {
        Scenes::Unload(Lifecycle::Get().BuildScene(below));
    } else {
        Assets::Template(name.starts_with("templates/") ? below : name);
    }
}

} // namespace

void AssetStore::Open(std::vector<fs::path> folders) {
    g_store = std::make_unique<AssetStore>();
    g_store->m_folders = std::move(folders);
}

void AssetStore::Close() {
    g_store.reset();
    Document::Forget();
}

AssetStore& AssetStore::Get() {
    if (!g_store)
        throw std::logic_error("There is no engine");
    return *g_store;
}

Asset& AssetStore::LoadAsset(std::string_view folder, std::string_view name, const std::type_info& wanted) {
    const std::string file = fmt::format("{}/{}.json", folder, name);
    if (const auto found = m_assets.find(file); found != m_assets.end())
        return *found->second;

    const auto document = Document::Load(file);
    const ReadContext context{.source = file};
    const Reader reader(document, context);
    // Listed before it is read, since what it refers to may refer back.
    Asset& asset = *static_cast<Asset*>(ClassOf(reader, folder, wanted).create().release());
    m_assets[file].reset(&asset);
    asset.m_assetName = name;
    try {
        RecordCodec<Described>::Read(asset, reader);
        asset.OnLoaded();
    } catch (const std::exception& error) {
        m_assets.erase(file);
        const std::string_view message = error.what();
        throw AssetError(message.starts_with(file) ? std::string(message) : fmt::format("{}: {}", file, message));
    }
    return asset;
}

Ref<Object> AssetStore::LoadTemplate(std::string_view name) {
    if (const auto found = m_templates.find(name); found != m_templates.end())
        return found->second;
    const std::string key(name);
    try {
        ObjectBuilder::BuildTemplate(Document::TemplateFile(name), [&](Object& root) { m_templates[key] = root; });
    } catch (...) {
        m_templates.erase(key);
        throw;
    }
    return m_templates[key];
}

namespace Assets {

Asset& LoadAsset(std::string_view folder, std::string_view name, const std::type_info& wanted) {
    return AssetStore::Get().LoadAsset(folder, name, wanted);
}

void ThrowWrongType(const Asset& asset, const std::type_info& wanted) {
    throw AssetError(fmt::format("The asset {} is not a {}", asset.AssetName(), Strings::TypeName(wanted)));
}

Ref<Object> Template(std::string_view name) {
    return AssetStore::Get().LoadTemplate(name);
}

std::optional<fs::path> Locate(std::string_view file) {
    // A name can come from a save, and must not lead out of the assets.
    if (file.starts_with('/') || Strings::Contains(file, ".."))
        return std::nullopt;
    std::error_code ignored;
    for (const fs::path& folder : AssetStore::Get().Folders()) {
        if (fs::is_regular_file(folder / file, ignored))
            return folder / file;
    }
    return std::nullopt;
}

std::string ReadText(std::string_view file) {
    std::ifstream stream(Locate(file).value_or(fs::path()), std::ios::binary);
    if (!stream)
        throw AssetError(fmt::format("{}: there is no such asset", file));
    std::ostringstream text;
    text << stream.rdbuf();
    return std::move(text).str();
}

std::vector<std::string> List(std::string_view folder) {
    std::set<std::string> names;
    std::error_code ignored;
    for (const fs::path& root : AssetStore::Get().Folders()) {
        for (const auto& entry : fs::recursive_directory_iterator(root / folder, ignored)) {
            if (entry.path().extension() == ".json")
                names.insert(entry.path().lexically_relative(root / folder).replace_extension().generic_string());
        }
    }
    return {names.begin(), names.end()};
}

void Check(const std::string& name) {
    // These two folders hold plain documents, which their readers check.
    if (name.starts_with("streaming/") || name.starts_with("resources/") || Document::IsPartial(name + ".json"))
        return;
    CheckOne(name);
    for (const std::string& variant : Document::Variants(name + ".json"))
        CheckOne(fmt::format("{}_{}", name, variant));
}

std::vector<std::string> CheckAll() {
    std::vector<std::string> problems;
    for (const std::string& name : List("")) {
        try {
            Check(name);
        } catch (const std::exception& error) {
            problems.emplace_back(error.what());
        }
    }
    return problems;
}

} // namespace Assets
