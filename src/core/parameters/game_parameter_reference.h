/*
 * Lets authored data name a parameter and then use its value like a plain `T`. Reading stores just
 * the name; the first use looks it up through the manager and keeps the outcome, hit or miss.
 * `GameParametersManager::LoadOverrides` must therefore run before that first use, as it fills the
 * list being searched. Strict reading checks the name and type at once, against the static table,
 * which needs no loaded list.
 */
#pragma once

#include "core/parameters/game_parameter_helper.h"
#include "core/parameters/game_parameters_manager.h"
#include "engine/assets/codecs.h"
#include "engine/base/log.h"

inline namespace QuillLib {

/// A parameter that authored data chooses, by its name: `"PowerupTime": "FuryDuration"`.
template <class T>
class GameParameterReference {
public:
    GameParameterReference() = default;
    explicit GameParameterReference(std::string variableName) : m_variableName(std::move(variableName)) {}

    const std::string& VariableName() const { return m_variableName; }

    /// Looked up once; null when the name matches nothing. The first call throws for a parameter of another type.
    GameParameter<T>* Parameter() const {
        // The flag is set before the lookup, so a miss is logged once and not at every use. It
        // also stays set when the cast below throws; later calls then return null and `GetValue`
        // gives zero.
        if (std::exchange(m_initialized, true))
            return m_parameter;
        if (IGameParameter* found = GameParametersManager::FindParameter(m_variableName))
            m_parameter = &dynamic_cast<GameParameter<T>&>(*found);
        else if (!m_variableName.empty())
            Log::Error("Failed to find game parameter{}", m_variableName);
        return m_parameter;
    }

    // Makes the next use search again, for instance after a lookup that came before the manager
    // had its parameters.
    void ResetParameter() {
        m_initialized = false;
        m_parameter = nullptr;
    }

    /// The zero value without a parameter.
    T GetValue() const { return Parameter() ? m_parameter->Value() : GameParameterValue::Zero<T>(); }
    operator T() const { return GetValue(); }
    std::string ToString() const { return detail::ParameterText(GetValue()); }

private:
    mutable bool m_initialized = false;
    mutable GameParameter<T>* m_parameter = nullptr;
    std::string m_variableName;
};

} // namespace QuillLib

template <class T>
struct Codec<GameParameterReference<T>> {
    static void Read(GameParameterReference<T>& reference, const Reader& reader) {
        // Assigning a new reference also drops a pointer found for the former name. Null reads as
        // an empty name, which means no parameter and passes the strict check.
        reference = GameParameterReference<T>(reader.IsNull() ? std::string() : reader.String());
        if (!reader.Context().strict || reference.VariableName().empty())
            return;
        const std::type_info* type = GameParameterHelper::FindParameterType(reference.VariableName());
        if (!type || *type != typeid(T))
            reader.Fail("not a game parameter of type " + Strings::TypeName(typeid(T)));
    }
    static void Write(const GameParameterReference<T>& reference, Writer writer) {
        writer.String(reference.VariableName());
    }
};
