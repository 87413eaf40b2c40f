#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class Text;

inline namespace QuillLib {
class IButtonFeedbackProvider;
} // namespace QuillLib

/// A button's price, which is red for as long as the button would refuse a tap.
class PriceTag : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    Ref<Text> m_price;
    Ref<Object> m_provider; ///< Knows whether the button would; its own object by default.
    Color m_tooDearColor = Color::Named("#ff8a7c");
    Ref<IButtonFeedbackProvider> m_feedback;
};
