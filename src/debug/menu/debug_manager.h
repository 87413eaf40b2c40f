#pragma once

#include "debug/gui/on_gui_manager.h"
#include "debug/menu/debug_manager_save_data.h"

#include <map>

inline namespace QuillLib {

class IDebugMenu;

/// The developer's menu. It opens by the key D, by nine taps round the screen's quarters or by its button, and asks
/// for a password once for each save. It also keeps the debug tags: switches that are saved with the game.
class DebugManager : public Component, public IOnGUIHandler {
public:
    static constexpr float MIN_SIZE_FACTOR = 0.9f;
    static constexpr float MAX_SIZE_FACTOR = 1.7f;
    static constexpr const char* kUnlockedTag = "dm_unlocked";

    /// Raised once, when the unlocked menu has made its pages.
    Event<> OnDebugManagerInitialized;

    DebugManager();
    ~DebugManager() override;

    static void RunOnStart();

    void OpenDebugManager() { m_debugManagerOpen = true; }
    /// The open page is still open the next time.
    void CloseDebugManager();

    DebugTags& DebugManagerTag() const { return m_debugManagerSaveData->DebugManagerTag; }
    void SetDebugManagerTag(DebugTags tags) { DebugManagerTag() = std::move(tags); }
    /// `T` is bool or float. A tag of the other type counts as absent.
    template <class T>
    T GetTagOrDefault(const std::string& debugTag, T defaultValue) const {
        const auto tag = DebugManagerTag().find(debugTag);
        const T* value = tag == DebugManagerTag().end() ? nullptr : std::get_if<T>(&tag->second);
        return value ? *value : defaultValue;
    }

    bool ShouldShow() override { return m_debugManagerOpen; }
    void OnGUINoAlloc() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

    void FollowTapSequence(Vec2 tap);
    void DiscoverPages();
    void DrawLock();
    void DrawHeader();
    void DrawZoomButton(const std::string& text, bool enabled, float direction);
    void DrawCloseButton();
    void DrawBody();
    void DrawPageList(const std::vector<IDebugMenu*>& pages);

    std::vector<std::unique_ptr<IDebugMenu>> m_pages;
    std::map<std::string, std::vector<IDebugMenu*>> s_debugMenus;
    std::shared_ptr<DebugManagerSaveData> m_debugManagerSaveData;
    bool m_debugMenusLoaded = false;
    bool m_debugManagerOpen = false;
    std::optional<std::string> m_currentCategory;
    IDebugMenu* m_currentDebugMenu = nullptr;
    std::size_t m_openStep = 0; ///< Taps of the sequence matched so far.
    bool m_locked = true;
    std::string m_password = "?";
};

} // namespace QuillLib
