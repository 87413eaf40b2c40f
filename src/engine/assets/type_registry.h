#pragma once

#include "engine/assets/described.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

class Reader;

inline constexpr std::string_view kTypeKey = "$type";

/// A class that data can name.
struct TypeInfo {
    enum class Kind { Record, Component, Asset };

    std::string name; ///< Without namespaces.
    const std::type_info* type = nullptr;
    Kind kind = Kind::Record;
    std::unique_ptr<Described> (*create)() = nullptr;
    int order = 0;           ///< Of a component: lower values get their hooks first.
    std::string_view folder; ///< Of an asset.
};

namespace TypeRegistry {

const TypeInfo* Find(std::string_view name);
const TypeInfo* Find(const std::type_info& type);
std::vector<const TypeInfo*> All();
/// The record that the reader's "$type" names; null when it names none.
std::unique_ptr<Described> CreateRecord(const Reader& reader);

bool Add(const std::type_info& type, TypeInfo::Kind kind, std::unique_ptr<Described> (*create)(), int order,
         std::string_view folder);

template <class T>
bool Add(TypeInfo::Kind kind, std::string_view folder, int order = 0) {
    return Add(typeid(T), kind, []() -> std::unique_ptr<Described> { return std::make_unique<T>(); }, order, folder);
}

/// A lower-case key of an object that stands for a field of one of its components.
struct Shorthand {
    std::string_view component;
    std::string_view field;
};
bool AddShorthand(std::string_view key, Shorthand shorthand);
const Shorthand* FindShorthand(std::string_view key);

} // namespace TypeRegistry

#define REGISTRATION_JOIN(a, b) a##b
#define REGISTRATION_NAME(counter) REGISTRATION_JOIN(kRegistered, counter)
#define REGISTRATION [[maybe_unused]] static const bool REGISTRATION_NAME(__COUNTER__)

/// Lets objects in data carry this component. The optional second argument is its order value.
#define REGISTER_COMPONENT(Type, ...)                                                                                  \
    REGISTRATION = TypeRegistry::Add<Type>(TypeInfo::Kind::Component, {} __VA_OPT__(, ) __VA_ARGS__)
/// Lets "$type" name this record.
#define REGISTER_TYPE(Type) REGISTRATION = TypeRegistry::Add<Type>(TypeInfo::Kind::Record, {})
#define REGISTER_ASSET(Type) REGISTRATION = TypeRegistry::Add<Type>(TypeInfo::Kind::Asset, Type::kFolder)
/// Makes `"model": "tree"` on an object mean `"ModelRenderer": {"model": "tree"}`.
#define REGISTER_SHORTHAND(key, Type, field) REGISTRATION = TypeRegistry::AddShorthand(key, {#Type, field})
