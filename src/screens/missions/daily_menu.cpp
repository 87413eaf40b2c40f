#include "screens/missions/daily_menu.h"

#include "engine/assets/fields.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(DailyMenu);

void DailyMenu::Tab::Describe(Fields& fields) {
    fields.Required("view", view);
    fields.Required("highlight", highlight);
    fields.Required("title", title);
}

void DailyMenu::Describe(Fields& fields) {
    fields.Required("m_tabs", m_tabs);
    fields.Required("m_title", m_title);
    fields.Operation("OpenTab", this, &DailyMenu::OpenTab);
}

void DailyMenu::OpenTab(int index) {
    const Tab& opened = m_tabs.at(static_cast<std::size_t>(index));
    for (const Tab& tab : m_tabs) {
        tab.highlight->SetActive(&tab == &opened);
        if (&tab != &opened)
            tab.view->Hide(true);
    }
    opened.view->Show();
    m_title->SetKey(opened.title);
}
