#pragma once

#include "engine/assets/described.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

class Reader;

inline constexpr std::string_view kTypeKey = "$type";

// The three ways to give a component's order value. Lower values get their hooks first.
struct ExecutionOrderAttribute {
    int order = 0;
};
struct ExecuteAfterAttribute {
    const std::type_info& targetType;
    int orderIncrease = 10;
};
struct ExecuteBeforeAttribute {
    const std::type_info& targetType;
    int orderDecrease = 10;
};

/// An order value, by itself or counted from that of another class.
class ComponentOrder {
public:
    ComponentOrder(int order = 0) : m_offset(order) {}
    ComponentOrder(ExecutionOrderAttribute at) : m_offset(at.order) {}
    ComponentOrder(ExecuteAfterAttribute after) : m_target(&after.targetType), m_offset(after.orderIncrease) {}
    ComponentOrder(ExecuteBeforeAttribute before) : m_target(&before.targetType), m_offset(-before.orderDecrease) {}

    /// Throws when classes are ordered by each other in a circle.
    int Value() const;

private:
    const std::type_info* m_target = nullptr;
    int m_offset = 0;
};

/// A class that data can name.
struct TypeInfo {
    enum class Kind { Record, Component, Asset };

    std::string name; ///< Without namespaces.
    const std::type_info* type = nullptr;
    Kind kind = Kind::Record;
    std::unique_ptr<Described> (*create)() = nullptr;
    ComponentOrder order;    ///< Of a component.
    std::string_view folder; ///< Of an asset.
};

namespace TypeRegistry {

const TypeInfo* Find(std::string_view name);
const TypeInfo* Find(const std::type_info& type);
std::vector<const TypeInfo*> All();
/// The record that the reader's "$type" names; null when it names none.
std::unique_ptr<Described> CreateRecord(const Reader& reader);

bool Add(const std::type_info& type, TypeInfo::Kind kind, std::unique_ptr<Described> (*create)(), ComponentOrder order,
         std::string_view folder);

template <class T>
bool Add(TypeInfo::Kind kind, std::string_view folder, ComponentOrder order = {}) {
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

/// Lets objects in data carry this component. The optional second argument is its order value, or one of the
/// three attributes: `REGISTER_COMPONENT(Shadow, ExecuteAfterAttribute{typeid(Walker)})`.
#define REGISTER_COMPONENT(Type, ...)                                                                                  \
    REGISTRATION = TypeRegistry::Add<Type>(TypeInfo::Kind::Component, {} __VA_OPT__(, ) __VA_ARGS__)
/// Lets "$type" name this record.
#define REGISTER_TYPE(Type) REGISTRATION = TypeRegistry::Add<Type>(TypeInfo::Kind::Record, {})
#define REGISTER_ASSET(Type) REGISTRATION = TypeRegistry::Add<Type>(TypeInfo::Kind::Asset, Type::kFolder)
/// Makes `"model": "tree"` on an object mean `"ModelRenderer": {"model": "tree"}`.
#define REGISTER_SHORTHAND(key, Type, field) REGISTRATION = TypeRegistry::AddShorthand(key, {#Type, field})
