#pragma once

#include "engine/assets/fields.h"

/// JSON text to and from anything with a `Codec`, for saves and for texts from outside.
namespace Serial {

/// Deeper documents are refused before anything recurses into them.
inline constexpr int kMaxDepth = 64;

/// The source of a save. Another build may have written it, with names that this one lacks: an unknown enumerator then
/// leaves its field at the default, with a warning.
inline constexpr std::string_view kSave = "The save";

void ReadText(std::string_view text, std::string_view source, const std::function<void(const Reader&)>& read);
std::string WriteText(bool pretty, const std::function<void(Writer)>& write);

/// Unknown fields are ignored and missing ones keep their values. Throws `AssetError` for text that is not JSON and for
/// a value of the wrong kind.
template <class T>
void FromJson(std::string_view text, T& value, std::string_view source = "JSON") {
    ReadText(text, source, [&value](const Reader& reader) { Codec<T>::Read(value, reader); });
}

template <class T>
std::string ToJson(const T& value, bool pretty = false) {
    return WriteText(pretty, [&value](Writer writer) { WriteValue(value, writer); });
}

} // namespace Serial
