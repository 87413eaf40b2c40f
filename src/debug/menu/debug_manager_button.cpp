/*
 * Ties a button to the unlocked state of the debug menu. On start it hooks up the click, takes its
 * first visibility from the saved tag, then waits for the manager's event in case the unlock comes
 * later in the run.
 */
#include "core/shortcuts.h"
#include "debug/menu/debug_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"

inline namespace QuillLib {

/// A button of the game's interface that opens the debug menu. It shows only once the menu has been unlocked.
class DebugManagerButton : public Component {
public:
    // The object stays active and only its parts are switched. The child and the image may be
    // absent; the button may not.
    void SetButtonVisibility(bool active) {
        if (Owner().ChildCount() > 0)
            Owner().Child(0)->SetActive(active);
        if (const Ref<Image> image = GetComponent<Image>())
            image->SetEnabled(active);
        m_button->SetEnabled(active);
    }

    void OnClick() { QuillLibCoreShortcuts::Get<DebugManager>()->OpenDebugManager(); }

private:
    void Describe(Fields& fields) override { fields.Required("m_button", m_button); }

    void OnStart() override {
        const Ref<DebugManager> manager = QuillLibCoreShortcuts::Get<DebugManager>();
        m_button->OnClick.Add(this, &DebugManagerButton::OnClick);
        // Only the presence of the tag counts, so one that holds false shows the button too.
        SetButtonVisibility(manager->DebugManagerTag().contains(DebugManager::kUnlockedTag));
        manager->OnDebugManagerInitialized.Add(this, [this] { SetButtonVisibility(true); });
    }

    Ref<Button> m_button;
};

} // namespace QuillLib

REGISTER_COMPONENT(DebugManagerButton);
