#include "screens/common/price_tag.h"

#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "ui_framework/widgets/ui_button.h"

REGISTER_COMPONENT(PriceTag);

void PriceTag::Describe(Fields& fields) {
    fields.Required("m_price", m_price);
    fields.Optional("m_provider", m_provider);
    fields.Optional("m_tooDearColor", m_tooDearColor);
}

void PriceTag::OnCreate() {
    m_feedback = (m_provider ? *m_provider : Owner()).GetComponent<IButtonFeedbackProvider>();
}

void PriceTag::OnUpdate() {
    const bool isTooDear = m_feedback->GetFeedback() == UIButton::FeedbackType::FAILURE;
    m_price->SetColor(isTooDear ? m_tooDearColor : Color::White());
}
