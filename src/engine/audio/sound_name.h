#pragma once

#include <string>
#include <string_view>

class Reader;
class Writer;
template <class T>
struct Codec;

/// An authored field that names a sound group. Loading fails on a name that no bank has; an empty name is silence.
class SoundName {
public:
    SoundName() = default;
    SoundName(std::string name) : m_name(std::move(name)) {}
    SoundName(const char* name) : m_name(name) {}

    const std::string& Text() const { return m_name; }
    bool IsEmpty() const { return m_name.empty(); }
    bool operator==(const SoundName&) const = default;

private:
    std::string m_name;
};

template <>
struct Codec<SoundName> {
    static void Read(SoundName& value, const Reader& reader);
    static void Write(const SoundName& value, Writer writer);
};
