#pragma once

#include "engine/assets/document.h"
#include "engine/assets/fields.h"
#include "engine/scene/object.h"

/// A component at the root of a template that is only loaded when it is first used, for large ones of which a run needs
/// few. It is authored like a `Ref`: "@worlds/one".
template <class T>
class LazyTemplate {
public:
    /// Throws when the template is broken or lacks the component.
    Ref<T> Load() const {
        const Ref<T> component = Assets::Template(m_name)->template GetComponent<T>();
        if (!component)
            throw AssetError(fmt::format("@{} has no {}", m_name, Strings::TypeName(typeid(T))));
        return component;
    }
    T* operator->() const { return Load().Get(); }
    T& operator*() const { return *Load(); }

private:
    friend struct Codec<LazyTemplate>;

    std::string m_name;
};

template <class T>
struct Codec<LazyTemplate<T>> {
    static void Read(LazyTemplate<T>& value, const Reader& reader) {
        const std::string& text = reader.String();
        if (!text.starts_with('@') || !Assets::Locate(Document::TemplateFile(text.substr(1))))
            reader.Fail(fmt::format("there is no template \"{}\"", text));
        value.m_name = text.substr(1);
    }
};
