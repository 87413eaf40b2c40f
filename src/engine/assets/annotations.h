#pragma once

#include "engine/assets/fields.h"
#include "engine/base/enum_names.h"

#include <any>
#include <map>

// What `Describe` can say about a field beyond its type:
//
//     fields.Optional("m_pitch", m_pitch);
//     fields.Annotate(MinMaxAttribute(0.5f, 2));

/// The array is indexed by this enumeration.
template <class E>
struct EnumNamedArrayAttribute final : FieldAnnotation {
    static_assert(std::is_enum_v<E>);
};

/// The field applies only while another member holds one of these values, as they are authored.
struct ConditionalFieldAttribute final : FieldAnnotation {
    ConditionalFieldAttribute(std::string memberName, std::vector<std::string> values)
        : MemberName(std::move(memberName)), Values(std::move(values)) {}

    std::string MemberName;
    std::vector<std::string> Values;
};

/// The field is a number within these limits, or a pair of them, minimum then maximum.
struct MinMaxAttribute final : FieldAnnotation {
    MinMaxAttribute(float minLimit, float maxLimit, int decimalPlace = 2, float step = 0.01f)
        : m_minLimit(minLimit), m_maxLimit(maxLimit), m_decimalPlace(decimalPlace), m_step(step) {}

    void Check(const Reader& authored) const override;

    float m_minLimit;
    float m_maxLimit;
    int m_decimalPlace;
    float m_step;
};

/// The integer field is the index of a layer.
struct LayerAttribute final : FieldAnnotation {
    void Check(const Reader& authored) const override;
};

/// The integer field is a sorting layer.
struct SortingLayerAttribute final : FieldAnnotation {
    void Check(const Reader& authored) const override;
};

/// Annotations of enumerators. C++ has no place for them in the declaration, so they are registered beside it.
class EnumHelper {
public:
    template <class E, class T>
    static bool Annotate(E value, T attribute) {
        Table<E>()[value].emplace_back(std::move(attribute));
        return true;
    }

    /// The enumerator's first annotation of this kind, or null.
    template <class T, class E>
    static const T* GetAttributeOfType(E value) {
        for (const std::any& attribute : Table<E>()[value]) {
            if (const T* found = std::any_cast<T>(&attribute))
                return found;
        }
        return nullptr;
    }

private:
    template <class E>
    static std::map<E, std::vector<std::any>>& Table() {
        static std::map<E, std::vector<std::any>> table;
        return table;
    }
};

#define ANNOTATE_ENUMERATOR(value, ...) REGISTRATION = EnumHelper::Annotate(value, __VA_ARGS__)
