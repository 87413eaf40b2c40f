/*
 * Keeps the registered classes and component shorthands in one set of tables and answers lookups
 * by name, by C++ type and by key. `Add` and `AddShorthand` fill the tables and throw on a
 * duplicate name or key; the finders return null for what is not there.
 */
#include "engine/assets/type_registry.h"

#include "engine/assets/data.h"
#include "engine/base/strings.h"

#include <map>
#include <typeindex>

namespace {

struct Tables {
    std::map<std::string, TypeInfo, std::less<>> byName;
    // Points into `byName`, whose map nodes stay put when more entries are added.
    std::unordered_map<std::type_index, const TypeInfo*> byType;
    std::map<std::string_view, TypeRegistry::Shorthand> shorthands;
};

// Built on first use, so static initialisers in other files can register in whatever order they
// run.
Tables& Registered() {
    static Tables tables;
    return tables;
}

} // namespace

// Adds up the offsets along the chain of targets: offset 1 on a class with offset 2, itself on one
// with 10, gives 13. An unregistered target ends the sum.
int ComponentOrder::Value() const {
    int value = m_offset;
    const ComponentOrder* link = this;
    for (std::size_t steps = 0; link->m_target; ++steps) {
        const TypeInfo* target = TypeRegistry::Find(*link->m_target);
        if (!target)
            break;
        // A chain without repeats cannot have more links than there are classes, so a longer one
        // is a loop. With just two classes that name each other, this throws at `steps` 3.
        if (steps > Registered().byName.size())
            throw std::logic_error("The order of " + target->name + " depends on itself");
        link = &target->order;
        value += link->m_offset;
    }
    return value;
}

namespace TypeRegistry {

const TypeInfo* Find(std::string_view name) {
    const auto found = Registered().byName.find(name);
    return found == Registered().byName.end() ? nullptr : &found->second;
}

const TypeInfo* Find(const std::type_info& type) {
    const auto found = Registered().byType.find(type);
    return found == Registered().byType.end() ? nullptr : found->second;
}

std::vector<const TypeInfo*> All() {
    std::vector<const TypeInfo*> all;
    for (const auto& [name, type] : Registered().byName)
        all.push_back(&type);
    return all;
}

std::unique_ptr<Described> CreateRecord(const Reader& reader) {
    const TypeInfo* type = Find(reader.Member(kTypeKey).String());
    // Null for an unknown name or a class that is not a record; the caller decides whether that is
    // an error.
    return type && type->kind == TypeInfo::Kind::Record ? type->create() : nullptr;
}

bool Add(const std::type_info& type, TypeInfo::Kind kind, std::unique_ptr<Described> (*create)(), ComponentOrder order,
         std::string_view folder) {
    const std::string name = Strings::TypeName(type);
    const auto [entry, added] = Registered().byName.emplace(name, TypeInfo{name, &type, kind, create, order, folder});
    if (!added)
        throw std::logic_error("Two classes are registered as " + name);
    Registered().byType.emplace(type, &entry->second);
    return true;
}

bool AddShorthand(std::string_view key, Shorthand shorthand) {
    if (!Registered().shorthands.emplace(key, shorthand).second)
        throw std::logic_error("Two components claim the shorthand " + std::string(key));
    return true;
}

const Shorthand* FindShorthand(std::string_view key) {
    const auto found = Registered().shorthands.find(key);
    return found == Registered().shorthands.end() ? nullptr : &found->second;
}

} // namespace TypeRegistry
