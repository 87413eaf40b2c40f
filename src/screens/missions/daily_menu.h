#pragma once

#include "ui_framework/views/ui_behaviour.h"

inline namespace QuillLib {
class TranslateTMP;
}

/// The frame round the missions, the achievements and the calendar. It always opens on the first of its tabs.
class DailyMenu : public UIBehaviour {
public:
    void OpenTab(int index);

private:
    struct Tab {
        Ref<UIView> view;
        Ref<Object> highlight; ///< On its button.
        std::string title;     ///< A translation key.

        void Describe(Fields& fields);
    };

    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnHiding() override;

    std::vector<Tab> m_tabs;
    Ref<TranslateTMP> m_title;
};
