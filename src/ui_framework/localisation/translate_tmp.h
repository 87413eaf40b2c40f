#pragma once

#include "engine/scene/component.h"
#include "ui_framework/localisation/i18n.h"

class Text;

inline namespace QuillLib {

/// Keeps the `Text` beside it translated: one key, or a text with elements such as `<i18n="ui_level" args="3">`. While
/// its key is empty it leaves the text alone. An authored key that the table lacks fails the load. Shorthand: `"i18n":
/// "ui_start"`.
class TranslateTMP : public Component {
public:
    /// The key, or the text with its markup.
    const std::string& GetText() const { return m_text; }
    /// For what needs no translation.
    Ref<Text> TextComponent() const;

    void SetKey(const std::string& key);
    template <class... Parameters>
    void SetTextFast(std::string_view key, const Parameters&... parameters) {
        SetTextWith(key, {TextArgument(parameters).text...});
    }
    /// What is outside the elements shows as it is.
    void SetTextComplex(const std::string& text);

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnEnable() override;
    void OnDisable() override;

    void SetTextWith(std::string_view key, const std::vector<std::string>& arguments);
    void Refresh();
    void Display(std::string text);

    std::string m_text = "ui_yes";
    bool m_isComplexText = false;
    bool m_isDirty = true;
};

} // namespace QuillLib
