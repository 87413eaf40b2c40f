#pragma once

#include "engine/assets/serial.h"

inline namespace QuillLib {

/// Arrays in JSON texts of the form `{"Items": [...]}`.
class JsonUtilityArrays {
public:
    /// Throws `AssetError` for invalid text.
    template <class T>
    static std::vector<T> FromJson(std::string_view json) {
        Wrapper<T> wrapper;
        Serial::FromJson(json, wrapper);
        return std::move(wrapper.Items);
    }

    template <class T>
    static std::string ToJson(const std::vector<T>& array, bool prettyPrint = false) {
        return Serial::ToJson(Wrapper<T>{array}, prettyPrint);
    }

private:
    template <class T>
    struct Wrapper {
        std::vector<T> Items;

        void Describe(Fields& fields) { fields.Optional("Items", Items); }
    };
};

} // namespace QuillLib
