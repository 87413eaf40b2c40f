/*
 * Changes a parameter's value and keeps the A/B test flag, the listeners and the saved override in
 * step with it. SetValue serves edits and resets and can update the override in
 * GameParametersManager, while SetValueFromABTest leaves overrides alone. Setting an equal value
 * ends early in both, without notifying anyone.
 */
#include "core/parameters/game_parameter.h"

#include "core/parameters/game_parameter_helper.h"
#include "core/parameters/game_parameters_manager.h"

using GameParameterHelper::AreParameterValuesEquals;

IGameParameter::IGameParameter(GameParameterValue zero, GameParameterValue defaultValue)
    : m_value(std::move(zero)), m_defaultValue(std::move(defaultValue)) {}

void IGameParameter::SetValue(std::string_view name, GameParameterValue obj, bool updateOverrideManager) {
    if (AreParameterValuesEquals(m_value, obj, false))
        return;
    if (obj.Type() == m_value.Type()) {
        // Copied, not moved, since AddOverride may still need it below.
        m_value = obj;
        m_hasABTestValue = false;
    }
    RaiseChanged();
    if (!updateOverrideManager)
        return;
    // A value back at its default needs no override, so the saved one is removed.
    if (AreParameterValuesEquals(m_value, m_defaultValue, true))
        GameParametersManager::RemoveOverride(name);
    else
        GameParametersManager::AddOverride(name, std::move(obj));
    GameParametersManager::OnEdited();
}

void IGameParameter::SetValueFromABTest(GameParameterValue obj) {
    if (AreParameterValuesEquals(m_value, obj, true))
        return;
    // Checked before anything is assigned, so a throw leaves value and flag as they were.
    if (obj.Type() != m_value.Type())
        throw std::bad_cast();
    m_value = std::move(obj);
    m_hasABTestValue = true;
    RaiseChanged();
}

bool IGameParameter::HasOverride(std::string_view name) const {
    return GameParametersManager::HasOverride(name);
}

void IGameParameter::ResetToDefault(std::string_view name, bool updateOverrideManager) {
    SetValue(name, m_defaultValue, updateOverrideManager);
}

// The value itself stays, so no listener is called.
void IGameParameter::ApplyToDefault(std::string_view name, bool updateOverrideManager) {
    m_defaultValue = m_value;
    if (updateOverrideManager)
        GameParametersManager::RemoveOverride(name);
}

bool IGameParameter::Equals(const GameParameterValue& obj) const {
    return AreParameterValuesEquals(m_value, obj, false);
}

// The arithmetic is unsigned, so overflow just wraps. Standard libraries hash strings differently,
// so the result should not be saved.
std::uint32_t IGameParameter::GetHashCode() const {
    const auto hash = [](const std::string& text) {
        return static_cast<std::uint32_t>(std::hash<std::string>{}(text));
    };
    return ((hash(m_value.ToString()) * 397) ^ hash(m_defaultValue.ToString())) * 397 ^ hash(m_description);
}

Formula& QuillLib::FormulaOf(const GameParameter<std::string>& parameter) {
    // All callers share one kept formula; clearing it on each call removes the variables that the
    // previous one set.
    return parameter.Remember([&parameter] { return Formula(parameter.Value(), parameter.DefaultValue()); }).Clear();
}
