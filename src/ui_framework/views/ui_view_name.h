#pragma once

#include <string>

class Reader;
template <class T>
struct Codec;

inline namespace QuillLib {

/// An authored field that holds the name of a view.
struct UIViewName {
    std::string Name;

    operator const std::string&() const { return Name; }
    operator std::string_view() const { return Name; }
};

} // namespace QuillLib

template <>
struct Codec<UIViewName> {
    static void Read(UIViewName& value, const Reader& reader);
};
