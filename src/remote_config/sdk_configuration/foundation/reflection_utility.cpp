#include "remote_config/sdk_configuration/foundation/reflection_utility.h"

#include <algorithm>
#include <cstdlib>
#include <cxxabi.h>

#include "engine/base/strings.h"

namespace Dasko::Sdk {
namespace {

std::vector<const ClassInfo*>& TypeCache() {
    static std::vector<const ClassInfo*> types;
    return types;
}

const ClassInfo* FindByName(std::string_view fullName) {
    const auto found = std::ranges::find(TypeCache(), fullName, &ClassInfo::FullName);
    return found == TypeCache().end() ? nullptr : *found;
}

bool Has(TypeFilters filters, TypeFilters flag) {
    return (filters | flag) == filters;
}

} // namespace

std::string FullNameOf(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> demangled(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    std::string name = demangled ? demangled.get() : type.name();
    // std::throw_with_nested throws a class of its own around the one it was given.
    constexpr std::string_view kNestingWrapper = "std::_Nested_exception<";
    if (name.starts_with(kNestingWrapper))
        name = name.substr(kNestingWrapper.size(), name.size() - kNestingWrapper.size() - 1);
    return Strings::Replace(Strings::Replace(name, "(anonymous namespace)::", ""), "::", ".");
}

std::string NameOf(const std::type_info& type) {
    const std::string name = FullNameOf(type);
    return name.substr(name.rfind('.', name.find('<')) + 1);
}

std::exception_ptr InnerException(const std::exception& error) {
    const auto* nested = dynamic_cast<const std::nested_exception*>(&error);
    return nested ? nested->nested_ptr() : nullptr;
}

std::string ExceptionText(const std::exception_ptr& error) {
    if (!error)
        return {};
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& outer) {
        const std::exception_ptr inner = InnerException(outer);
        return (inner ? ExceptionText(inner) + "\nRethrow as " : "") + NameOf(typeid(outer)) + ": " + outer.what();
    } catch (...) {
        return "Unknown error";
    }
}

const ClassInfo* FormerlyKnownAsSupport::GetTypeFromFormerName(std::string_view formerName) {
    const ClassInfo* lastClaimant = nullptr;
    for (const ClassInfo* type : ReflectionUtility::GetTypesWithAttribute<FormerlyKnownAsAttribute>()) {
        for (const std::any& mark : type->Marks) {
            const auto* former = std::any_cast<FormerlyKnownAsAttribute>(&mark);
            if (former && former->PreviousName == formerName)
                lastClaimant = type;
        }
    }
    return lastClaimant;
}

const ClassInfo* ReflectionUtility::GetType(std::string_view fullName) {
    const ClassInfo* type = FindByName(fullName);
    return type ? type : FormerlyKnownAsSupport::GetTypeFromFormerName(fullName);
}

bool ReflectionUtility::Add(const ClassInfo& type) {
    if (FindByName(type.FullName))
        return false;
    TypeCache().push_back(&type);
    return true;
}

std::vector<const ClassInfo*> ReflectionUtility::Select(TypeFilters filters, bool (*keep)(const ClassInfo&)) {
    std::vector<const ClassInfo*> selected;
    for (const ClassInfo* type : TypeCache()) {
        if (type->IsAbstract && !Has(filters, TypeFilters::IncludeAbstract))
            continue;
        if (type->IsInterface && !Has(filters, TypeFilters::IncludeInterfaces))
            continue;
        if (keep(*type))
            selected.push_back(type);
    }
    return selected;
}

} // namespace Dasko::Sdk
