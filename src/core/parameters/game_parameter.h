#pragma once

#include "core/parameters/game_parameter_value.h"
#include "engine/base/event.h"
#include "engine/math/formula.h"

#include <any>
#include <string_view>

inline namespace QuillLib {

/// A tunable value of the game, whatever its type. It does not know its own name, so whatever touches its saved
/// override is told.
class IGameParameter {
public:
    IGameParameter(const IGameParameter&) = delete;
    IGameParameter& operator=(const IGameParameter&) = delete;
    virtual ~IGameParameter() = default;

    /// With `updateOverrideManager` the value outlives the run, unless it is the default. A value of another type
    /// leaves the parameter as it is.
    void SetValue(std::string_view name, GameParameterValue obj, bool updateOverrideManager);
    /// A remote value, for this run only. Throws `std::bad_cast` for another type.
    void SetValueFromABTest(GameParameterValue obj);
    bool HasOverride(std::string_view name) const;
    void ResetToDefault(std::string_view name, bool updateOverrideManager);
    /// Makes the current value the default.
    void ApplyToDefault(std::string_view name, bool updateOverrideManager);
    const GameParameterValue& GetValue() const { return m_value; }
    const GameParameterValue& GetDefaultValue() const { return m_defaultValue; }
    const std::string& GetDescription() const { return m_description; }
    void SetDescription(std::string description) { m_description = std::move(description); }
    virtual void ResetOnChangedEvent() = 0;
    bool IsABTestValue() const { return m_hasABTestValue; }

    /// What `make()` makes of the current value, and makes again only once that has changed. The reference lasts until
    /// then.
    template <class Make, class Meaning = std::invoke_result_t<Make>>
    Meaning& Remember(Make make) const {
        const auto* kept = std::any_cast<std::shared_ptr<Meaning>>(&m_meaning);
        if (kept && m_meaningOf.IsSameObject(m_value))
            return **kept;
        const auto made = std::make_shared<Meaning>(make());
        m_meaning = made;
        m_meaningOf = m_value;
        return *made;
    }

    bool Equals(const IGameParameter& other) const { return this == &other; }
    bool Equals(const GameParameterValue& obj) const;
    std::uint32_t GetHashCode() const;
    std::string ToString() const { return m_value.ToString(); }

protected:
    IGameParameter(GameParameterValue zero, GameParameterValue defaultValue);

    GameParameterValue m_value;
    GameParameterValue m_defaultValue;

private:
    virtual void RaiseChanged() = 0;

    mutable std::any m_meaning;
    mutable GameParameterValue m_meaningOf;
    std::string m_description = "No Description";
    bool m_hasABTestValue = false;
};

/// A tunable `T`. It holds `T`'s zero value until start-up has given it its default.
template <class T>
class GameParameter final : public IGameParameter {
public:
    using ChangedDelegate = Delegate<const T&>;

    GameParameter() : GameParameter(GameParameterValue::Zero<T>()) {}
    explicit GameParameter(T defaultValue) : IGameParameter(GameParameterValue::Zero<T>(), std::move(defaultValue)) {}

    Event<const T&> OnChanged;

    /// The reference lasts until the value changes.
    const T& Value() const { return *static_cast<const T*>(m_value.m_value.get()); }
    operator const T&() const { return Value(); }

    const T& DefaultValue() const { return *m_defaultValue.As<T>(); }
    void SetDefaultValue(T value) { m_defaultValue = std::move(value); }

    /// Adds a listener to `OnChanged`, and calls it at once with the current value.
    void OnChangedWithCall(ChangedDelegate listener) {
        OnChanged.Add(listener);
        listener(T(Value()));
    }
    template <class Owner, class Function>
    void OnChangedWithCall(const Owner& owner, Function function) {
        OnChangedWithCall(ChangedDelegate(owner, std::move(function)));
    }

    void ResetOnChangedEvent() override { OnChanged.Clear(); }

    // Numbers and switches compare through the conversion.
    bool operator==(const T& value) const
        requires std::is_class_v<T>
    {
        return Value() == value;
    }

private:
    // A copy, since a listener may change the value again.
    void RaiseChanged() override { OnChanged(T(Value())); }
};

/// The formula that a parameter holds, with no variable set. It is compiled once for each text, so ask for it at every
/// use and keep none. A remote or overridden text that cannot be evaluated gives way to the shipped one.
Formula& FormulaOf(const GameParameter<std::string>& parameter);

} // namespace QuillLib
