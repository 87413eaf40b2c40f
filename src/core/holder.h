#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Puts a manager component on an object of its own that survives scene changes.
template <class T>
Ref<T> CreateHolder(std::string name) {
    const Ref<Object> holder = Object::Create(std::move(name));
    holder->KeepAcrossScenes();
    return holder->AddComponent<T>();
}

} // namespace QuillLib
