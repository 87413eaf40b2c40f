#include "engine/scene/authored_event.h"

#include "engine/assets/fields.h"
#include "engine/base/log.h"

#include <nlohmann/json.hpp>

namespace {

struct CallText {
    std::optional<std::string_view> path;
    std::string_view type;
    std::string_view operation;
    std::optional<nlohmann::ordered_json> argument;
};

nlohmann::ordered_json ParseArgument(std::string_view text) {
    auto argument = nlohmann::ordered_json::parse(text, nullptr, false);
    return argument.is_discarded() ? nlohmann::ordered_json(text) : argument;
}

CallText ParseCall(const Reader& reader) {
    CallText call;
    std::string_view text = reader.String();
    if (const auto open = text.find('('); open != text.npos && text.ends_with(')')) {
        if (open + 2 < text.size())
            call.argument.emplace(ParseArgument(text.substr(open + 1, text.size() - open - 2)));
        text = text.substr(0, open);
    }
    if (const auto colon = text.rfind(':'); colon != text.npos) {
        call.path = text.substr(0, colon);
        text.remove_prefix(colon + 1);
    }
    const auto dot = text.find('.');
    if (dot == text.npos)
        reader.Fail("expected \"Class.Operation\"");
    call.type = text.substr(0, dot);
    call.operation = text.substr(dot + 1);
    return call;
}

Referable* FindTarget(Object& from, const CallText& call) {
    Ref<Object> object = call.path ? from.Find(*call.path) : Ref(&from);
    if (call.type == "Object")
        return object.Get();
    for (; object; object = call.path ? nullptr : object->Parent()) {
        for (const auto& owned : object->Components()) {
            Component& component = *owned;
            if (const TypeInfo* type = TypeRegistry::Find(typeid(component)); type && type->name == call.type)
                return &component;
        }
    }
    return nullptr;
}

std::unique_ptr<AuthoredCall> FindOperation(Referable& target, std::string_view name) {
    Fields fields(name);
    if (auto* object = dynamic_cast<Object*>(&target)) {
        fields.Operation("SetActive", object, &Object::SetActive);
        fields.Operation("Destroy", object, &Object::Destroy);
    } else {
        auto& component = dynamic_cast<Component&>(target);
        fields.Operation("SetEnabled", &component, &Component::SetEnabled);
        static_cast<Described&>(component).Describe(fields);
    }
    return fields.TakeOperation();
}

} // namespace

void AuthoredEvent::operator()() const {
    for (const Binding& binding : m_bindings) {
        if (binding.target)
            binding.call->Call(*binding.target);
    }
    Event::operator()();
}

void BoolEvent::operator()(bool state) const {
    (state ? m_onTrue : m_onFalse)();
    Event::operator()(state);
}

void AuthoredEvent::Read(const Reader& reader, std::optional<bool> state) {
    const auto bind = [this, state](const Reader& entry) {
        if (entry.IsNull() || entry.String().empty())
            return;
        CallText text = ParseCall(entry);
        Referable* target = entry.Context().object ? FindTarget(*entry.Context().object, text) : nullptr;
        if (!target)
            entry.Fail(fmt::format("found no target for \"{}\"", entry.String()));
        auto call = FindOperation(*target, text.operation);
        if (!call)
            entry.Fail(fmt::format("{} has no operation {}", text.type, text.operation));
        if (!text.argument && state && call->TakesArgument())
            text.argument.emplace(*state);
        if (call->TakesArgument() != text.argument.has_value())
            entry.Fail(fmt::format("{} takes {} argument", text.operation, text.argument ? "no" : "an"));
        if (text.argument)
            call->ReadArgument(Reader(*text.argument, entry.Context()).Labelled(entry.String()));
        m_bindings.push_back({target, std::move(call)});
    };

    m_bindings.clear();
    if (!reader.IsArray())
        return bind(reader);
    for (std::size_t i = 0; i < reader.Size(); ++i)
        bind(reader.At(i));
}

void Codec<AuthoredEvent>::Copy(AuthoredEvent& to, const AuthoredEvent& from, const Remap& remap) {
    to.m_bindings.clear();
    for (const auto& binding : from.m_bindings)
        to.m_bindings.push_back({remap(binding.target), binding.call->Clone(remap)});
}

void Codec<BoolEvent>::Read(BoolEvent& event, const Reader& reader) {
    event.m_onTrue.Read(reader, true);
    event.m_onFalse.Read(reader, false);
}

void Codec<BoolEvent>::Copy(BoolEvent& to, const BoolEvent& from, const Remap& remap) {
    Codec<AuthoredEvent>::Copy(to.m_onTrue, from.m_onTrue, remap);
    Codec<AuthoredEvent>::Copy(to.m_onFalse, from.m_onFalse, remap);
}
