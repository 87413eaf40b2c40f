#pragma once

#include "engine/base/event.h"

#include <memory>
#include <optional>
#include <vector>

class Reader;
class Remap;
class BoolEvent;
template <class T>
struct Codec;

/// An operation with its argument, ready to be called on a target.
class AuthoredCall {
public:
    virtual ~AuthoredCall() = default;

    virtual bool TakesArgument() const = 0;
    virtual void ReadArgument(const Reader& reader) = 0;
    virtual void Call(Referable& target) const = 0;
    virtual std::unique_ptr<AuthoredCall> Clone(const Remap& remap) const = 0;
};

/// An event whose data binds operations of components. They run before the listeners that code adds, and `Clear` and
/// `Remove` leave them alone. The data is one call or a list of them:
///
///     "StartButton.StartLevel"             on this object or the nearest ancestor that has the component
///     "#Hint:Object.SetActive(false)"      on the object at that path; the argument is JSON, or a bare word
///
/// Every component has `SetEnabled`; `Object` has `SetActive` and `Destroy`.
class AuthoredEvent : public Event<> {
public:
    void operator()() const;

private:
    friend struct Codec<AuthoredEvent>;
    friend struct Codec<BoolEvent>;

    /// `state` goes to those operations that take an argument for which the data gives none.
    void Read(const Reader& reader, std::optional<bool> state = {});

    struct Binding {
        Ref<Referable> target;
        std::shared_ptr<const AuthoredCall> call;
    };

    std::vector<Binding> m_bindings;
};

/// The same for an event with a state. An operation that is bound without its argument gets the state:
///
///     "#Panel:Object.SetActive"
class BoolEvent : public Event<bool> {
public:
    void operator()(bool state) const;

private:
    friend struct Codec<BoolEvent>;

    AuthoredEvent m_onTrue;
    AuthoredEvent m_onFalse;
};

template <>
struct Codec<AuthoredEvent> {
    static void Read(AuthoredEvent& event, const Reader& reader) { event.Read(reader); }
    static void Copy(AuthoredEvent& to, const AuthoredEvent& from, const Remap& remap);
};

template <>
struct Codec<BoolEvent> {
    static void Read(BoolEvent& event, const Reader& reader);
    static void Copy(BoolEvent& to, const BoolEvent& from, const Remap& remap);
};
