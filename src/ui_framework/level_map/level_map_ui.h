#pragma once

#include "ui_framework/views/ui_behaviour.h"

class Image;

inline namespace QuillLib {

class LevelMapSlot;
struct LevelMapTagSettings;

/// The page of levels around the current one, with a bar through them and the looks of this world and the next.
class LevelMapUI : public UIBehaviour {
public:
    virtual void RefreshSlots();
    /// The index of the first level shown.
    virtual int GetStartLevel() const;
    Ref<LevelMapSlot> InstantiateCorrectSlot(int levelIndex) const;
    void UpdateThemeWidgets();

protected:
    void Describe(Fields& fields) override;
    void OnStart() override;

    /// The level to play, or the one just passed.
    int LevelInFocus() const;
    /// Null for a level that takes the map's own templates.
    virtual const LevelMapTagSettings* TagSettings(int levelIndex) const;

private:
    void OnCreate() override { CreateSlots(); }
    void OnShow() override { RefreshSlots(); }

    Ref<LevelMapSlot> SlotTemplate(int levelIndex) const;
    void CreateSlots();
    void UpdateProgressBar();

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
