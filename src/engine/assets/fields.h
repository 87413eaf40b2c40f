#pragma once

// What a `.cpp` includes to describe and register its classes.

#include "engine/assets/codecs.h"
#include "engine/assets/type_registry.h"
#include "engine/scene/authored_event.h"

/// Something said about a field beyond its type. The kinds are in `annotations.h`.
struct FieldAnnotation {
    virtual ~FieldAnnotation() = default;
    /// Fails the load of an asset whose value does not fit.
    virtual void Check(const Reader& /*authored*/) const {}
};

/// The list that a class fills in `Describe`.
///
///     void SpikeTrap::Describe(Fields& fields) {
///         fields.Required("m_spikes", m_spikes);
///         fields.Optional("m_cooldown", m_cooldown);
///         fields.Operation("Disarm", this, &SpikeTrap::Disarm);
///     }
///
/// A field is of any type with a `Codec`; the class that a `Ref` points to must be complete here.
class Fields {
public:
    struct Handling {
        void (*read)(void* value, const Reader& reader);
        void (*write)(const void* value, Writer writer);
        void (*copy)(void* to, const void* from, const Remap& remap);
    };
    struct Field {
        std::string_view name;
        void* value;
        const Handling* handling;
        bool required;
    };
    struct Annotation {
        std::string_view field;
        std::shared_ptr<const FieldAnnotation> attribute;
    };

    /// Pass the name of an operation to look that one up instead of collecting fields.
    explicit Fields(std::string_view wantedOperation = {}) : m_wantedOperation(wantedOperation) {}

    /// A field that authored data must give, and not as null. `name` is a literal, or otherwise lives for good.
    template <class T>
    void Required(std::string_view name, T& value) {
        m_fields.push_back({name, &value, &kHandling<T>, true});
    }
    /// A field that keeps its value when the data leaves it out.
    template <class T>
    void Optional(std::string_view name, T& value) {
        m_fields.push_back({name, &value, &kHandling<T>, false});
    }

    /// Attaches a record to the field that was described last.
    template <std::derived_from<FieldAnnotation> Attribute>
    void Annotate(Attribute attribute) {
        m_annotations.push_back({m_fields.back().name, std::make_shared<Attribute>(std::move(attribute))});
    }

    /// A method, with at most one argument, that authored events may call.
    template <class Self, class Class, class Result, class... Argument>
    void Operation(std::string_view name, Self* /*self*/, Result (Class::*method)(Argument...)) {
        static_assert(sizeof...(Argument) <= 1 && !std::is_same_v<Result, Routine>);
        if (name == m_wantedOperation)
            m_operation = std::make_unique<MethodCall<Self, decltype(method), std::decay_t<Argument>...>>(method);
    }

    const std::vector<Field>& List() const { return m_fields; }
    const std::vector<Annotation>& Annotations() const { return m_annotations; }
    std::unique_ptr<AuthoredCall> TakeOperation() { return std::move(m_operation); }

private:
    template <class Self, class Method, class... Argument>
    class MethodCall final : public AuthoredCall {
    public:
        explicit MethodCall(Method method) : m_method(method) {}

        bool TakesArgument() const override { return sizeof...(Argument) > 0; }
        void ReadArgument([[maybe_unused]] const Reader& reader) override {
            (Codec<Argument>::Read(std::get<Argument>(m_argument), reader), ...);
        }
        void Call(Referable& target) const override {
            (dynamic_cast<Self&>(target).*m_method)(std::get<Argument>(m_argument)...);
        }
        std::unique_ptr<AuthoredCall> Clone([[maybe_unused]] const Remap& remap) const override {
            auto copy = std::make_unique<MethodCall>(m_method);
            (CopyValue(std::get<Argument>(copy->m_argument), std::get<Argument>(m_argument), remap), ...);
            return copy;
        }

    private:
        Method m_method;
        std::tuple<Argument...> m_argument;
    };

    template <class T>
    static constexpr Handling kHandling = {
        [](void* value, const Reader& reader) { Codec<T>::Read(*static_cast<T*>(value), reader); },
        [](const void* value, Writer writer) { WriteValue(*static_cast<const T*>(value), writer); },
        [](void* to, const void* from, const Remap& remap) {
            CopyValue(*static_cast<T*>(to), *static_cast<const T*>(from), remap);
        }};

