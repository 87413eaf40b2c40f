/*
 * Draws the debug GUI of the registered handlers, and only while one of them wants to show.
 * OnUpdate adds a caller component to the manager's own object or removes it; the caller's late
 * update opens the BetterGUI frame and calls back into the manager, which lets the handlers draw.
 */
#include "debug/gui/on_gui_manager.h"

#include "core/holder.h"
#include "core/shortcuts.h"
#include "debug/gui/better_gui.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(OnGUIManager, -9990);
REGISTER_COMPONENT(OnGUICaller);

void OnGUICaller::OnLateUpdate() {
    BetterGUI::RunFrame([this] { GetComponent<OnGUIManager>()->OnGUIFromCaller(); });
}

void OnGUIManager::RunOnStart() {
    CreateHolder<OnGUIManager>("OnGUIManager");
}

void OnGUIManager::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
}

void OnGUIManager::RegisterHandler(const Ref<IOnGUIHandler>& handler) {
    m_registeredHandlers.push_back(handler);
}

void OnGUIManager::UnregisterHandler(const Ref<IOnGUIHandler>& handler) {
    if (const auto found = std::ranges::find(m_registeredHandlers, handler); found != m_registeredHandlers.end())
        m_registeredHandlers.erase(found);
}

bool OnGUIManager::ShouldShowAGUI() const {
    return std::ranges::any_of(m_registeredHandlers,
                               [](const auto& handler) { return handler && handler->ShouldShow(); });
}

void OnGUIManager::OnGUIFromCaller() {
    // ShouldShow is asked of each handler again, since one that is willing brings the frame about
    // for all.
    for (const Ref<IOnGUIHandler>& handler : m_registeredHandlers)
        if (handler && handler->ShouldShow())
            handler->OnGUINoAlloc();
}

void OnGUIManager::OnUpdate() {
    const bool wanted = ShouldShowAGUI();
    // The reference doubles as the flag, and is cleared as the caller is destroyed, so a later
    // frame can add a new one.
    if (wanted && !m_spawnedOnGUICaller)
        m_spawnedOnGUICaller = Owner().AddComponent<OnGUICaller>();
    else if (!wanted && m_spawnedOnGUICaller)
        std::exchange(m_spawnedOnGUICaller, nullptr)->DestroyComponent();
}
