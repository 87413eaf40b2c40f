#pragma once

#include "ui_framework/views/ui_behaviour.h"

class Image;

inline namespace QuillLib {

class LevelMapSlot;

/// The page of levels around the current one, with a bar through them and the looks of this world and the next.
class LevelMapUI : public UIBehaviour {
public:
    void RefreshSlots();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override { CreateSlots(); }
    void OnStart() override;
    void OnShow() override { RefreshSlots(); }

    int StartLevel() const;
    Ref<LevelMapSlot> SlotTemplate(int levelIndex) const;
    void CreateSlots();
    void UpdateProgressBar();
    void UpdateThemeWidgets();

    Ref<UIView> m_parentView; ///< Its show animation may be scaling it.
    Ref<LevelMapSlot> m_todoSlotTemplate;
    Ref<LevelMapSlot> m_currentSlotTemplate;
    Ref<LevelMapSlot> m_doneSlotTemplate;
    Ref<Object> m_spacerTemplate;
    Ref<Object> m_slotLayout;
    Ref<Image> m_progressBar;
    Ref<Object> m_currentThemeWidget;
    Ref<Object> m_nextThemeWidget;
    bool m_hasLevelPassed = false; ///< The page is that of the level just passed.

    std::vector<Ref<LevelMapSlot>> m_levelSlots;
};

} // namespace QuillLib
