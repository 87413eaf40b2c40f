/*
 * Loads JSON assets and expands them into plain JSON. A file name is resolved to a file and
 * perhaps a variant, Parsed reads and patches that file once, and an Expander fills in its
 * parameters, formulas, repeats and conditions. An object that names a template is built by a
 * nested Expander, which sees only the arguments passed to it; the object's own members are then
 * merged over the result, and its overrides come last. Unexpanded documents and computed formulas
 * stay in two global caches until Forget clears them.
 */
#include "engine/assets/document.h"

#include "engine/assets/asset_store.h"
#include "engine/base/strings.h"
#include "engine/math/random.h"

#include <fmt/format.h>
#include <fstream>
#include <map>
#include <muParser.h>
#include <nlohmann/json.hpp>
#include <set>
#include <span>
#include <sstream>

namespace {

using Json = nlohmann::ordered_json;
using Parameters = std::map<std::string, Json, std::less<>>;

// A loaded file has depth 0 and each template adds 1, so a template that contains itself ends in
// an error at depth 33 instead of endless recursion.
constexpr int kMaxTemplateDepth = 32;
constexpr int kMaxRepeat = 10'000;

// Documents by file name, patched but not expanded. The nodes of a map do not move, so references
// from Parsed survive later insertions.
std::map<std::string, Json> g_parsed;
std::unordered_map<std::string, double> g_computed; ///< The same few sums come up in every copy of a template.

Json Parse(const std::string& file, std::istream& text) {
    // Of a key written twice, one would be dropped without a word.
    std::vector<std::set<std::string>> openObjects;
    // There is one set of keys for each object still open, innermost last, so the same key may
    // occur in different objects.
    const auto refuseRepeatedKeys = [&](int, Json::parse_event_t event, const Json& value) {
        if (event == Json::parse_event_t::object_start)
            openObjects.emplace_back();
        else if (event == Json::parse_event_t::object_end)
            openObjects.pop_back();
        else if (event == Json::parse_event_t::key && !openObjects.back().insert(value.get<std::string>()).second)
            throw AssetError(fmt::format("{}: the key {} is written twice", file, value.dump()));
        return true;
    };
    std::ostringstream whole;
    whole << text.rdbuf();
    try {
        return Json::parse(whole.view(), refuseRepeatedKeys, true, true);
    } catch (const Json::exception& error) {
        throw AssetError(fmt::format("{}: {}", file, error.what()));
    }
}

mu::Parser& Calculator() {
    static mu::Parser parser = [] {
        mu::Parser made;
        made.DefineConst("pi", Math::kPi);
        made.DefineFun("floor", +[](double x) { return std::floor(x); });
        // With a positive divisor the result is never negative: mod(-1, 4) is -1 - 4 * -1 = 3.
        made.DefineFun("mod", +[](double x, double by) { return x - by * std::floor(x / by); });
        made.DefineFun("sind", +[](double degrees) { return std::sin(degrees * Math::kDegToRad); });
        made.DefineFun("cosd", +[](double degrees) { return std::cos(degrees * Math::kDegToRad); });
        made.DefineFun(
            "rand", +[](double seed) -> double { return RandomGenerator(Math::RoundToInt(seed * 1000)).Value(); });
        return made;
    }();
    return parser;
}

// The key is the finished text, with parameter values already put in. An expression that fails
// throws before anything is stored.
double Compute(const std::string& expression) {
    if (const auto known = g_computed.find(expression); known != g_computed.end())
        return known->second;
    Calculator().SetExpr(expression);
    return g_computed.emplace(expression, Calculator().Eval()).first->second;
}

// A string is true unless it is empty, so "0" and "false" are true. Null, false, 0 and empty lists
// or objects are false.
bool IsTrue(const Json& value) {
    if (value.is_string())
        return !value.get_ref<const std::string&>().empty();
    return !(value.is_null() || value == false || value == 0 || value.empty());
}

std::size_t NameLength(std::string_view text) {
    const auto end = std::ranges::find_if_not(text, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
    return static_cast<std::size_t>(end - text.begin());
}

/// Makes room for that many more members. Left to grow by itself, an object copies every member, to its full depth.
void Reserve(Json& object, std::size_t more) {
    auto& members = object.get_ref<Json::object_t&>();
    if (members.size() + more <= members.capacity())
        return;
    Json::object_t roomy;
    roomy.reserve(members.size() + more);
    for (auto& [key, value] : members)
        roomy.emplace_back(key, std::move(value));
    // This invalidates references and iterators into the object, so Merge looks up its members
    // only after reserving.
    members.swap(roomy);
}

/// Lays `over` on `base`: objects merge, null removes, and the lists of children and of parts grow.
void Merge(Json& base, Json over) {
    Reserve(base, over.size());
    // Over {"hp": 5, "children": [a]}, the change {"hp": null, "children": [b]} leaves
    // {"children": [a, b]}. Lists under keys other than these two are replaced whole.
    for (auto& [key, value] : over.get_ref<Json::object_t&>()) {
        const auto old = base.find(key);
        if (value.is_null())
            base.erase(key);
        else if (old != base.end() && old->is_object() && value.is_object())
            Merge(*old, std::move(value));
        else if (old != base.end() && old->is_array() && value.is_array() && (key == "children" || key == "parts"))
            std::ranges::move(value, std::back_inserter(*old));
        else
            base[key] = std::move(value);
    }
}

/// Merges `change` into every object, at any depth, that has all the members of `sample`. Returns how many there were.
int MergeWhere(Json& value, const Json& sample, const Json& change) {
    if (!value.is_structured())
        return 0;
    int count = 0;
    // Entries are searched before the value itself is changed, so what the change brings in cannot
    // match again.
    for (Json& entry : value)
        count += MergeWhere(entry, sample, change);
    for (const auto& [key, wanted] : sample.items()) {
        if (!value.contains(key) || value[key] != wanted)
            return count;
    }
    Merge(value, change);
    return count + 1;
}

void ApplyPatch(const std::string& file, Json& document, Json patch) {
    const Json edits = std::move(patch["patch"]);
    patch.erase("patch");
    // The plain members go in first, so the edits can also match what these added. Each edit sees
    // the results of those before it.
    Merge(document, std::move(patch));
    if (!edits.is_array())
        return;
    for (const Json& edit : edits) {
        // An empty "where" would match every object, so it is refused like an edit that finds
        // nothing.
        const auto isRecord = [&](const char* key) {
            return edit.contains(key) && edit[key].is_object() && !edit[key].empty();
        };
        if (!isRecord("where") || !isRecord("set") || MergeWhere(document, edit["where"], edit["set"]) == 0)
            throw AssetError(fmt::format("{}: the patch {} changes nothing", file, edit.dump()));
    }
}

/// The file from the first of these folders that has it; a patch is laid over the file of a later one.
Json ReadFrom(std::span<const std::filesystem::path> folders, const std::string& file) {
    for (; !folders.empty(); folders = folders.subspan(1)) {
        std::ifstream text(folders.front() / file, std::ios::binary);
        if (!text)
            continue;
        Json document = Parse(file, text);
        if (!document.contains("patch"))
            return document;
        // The file found further on may itself be a patch. The recursion goes down to the first
        // file that is not one, then lays the patches on in reverse, so the earliest folder has
        // the last word.
        Json base = ReadFrom(folders.subspan(1), file);
        ApplyPatch(file, base, std::move(document));
        return base;
    }
    throw AssetError(fmt::format("{}: there is no such asset to patch", file));
}

/// A file that exists, and the name of the variant that is wanted of it, if any.
struct Source {
    std::string file;
    std::string variant;
};

/// Where there is no file "uzi_2.json", that is the variant "2" of "uzi.json".
Source FindSource(const std::string& file) {
    const auto mark = file.rfind('_');
    if (g_parsed.contains(file) || Assets::Locate(file) || mark == file.npos)
        return {file, {}};
    // For "uzi_2.json" the mark is 3 and the end is 5: the base is "uzi" and ".json", and the
    // variant is the 5 - 3 - 1 = 1 character from 4. If the base does not exist either, the name
    // is returned unsplit, and a later error names what was asked for.
    const auto end = file.rfind('.');
    std::string base = file.substr(0, mark) + file.substr(end);
    return Assets::Locate(base) ? Source{std::move(base), file.substr(mark + 1, end - mark - 1)} : Source{file, {}};
}

const Json& Parsed(const std::string& file) {
    if (const auto found = g_parsed.find(file); found != g_parsed.end())
        return found->second;
    if (!Assets::Locate(file))
        throw AssetError(fmt::format("{}: there is no such asset", file));
    return g_parsed.emplace(file, ReadFrom(AssetStore::Get().Folders(), file)).first->second;
}

/// Where a descendant stands in its parent's list of children.
struct ChildEntry {
    Json* list = nullptr;
    std::size_t index = 0;
};

// Searches breadth first, so the match nearest to the parent wins. The result points into the
// document and holds only until that list changes; a null list means no match.
ChildEntry FindChild(Json& parent, std::string_view name, bool anyDepth) {
    std::vector<Json*> queue{&parent};
    for (std::size_t next = 0; next < queue.size(); ++next) {
        const auto children = queue[next]->find("children");
        for (std::size_t i = 0; children != queue[next]->end() && children->is_array() && i < children->size(); ++i) {
            Json& child = (*children)[i];
            if (child.contains("name") && child["name"] == name)
                return {&*children, i};
            if (anyDepth)
                queue.push_back(&child);
        }
    }
    return {};
}

/// Expands the values of one file, under one set of parameters.
class Expander {
public:
    Expander(Source source, int depth)
        : m_file(std::move(source.file)), m_variant(std::move(source.variant)), m_depth(depth) {}

    Json ExpandFile(Json arguments) {
        try {
            return ExpandDocument(std::move(arguments));
        } catch (const Json::exception& error) {
            // A value of the wrong kind where an object or a name belongs.
            Fail(error.what());
        }
    }

private:
    [[noreturn]] void Fail(std::string_view problem) const { throw AssetError(fmt::format("{}: {}", m_file, problem)); }

    Json ExpandDocument(Json arguments) {
        if (m_depth > kMaxTemplateDepth)
            Fail("the template contains itself");
        const Json& document = Parsed(m_file);
        const bool isOwnVariant = document.contains("variants") && document["variants"].contains(m_variant);
        // A variant is a named set of arguments, and its values replace those that the caller
        // passed under the same names.
        if (isOwnVariant)
            arguments.update(document["variants"][m_variant]);
        // Parameters are filled in the order of declaration, so a default may use those above it.
        if (const auto declared = document.find("params"); declared != document.end()) {
            for (const auto& [name, fallback] : declared->items())
                m_parameters[name] = arguments.contains(name) ? arguments[name] : Expand(fallback);
        }
        for (const auto& [name, value] : arguments.items()) {
            if (!m_parameters.contains(name))
                Fail(fmt::format("there is no parameter \"{}\"", name));
        }
        // A variant that is not listed here is handed down: variant "2" of a file on the template
        // "gun" is built on "gun_2".
        if (!m_variant.empty() && !isOwnVariant)
            return ExpandRoot(OnVariantOfTemplate(document));
        return document.is_object() ? ExpandRoot(document) : Expand(document);
    }

    Json OnVariantOfTemplate(Json document) const {
        if (!document.contains("template"))
            Fail(fmt::format("there is no variant \"{}\"", m_variant));
        document["template"] = fmt::format("{}_{}", document["template"].get<std::string>(), m_variant);
        return document;
    }

    Json ExpandRoot(const Json& document) const { return ExpandObject(document, {"params", "variants", "partial"}); }

    Json Expand(const Json& value) const {
        if (value.is_string())
            return ExpandText(value.get_ref<const std::string&>());
        if (value.is_object())
            return ExpandObject(value, {});
        if (!value.is_array())
            return value;
        Json list = Json::array();
        for (const Json& entry : value)
            AppendEntry(list, entry);
        return list;
    }

    // Adds no entry, one or many. "repeat", "if" and "unless" have this meaning only on objects in
    // a list; elsewhere they are ordinary members.
    void AppendEntry(Json& list, const Json& entry) const {
        if (!entry.is_object())
            return list.push_back(Expand(entry));
        const auto repeat = entry.find("repeat");
        if (repeat == entry.end())
            return AppendIfWanted(list, entry);

        // This is expanded outside the loop, so the count may be a parameter or a formula. Only a
        // count is held to kMaxRepeat, not the length of a list.
        const Json rounds = Expand(*repeat);
        if (!rounds.is_array() && !(rounds.is_number() && rounds >= 0 && rounds <= kMaxRepeat))
            Fail("\"repeat\" takes a count or a list");
        const std::size_t count = rounds.is_array() ? rounds.size() : rounds.get<std::size_t>();
        for (std::size_t i = 0; i < count; ++i) {
            // Afresh each time: a member that an item leaves out has the file's value, not the previous item's.
            Expander round = *this;
            // In a nested loop the outer index moves to "j" and "i" becomes the inner one. At a
            // third level "j" holds the middle index and the outermost is no longer available.
            if (const auto outer = m_parameters.find("i"); outer != m_parameters.end())
                round.m_parameters["j"] = outer->second;
            round.m_parameters["i"] = i;
            round.m_parameters["n"] = i + 1;
            if (rounds.is_array())
                round.TakeRound(rounds[i]);
            round.AppendIfWanted(list, entry);
        }
    }

    // The members of an object become parameters as well: {"x": 4} gives $x next to $item. They
    // are set after the index, so a member named "i" replaces it.
    void TakeRound(const Json& item) {
        m_parameters["item"] = item;
        if (item.is_object()) {
            for (const auto& [name, value] : item.items())
                m_parameters[name] = value;
        }
    }

    void AppendIfWanted(Json& list, const Json& entry) const {
        // The conditions are expanded within the round and may use its index: an "if" of "=$i"
        // leaves out the first entry, where i is 0.
        const bool wanted = (!entry.contains("if") || IsTrue(Expand(entry["if"]))) &&
                            (!entry.contains("unless") || !IsTrue(Expand(entry["unless"])));
        if (wanted)
            list.push_back(ExpandObject(entry, {"repeat", "if", "unless"}));
    }

    // Expands keys as well as values. A null written in the file is kept, so that Merge can remove
    // that member from a template. Nested objects come through here too, so a template may stand
    // at any depth.
    Json ExpandObject(const Json& object, std::initializer_list<std::string_view> skipped) const {
        Json own = Json::object();
        Reserve(own, object.size());
        for (const auto& [key, value] : object.get_ref<const Json::object_t&>()) {
            if (std::ranges::find(skipped, key) != skipped.end())
                continue;
            // A parameter without a value leaves its key out.
            if (Json expanded = Expand(value); !expanded.is_null() || value.is_null())
                own[Interpolate(key)] = std::move(expanded);
        }
        if (own.contains("template"))
            return BuildOnTemplate(std::move(own));
        return own;
    }

    // The object is already expanded, so the arguments reach the template as finished values.
    Json BuildOnTemplate(Json own) const {
        // Taking a member also erases it, which keeps these three keys out of the merge. A missing
        // one counts as an empty object.
        const auto take = [&own](const char* key) {
            Json value = own.contains(key) ? std::move(own[key]) : Json::object();
            own.erase(key);
            return value;
        };
        const Json name = take("template");
        const Json arguments = take("with");
        Json overrides = take("overrides");
        if (!name.is_string() || !arguments.is_object() || !overrides.is_object())
            Fail("\"template\" takes a name, and \"with\" and \"overrides\" an object");

        Json result;
        try {
            const std::string file = Document::TemplateFile(name.get<std::string>());
            result = Expander(FindSource(file), m_depth + 1).ExpandFile(arguments);
        } catch (const AssetError& error) {
            // Each level puts its own file in front, so the message leads from the outermost file
            // to the one at fault.
            Fail(error.what());
        }
        if (!result.is_object())
            Fail(name.dump() + " is not an object");
        Merge(result, std::move(own));
        // Overrides follow the merge, so they also reach children that the object itself added.
        for (auto& [path, change] : overrides.items())
            Override(result, path, std::move(change));
        return result;
    }

    // Follows the path one name at a time, and "#" searches all depths below the current place:
    // "body/#muzzle" finds the child "body", then the nearest "muzzle" under it. Null removes the
    // child found, and an object is merged into it.
    void Override(Json& root, const std::string& path, Json change) const {
        ChildEntry entry;
        for (const std::string& step : Strings::Split(path, '/')) {
            const bool anyDepth = step.starts_with('#');
            entry = FindChild(entry.list ? (*entry.list)[entry.index] : root, step.substr(anyDepth ? 1 : 0), anyDepth);
            if (!entry.list)
                Fail(fmt::format("there is no \"{}\" to override", path));
        }
        if (change.is_null())
            entry.list->erase(entry.index);
        else if (change.is_object())
            Merge((*entry.list)[entry.index], std::move(change));
        else
            Fail(fmt::format("the override of \"{}\" is not an object", path));
    }

    Json ExpandText(std::string_view text) const {
        // A doubled sign is an escape: "$$5" gives "$5", and nothing else in the text is replaced.
        if (text.starts_with("$$") || text.starts_with("=="))
            return text.substr(1);
        if (text.size() > 1 && text.starts_with('='))
            return Calculate(text.substr(1));
        // A parameter that is the whole text keeps its kind, so "$size" may give a list or a
        // number, where "${size}" gives text. In "$a b" more follows the name, and the text stays
        // as it is.
        if (text.size() > 1 && text.starts_with('$') && NameLength(text.substr(1)) == text.size() - 1)
            return Parameter(text.substr(1));
        return Interpolate(text);
    }

    std::string Interpolate(std::string_view text) const {
        std::string result;
        for (auto open = text.find("${"); open != text.npos; open = text.find("${")) {
            const auto close = text.find('}', open);
            if (close == text.npos)
                Fail(fmt::format("\"{}\" lacks a closing brace", text));
            const Json& value = Parameter(text.substr(open + 2, close - open - 2));
            // Strings go in without quotes and other values as JSON: with i at 2, "gun_${i}"
            // becomes "gun_2". The inserted value is not searched for further parameters.
            result.append(text.substr(0, open)).append(value.is_string() ? value.get<std::string>() : value.dump());
            text.remove_prefix(close + 1);
        }
        return result.append(text);
    }

    Json Calculate(std::string_view formula) const {
        std::string numeric;
        std::string_view rest = formula;
        for (auto mark = rest.find('$'); mark != rest.npos; mark = rest.find('$')) {
            numeric.append(rest.substr(0, mark));
            rest.remove_prefix(mark + 1);
            const Json* value = &Parameter(rest.substr(0, NameLength(rest)));
            rest.remove_prefix(NameLength(rest));
            // An axis picks one entry of a list: with size at [3, 4], "$size.y * 2" becomes "(4) *
            // 2". The suffix is consumed only if the list is long enough.
            if (const auto axis =
                    rest.size() > 1 && rest[0] == '.' ? std::string_view("xyzw").find(rest[1]) : rest.npos;
                value->is_array() && axis < value->size()) {
                value = &(*value)[axis];
                rest.remove_prefix(2);
            }
            // The brackets keep a negative value together, as in "(-3)^2". What is not a number
            // counts as 1 or 0, by IsTrue.
            numeric += fmt::format("({})", value->is_number() ? value->get<double>() : IsTrue(*value));
        }
        try {
            const double result = Compute(numeric.append(rest));
            // A whole result becomes an integer, so it appears in a text as 6 and not 6.0. The
            // bound keeps the cast within the range of int.
            return result == std::floor(result) && std::abs(result) < 1e9 ? Json(static_cast<int>(result))
                                                                          : Json(result);
        } catch (const mu::ParserError& error) {
            Fail(fmt::format("\"={}\": {}", formula, error.GetMsg()));
        }
    }

    const Json& Parameter(std::string_view name) const {
        const auto found = m_parameters.find(name);
        if (found == m_parameters.end())
            Fail(fmt::format("there is no parameter \"{}\"", name));
        return found->second;
    }

    std::string m_file;
    std::string m_variant;
    int m_depth;
    Parameters m_parameters;
};

} // namespace

namespace Document {

Json Load(const std::string& file) {
    return Expander(FindSource(file), 0).ExpandFile(Json::object());
}

std::string TemplateFile(std::string_view name) {
    std::string file = fmt::format("templates/{}.json", name);
    std::string elsewhere = fmt::format("{}.json", name);
    if (g_parsed.contains(file) || Assets::Locate(file))
        return file;
    // If nothing is found, the templates path is returned all the same: FindSource may still split
    // "templates/uzi_2.json" into a base and a variant, and otherwise the error names that path.
    return Assets::Locate(elsewhere) || !FindSource(elsewhere).variant.empty() ? elsewhere : file;
}

std::set<std::string> Variants(const std::string& file) {
    std::set<std::string> names;
    const Json& document = Parsed(file);
    if (!document.is_object())
        return names;
    if (const auto own = document.find("variants"); own != document.end()) {
        for (const auto& [name, parameters] : own->items())
            names.insert(name);
    }
    // The template's variants count too, because an Expander hands down those it does not know. A
    // name with "$" depends on parameters, which are not known here.
    if (const std::string base = document.value("template", ""); !base.empty() && !Strings::Contains(base, "$"))
        names.merge(Variants(FindSource(TemplateFile(base)).file));
    return names;
}

bool IsPartial(const std::string& file) {
    // A path with "/_" is answered without parsing the file. Otherwise the key alone decides,
    // whatever its value.
    return Strings::Contains(file, "/_") || Parsed(file).contains("partial");
}

// References returned by Parsed end here, so this must not run in the middle of a Load. The next
// Load reads the files again.
void Forget() {
    g_parsed.clear();
    g_computed.clear();
}

} // namespace Document
