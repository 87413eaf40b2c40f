/*
 * Turns the parameter list, whose fields come from macros, into one constant table that can be
 * walked, searched by name or searched by address. The include that declares the fields also
 * builds the table, so a new entry there turns up here by itself. A row holds no parameter, only a
 * function that fetches it from a given list, which is why a name or type can be looked up before
 * any list exists. The two comparisons at the end don't use the table.
 */
#include "core/parameters/game_parameter_helper.h"

#include "core/parameters/game_parameter_list.h"

namespace {

/// A line of the parameter list: a category's header, or else a parameter.
struct Line {
    std::string_view name;
    // Null marks a header. The loops and searches below tell the two kinds of line apart by this
    // alone, and must test it before calling `of`, which a header lacks.
    const std::type_info* type = nullptr;
    IGameParameter& (*of)(GameParameterList& list) = nullptr;
};

constexpr Line kLines[] = {
#define CATEGORY(header) {header},
#define PARAMETER(Type, Name, ...)                                                                                     \
    {#Name, &typeid(Type), [](GameParameterList& list) -> IGameParameter& { return list.Name; }},
#include "core/parameters/game_parameters.inc"
#undef CATEGORY
#undef PARAMETER
};

} // namespace

std::vector<NamedGameParameter> GameParameterHelper::GetAllGameParameter(GameParameterList& parameterList) {
    std::vector<NamedGameParameter> parameters;
    for (const Line& line : kLines) {
        if (line.type)
            parameters.push_back({line.name, &line.of(parameterList)});
    }
    return parameters;
}

std::vector<GameParameterCategory>
GameParameterHelper::GetAllGameParameterOrderedWithCategory(GameParameterList& parameterList) {
    std::vector<GameParameterCategory> categories;
    std::string_view header = "No category";
    for (const Line& line : kLines) {
        if (!line.type) {
            header = line.name;
            continue;
        }
        // A header that comes up again adds to its first category. One with no parameters under it
        // yields no category.
        auto category = std::ranges::find(categories, header, &GameParameterCategory::Name);
        if (category == categories.end())
            category = categories.insert(category, {header, {}});
        category->Parameters.push_back({line.name, &line.of(parameterList)});
    }
    return categories;
}

const std::type_info* GameParameterHelper::FindParameterType(std::string_view name) {
    const auto line = std::ranges::find_if(kLines, [name](const Line& l) { return l.type && l.name == name; });
    return line == std::end(kLines) ? nullptr : line->type;
}

std::string_view GameParameterHelper::NameOf(const IGameParameter& parameter) {
    const auto line = std::ranges::find_if(
        kLines, [&](const Line& l) { return l.type && &l.of(QuillLibShortcuts::GameParameters()) == &parameter; });
    return line == std::end(kLines) ? "" : line->name;
}

bool GameParameterHelper::AreArrayEquals(const GameParameterValue& value, const GameParameterValue& other) {
    // Two values that are not arrays are equal here whatever they hold, so 1 and 2 give true; an
    // array and a plain value give false.
    return value.IsArray() && other.IsArray() ? value == other : value.IsArray() == other.IsArray();
}

bool GameParameterHelper::AreParameterValuesEquals(const GameParameterValue& value, const GameParameterValue& other,
                                                   bool checkArray) {
    if (!value.IsArray())
        return value == other;
    // Two arrays parsed separately from `[5;60]` are different objects, so they match only with
    // `checkArray`.
    return value.IsSameObject(other) || (checkArray && AreArrayEquals(value, other));
}
