#pragma once

#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>
#include <string_view>

/// Authored JSON files with their templates, parameters, repeats and conditions worked out (see docs/assets.md).
namespace Document {

/// `file` is a path below the assets, such as "models/tree.json". Throws `AssetError`.
nlohmann::ordered_json Load(const std::string& file);
/// The file that a template's name stands for.
std::string TemplateFile(std::string_view name);
/// The file's own variants and those of its template.
std::set<std::string> Variants(const std::string& file);
/// Whether the file works only as a piece of others.
bool IsPartial(const std::string& file);
/// Drops the parsed files.
void Forget();

} // namespace Document
