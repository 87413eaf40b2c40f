/*
 * Shows one page of levels as a row of slots, and draws the progress bar and theme widgets to
 * match. Slots are made on creation and made anew at each show, since the current level may have
 * moved on. The bar is measured from the slots, so it is updated after them.
 */
#include "ui_framework/level_map/level_map_ui.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect_transform.h"
#include "ui_framework/level_map/level_map_settings.h"
#include "ui_framework/level_map/level_map_slot.h"
#include "ui_framework/themes/theme_handler.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(LevelMapUI);

namespace {

int LevelsOnAPage() {
    return Shortcuts::Get<LevelMapSettings>()->LevelCount;
}

/// False when there is no such level.
bool ShowThemeOf(int levelIndex, const Object& widget) {
    const Ref<BaseLevel> level = Shortcuts::LevelManager().GetLevelForIndex(levelIndex);
    // A level without a theme leaves the handlers as they are, yet still counts as found.
    if (level && level->LevelTheme()) {
        for (const Ref<ThemeHandler>& handler : widget.GetComponentsInChildren<ThemeHandler>())
            handler->SetManualTheme(level->LevelTheme());
    }
    return static_cast<bool>(level);
}

} // namespace

void LevelMapUI::Describe(Fields& fields) {
    fields.Optional("m_parentView", m_parentView);
    fields.Required("m_todoSlotTemplate", m_todoSlotTemplate);
    fields.Required("m_currentSlotTemplate", m_currentSlotTemplate);
    fields.Required("m_doneSlotTemplate", m_doneSlotTemplate);
    fields.Optional("m_spacerTemplate", m_spacerTemplate);
    fields.Required("m_slotLayout", m_slotLayout);
    fields.Optional("m_progressBar", m_progressBar);
    fields.Optional("m_currentThemeWidget", m_currentThemeWidget);
    fields.Optional("m_nextThemeWidget", m_nextThemeWidget);
    fields.Optional("m_hasLevelPassed", m_hasLevelPassed);
}

void LevelMapUI::OnStart() {
    UpdateProgressBar();
    UpdateThemeWidgets();
}

void LevelMapUI::RefreshSlots() {
    // This removes the spacers too, which m_levelSlots does not hold.
    for (const Ref<Object>& child : m_slotLayout->Children())
        child->Destroy();
    m_levelSlots.clear();
    CreateSlots();
    UpdateProgressBar();
    UpdateThemeWidgets();
}

int LevelMapUI::LevelInFocus() const {
    // Once a level is passed the current index is already one further, so stepping back keeps the
    // finished page on show.
    return Shortcuts::LevelManager().CurrentLevelIndex() - (m_hasLevelPassed ? 1 : 0);
}

int LevelMapUI::GetStartLevel() const {
    // Integer division rounds down to the start of a page: with 4 levels on a page, level 6 gives
    // 6 / 4 * 4 = 4.
    return LevelInFocus() / LevelsOnAPage() * LevelsOnAPage();
}

const LevelMapTagSettings* LevelMapUI::TagSettings(int levelIndex) const {
    return Shortcuts::Get<LevelMapSettings>()->ForLevel(levelIndex);
}

Ref<LevelMapSlot> LevelMapUI::InstantiateCorrectSlot(int levelIndex) const {
    return Instantiate(SlotTemplate(levelIndex), m_slotLayout);
}

Ref<LevelMapSlot> LevelMapUI::SlotTemplate(int levelIndex) const {
    // A tag's entry replaces all three of the map's own templates together.
    const LevelMapTagSettings* tag = TagSettings(levelIndex);
    const int current = Shortcuts::LevelManager().CurrentLevelIndex();
    if (levelIndex > current)
        return tag ? tag->TodoSlotTemplate : m_todoSlotTemplate;
    if (levelIndex == current && !m_hasLevelPassed)
        return tag ? tag->CurrentSlotTemplate : m_currentSlotTemplate;
    return tag ? tag->DoneSlotTemplate : m_doneSlotTemplate;
}

void LevelMapUI::CreateSlots() {
    const int start = GetStartLevel();
    for (int level = start; level < start + LevelsOnAPage(); ++level) {
        // Spacers go between slots, so a page of 4 gets 3. Indices past the last level still get a
        // slot, from the map's own templates.
        if (level > start && m_spacerTemplate)
            Instantiate(m_spacerTemplate, m_slotLayout);
        m_levelSlots.push_back(InstantiateCorrectSlot(level));
        m_levelSlots.back()->RefreshSlot(level);
    }
}

void LevelMapUI::UpdateProgressBar() {
    if (!m_progressBar)
        return;
    const auto current = std::ranges::find_if(m_levelSlots, [](const auto& slot) { return slot->IsCurrentLevel(); });
    if (current == m_levelSlots.end()) {
        // After the last level of a page is passed, the current one is on the next page: index 4
        // is not below 0 + 4, so the bar is full.
        if (Shortcuts::LevelManager().CurrentLevelIndex() >= GetStartLevel() + LevelsOnAPage())
            m_progressBar->SetFillAmount(1);
        return;
    }
    // Nothing can be measured in a view that starts its show at a scale of zero.
    Object& view = (m_parentView ? m_parentView : GetUIView())->Owner();
    // Kept so that the show animation finds its scale again once the measuring is done.
    const Vec3 scale = view.LocalScale();
    view.SetLocalScale(1);
    // The slots may be new, so their positions count only after the layout has run, and at full
    // scale.
    Layouts::RebuildNow(*m_slotLayout);
    const Rect bar = RectTransform::Of(m_progressBar->Owner()).LocalRect();
    // The slot's position is brought into the bar's own space, where its edges are given. For a
    // bar from -200 to 200, a slot at 100 fills 0.75.
    const float x = m_progressBar->Owner().InverseTransformPoint((*current)->Position()).x;
    m_progressBar->SetFillAmount(Math::InverseLerp(bar.min.x, bar.max.x, x));
    view.SetLocalScale(scale);
}

void LevelMapUI::UpdateThemeWidgets() {
    // When this page's first level does not exist, the next widget is left alone as well.
    if (m_currentThemeWidget && !ShowThemeOf(GetStartLevel(), *m_currentThemeWidget))
        return;
    if (m_nextThemeWidget)
        ShowThemeOf(GetStartLevel() + LevelsOnAPage(), *m_nextThemeWidget);
}
