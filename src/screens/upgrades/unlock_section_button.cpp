#include "screens/upgrades/unlock_section_button.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "ui_framework/views/ui_view.h"
#include "world/base/section.h"

REGISTER_COMPONENT(UnlockSectionButton);

void UnlockSectionButton::OnClaim() {
    if (const Ref<Section> section = Section::Find(m_sectionId)) {
        GetUIView()->Hide();
        section->UnlockSection();
    }
}

void UnlockSectionButton::Describe(Fields& fields) {
    fields.Operation("OnClaim", this, &UnlockSectionButton::OnClaim);
}

void UnlockSectionButton::VisibleUpdate() {
    const Ref<Section> section = Section::Find(m_sectionId);
    const bool isOnOffer = section && !section->Unlocked &&
                           static_cast<float>(section->CoinSpent) / static_cast<float>(section->Cost()) <
                               Shortcuts::GameParameters().SectionRVUnlockMaxPercent.Value();
    if (!isOnOffer && !GetUIView()->IsHiding())
        GetUIView()->Hide();
}
