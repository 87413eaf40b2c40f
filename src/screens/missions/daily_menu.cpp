/*
 * Keeps one tab open at a time, each being a view, a highlight and a title. Showing the menu and
 * the authored tab buttons both go through OpenTab; entering and leaving can each ask for an
 * interstitial under a parameter of its own.
 */
#include "screens/missions/daily_menu.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/common/menu_interstitial.h"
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

void DailyMenu::OnShow() {
    if (Shortcuts::GameParameters().EnableInterstitialOnDailyMenuEnter)
        RequestMenuInterstitial();
    OpenTab(0);
}

void DailyMenu::OnHiding() {
    if (Shortcuts::GameParameters().EnableInterstitialOnDailyMenuExit)
        RequestMenuInterstitial();
}

void DailyMenu::OpenTab(int index) {
    // An index out of range throws here, before any view has changed. A negative one does too, as
    // the cast turns it into a huge number.
    const Tab& opened = m_tabs.at(static_cast<std::size_t>(index));
    for (const Tab& tab : m_tabs) {
        // Tabs are told apart by address, which works because opened refers to an element of
        // m_tabs itself.
        tab.highlight->SetActive(&tab == &opened);
        if (&tab != &opened)
            tab.view->Hide(true);
    }
    opened.view->Show();
    m_title->SetKey(opened.title);
}
