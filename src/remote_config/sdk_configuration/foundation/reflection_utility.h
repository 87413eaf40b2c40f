#pragma once

#include <any>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

namespace Dasko::Sdk {

/// A class's name with its namespaces, joined by dots: "Dasko.Sdk.Configuration.Config".
std::string FullNameOf(const std::type_info& type);
/// A class's name without its namespaces.
std::string NameOf(const std::type_info& type);

/// The error that `error` was thrown around with std::throw_with_nested, or null.
std::exception_ptr InnerException(const std::exception& error);
/// Class and message of an error and of every error inside it, the innermost first.
std::string ExceptionText(const std::exception_ptr& error);

/// A mark that gives a full name which a class had before, so that documents naming it still resolve.
struct FormerlyKnownAsAttribute {
    std::string PreviousName;
};

enum class TypeFilters { None = 0, IncludeAbstract = 1, IncludeInterfaces = 2 };

constexpr TypeFilters operator|(TypeFilters a, TypeFilters b) {
    return static_cast<TypeFilters>(static_cast<int>(a) | static_cast<int>(b));
}

/// Names a class template whatever its arguments.
template <template <class...> class Generic>
struct OpenGeneric {};

/// What the registry knows of one class. There is one per class, so it can be compared by address.
struct ClassInfo {
    using Upcast = std::shared_ptr<void> (*)(const std::shared_ptr<void>&);

    std::string FullName;
    bool IsAbstract = false;
    bool IsInterface = false; ///< Abstract and without data.
    /// Makes an instance from the argument given to CreateInstance; empty when the class cannot be made.
    std::function<std::shared_ptr<void>(const std::any&)> Create;
    std::map<std::type_index, Upcast> Bases; ///< The class itself is among them.
    std::set<std::type_index> GenericBases;  ///< The `OpenGeneric` of each of those that is made from a template.
    std::vector<const ClassInfo*> Ancestors; ///< The others among them, whose marks it inherits.
    std::vector<std::any> Marks;

    bool InheritsOrImplements(const std::type_info& base) const { return Bases.contains(base); }

    template <class Mark>
    const Mark* FindMark() const {
        for (const std::any& mark : Marks)
            if (const Mark* found = std::any_cast<Mark>(&mark))
                return found;
        for (const ClassInfo* ancestor : Ancestors)
            if (const Mark* found = ancestor->FindMark<Mark>())
                return found;
        return nullptr;
    }
};

class FormerlyKnownAsSupport {
public:
    /// The last registered class that claims the name; null when none does.
    static const ClassInfo* GetTypeFromFormerName(std::string_view formerName);
};

/// The list of classes that the SDK can discover by interface or by mark. A class enters it before main, with a line
/// in its source file:
///
///     const bool kRegistered = ReflectionUtility::Register<MyPatchSource, IPatchSource>();
///
/// From then on the registry is only read, from any thread.
class ReflectionUtility {
public:
    /// `Bases` are all the classes and interfaces under which T is to be found.
    template <class T, class... Bases>
    static bool Register(std::vector<std::any> marks = {}) {
        ClassInfo& type = Describe<T>();
        (AddBase<T, Bases>(type), ...);
        type.Marks.insert(type.Marks.end(), marks.begin(), marks.end());
        return Add(type);
    }

    /// For a class whose constructor needs something: `create` takes the one argument given to CreateInstance.
    template <class T, class Argument, class... Bases>
    static bool RegisterWithFactory(std::shared_ptr<T> (*create)(Argument)) {
        Describe<T>().Create = [create](const std::any& argument) { return create(std::any_cast<Argument>(argument)); };
        return Register<T, Bases...>();
    }

    template <class T>
    static const ClassInfo& TypeOf() {
        return Describe<T>();
    }

    /// By full name or former name; null when no class bears it.
    static const ClassInfo* GetType(std::string_view fullName);

    template <class Base>
    static std::vector<const ClassInfo*> GetImplementingTypes(TypeFilters filters = {}) {
        return Select(filters, [](const ClassInfo& type) { return type.InheritsOrImplements(typeid(Base)); });
    }

    /// Those under any class that is made from the template.
    template <template <class...> class Generic>
    static std::vector<const ClassInfo*> GetImplementingTypes(TypeFilters filters = {}) {
        return Select(filters,
                      [](const ClassInfo& type) { return type.GenericBases.contains(typeid(OpenGeneric<Generic>)); });
    }
    template <class Mark>
    static std::vector<const ClassInfo*> GetTypesWithAttribute(TypeFilters filters = {}) {
        return Select(filters, [](const ClassInfo& type) { return type.FindMark<Mark>() != nullptr; });
    }

    /// Null for no type, and for one that is not a `Base`: such a class is never even constructed.
    template <class Base>
    static std::shared_ptr<Base> CreateInstance(const ClassInfo* type, std::any argument = {}) {
        if (!type || !type->InheritsOrImplements(typeid(Base)))
            return nullptr;
        if (!type->Create)
            throw std::logic_error("Type " + type->FullName + " cannot be instantiated.");
        return std::static_pointer_cast<Base>(type->Bases.at(typeid(Base))(type->Create(argument)));
    }

private:
    template <class T, class Base>
    static void AddBase(ClassInfo& type) {
        if (!type.Bases.emplace(typeid(Base), &UpcastTo<T, Base>).second)
            return;
        type.Ancestors.push_back(&Describe<Base>());
        NoteGeneric(type, std::type_identity<Base>());
    }
    template <template <class...> class Generic, class... Arguments>
    static void NoteGeneric(ClassInfo& type, std::type_identity<Generic<Arguments...>>) {
        type.GenericBases.emplace(typeid(OpenGeneric<Generic>));
    }
    template <class Plain>
    static void NoteGeneric(ClassInfo&, Plain) {}

    template <class T, class Base>
    static std::shared_ptr<void> UpcastTo(const std::shared_ptr<void>& object) {
        return std::shared_ptr<Base>(std::static_pointer_cast<T>(object));
    }

    template <class T>
    static ClassInfo& Describe() {
        static ClassInfo info = [] {
            ClassInfo type;
            type.FullName = FullNameOf(typeid(T));
            type.IsAbstract = std::is_abstract_v<T>;
            type.IsInterface = type.IsAbstract && sizeof(T) == sizeof(void*);
            if constexpr (std::is_default_constructible_v<T>)
                type.Create = [](const std::any&) { return std::make_shared<T>(); };
            type.Bases.emplace(typeid(T), &UpcastTo<T, T>);
            NoteGeneric(type, std::type_identity<T>());
            return type;
        }();
        return info;
    }

    static bool Add(const ClassInfo& type);
    static std::vector<const ClassInfo*> Select(TypeFilters filters, bool (*keep)(const ClassInfo&));
};

} // namespace Dasko::Sdk
