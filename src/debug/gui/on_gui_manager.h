#pragma once

#include "core/on_gui_handler.h"
#include "engine/scene/component.h"

#include <vector>

inline namespace QuillLib {

/// Runs a frame of the debug GUI for the manager on its object. It exists only while there is something to draw.
class OnGUICaller : public Component {
private:
    void OnLateUpdate() override;
};

/// Collects everything that draws with the debug GUI. While none of it wants to show, the GUI does not run at all.
class OnGUIManager : public Component {
public:
    static void RunOnStart();

    /// Handlers draw in the order of their registration. Neither call may be made from a handler's drawing.
    void RegisterHandler(const Ref<IOnGUIHandler>& handler);
    void UnregisterHandler(const Ref<IOnGUIHandler>& handler);

    bool ShouldShowAGUI() const;
    void OnGUIFromCaller();

private:
    void OnCreate() override;
    void OnUpdate() override;

    std::vector<Ref<IOnGUIHandler>> m_registeredHandlers;
    Ref<OnGUICaller> m_spawnedOnGUICaller;
};

} // namespace QuillLib