    std::vector<Field> m_fields;
    std::vector<Annotation> m_annotations;
    std::string_view m_wantedOperation;
    std::unique_ptr<AuthoredCall> m_operation;
};

namespace detail {

void ReadFields(const Fields& fields, const Reader& reader);
void WriteFields(const Fields& fields, Writer writer);
void CopyFields(const Fields& to, const Fields& from, const Remap& remap);

template <class T>
Fields FieldsOf(const T& record) {
    // Describing changes nothing; it only takes the members' addresses.
    Fields fields;
    if constexpr (std::is_base_of_v<Described, T>)
        static_cast<Described&>(const_cast<T&>(record)).Describe(fields);
    else
        const_cast<T&>(record).Describe(fields);
    return fields;
}

template <class T>
concept Record = std::is_base_of_v<Described, T> || requires(T& record, Fields& fields) { record.Describe(fields); };

} // namespace detail

/// Reads, writes and copies a record as a JSON object of its described fields. A type that also has a short form
/// specialises `Codec`, derives it from this and handles the short form in its own `Read`.
template <class T>
struct RecordCodec {
    static void Read(T& value, const Reader& reader) { detail::ReadFields(detail::FieldsOf(value), reader); }
    static void Write(const T& value, Writer writer) { detail::WriteFields(detail::FieldsOf(value), writer); }
    static void Copy(T& to, const T& from, const Remap& remap) {
        detail::CopyFields(detail::FieldsOf(to), detail::FieldsOf(from), remap);
    }
};

template <detail::Record T>
struct Codec<T> : RecordCodec<T> {};

namespace detail {

/// Records held by pointer are copied deeply. One that derives from `Described` carries its class in "$type".
template <class Pointer>
struct PointerCodec {
    using T = typename Pointer::element_type;

    static void Read(Pointer& value, const Reader& reader) {
        value = nullptr;
        if (reader.IsNull())
            return;
        if constexpr (std::is_base_of_v<Described, T>) {
            if (reader.Has(kTypeKey)) {
                value = Downcast(TypeRegistry::CreateRecord(reader));
                if (!value && reader.Context().strict)
                    reader.Fail("\"$type\" does not name a kind of " + Strings::TypeName(typeid(T)));
                if (value)
                    ReadFields(FieldsOf(*value), reader);
                return;
            }
        }
        if constexpr (std::is_default_constructible_v<T>) {
            value = std::make_unique<T>();
            Codec<T>::Read(*value, reader);
        } else {
            reader.Fail("\"$type\" is missing");
        }
    }

    static void Write(const Pointer& value, Writer writer) {
        if (!value)
            return writer.Null();
        if constexpr (std::is_base_of_v<Described, T>) {
            const Described& record = *value;
            if (const TypeInfo* type = TypeRegistry::Find(typeid(record)))
                writer.Member(kTypeKey).String(type->name);
        }
        WriteValue(*value, writer);
    }

    static void Copy(Pointer& to, const Pointer& from, const Remap& remap) {
        to = nullptr;
        if (!from)
            return;
        if constexpr (std::is_base_of_v<Described, T>) {
            const Described& record = *from;
            if (const TypeInfo* type = TypeRegistry::Find(typeid(record)))
                to = Downcast(type->create());
        }
        if constexpr (std::is_default_constructible_v<T>) {
            if (!to)
                to = std::make_unique<T>();
        }
        if (!to)
            throw std::logic_error("A kind of " + Strings::TypeName(typeid(T)) + " lacks REGISTER_TYPE");
        CopyValue(*to, *from, remap);
    }

private:
    static std::unique_ptr<T> Downcast(std::unique_ptr<Described> record) {
        return std::unique_ptr<T>(dynamic_cast<T*>(record.get()) ? dynamic_cast<T*>(record.release()) : nullptr);
    }
};

} // namespace detail

template <class T>
struct Codec<std::shared_ptr<T>> : detail::PointerCodec<std::shared_ptr<T>> {};
template <class T>
struct Codec<std::unique_ptr<T>> : detail::PointerCodec<std::unique_ptr<T>> {};
