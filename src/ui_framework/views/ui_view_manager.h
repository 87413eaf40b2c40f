#pragma once

#include "core/settings_asset.h"
#include "engine/base/event.h"

#include <map>

class Scene;

inline namespace QuillLib {

class UIView;

/// What the views have counted, by view name.
struct UIFrameworkSaveData : Described {
    std::map<std::string, int> UIViewShowCount;
    std::map<std::string, int> UIViewHideCount;
    std::map<std::string, float> UIViewDuration; ///< Seconds.

    static std::shared_ptr<UIFrameworkSaveData> Load();
    void Describe(Fields& fields) override;
};

class UIFrameworkSettings : public SettingsAssetSingleton<UIFrameworkSettings> {
public:
    /// Those that are listed, and the named views in the template folder.
    std::vector<Ref<UIView>> UIViewTemplates() const;
    /// Of two templates with one name, the first counts.
    void BakeIntoDictionary(std::map<std::string, Ref<UIView>, std::less<>>& dictionary) const;

private:
    void Describe(Fields& fields) override;

    std::vector<Ref<UIView>> m_uiViewTemplates;
    std::string m_templateFolder;
};

/// Shows, hides and finds views by name; one that is not alive is made from its template. The manager comes with the
/// game scene, after that scene's create hooks and before its start hooks. Until then there are no named views.
class UIViewManager : public Referable {
public:
    /// Raised by screens during which the coin panel must not react (true), and when they go (false).
    static inline Event<bool> DisableCoinPanelInteraction;

    static void RunOnStart();
    static void RunOnStartLate();

    /// Logs an error when there is no such view.
    static Ref<UIView> ShowView(std::string_view viewName, bool instantAction = false);
    /// Does nothing to a view that is not alive.
    static void HideView(std::string_view viewName, bool instantAction = false);
    static void ChangeViewVisibility(std::string_view viewName, bool shouldShow, bool instantAction = false);

    static Ref<UIView> GetView(std::string_view viewName);
    static Ref<UIView> GetGetAliveView(std::string_view viewName);
    /// True when `view` is a template.
    static bool GetAliveViewOrTemplate(std::string_view viewName, Ref<UIView>& view);
    static std::vector<Ref<UIView>> GetAllAliveNamedViews();
    static Ref<UIView> CreateUIViewFromTemplate(const Ref<UIView>& viewTemplate);

    static void RegisterAliveView(const Ref<UIView>& view);
    /// False when the name is not this view's.
    static bool UnregisterAliveView(const Ref<UIView>& view);
    /// Null while there is no manager.
    static std::shared_ptr<UIFrameworkSaveData> SaveData();

private:
    using ViewDictionary = std::map<std::string, Ref<UIView>, std::less<>>;

    static void OnSceneLoaded(Scene& scene);
    static Ref<UIView> Lookup(ViewDictionary UIViewManager::* dictionary, std::string_view viewName);
    void Init();

    std::shared_ptr<UIFrameworkSaveData> m_saveData;
    ViewDictionary m_aliveViewDictionary;
    ViewDictionary m_templateViewDictionary;
};

} // namespace QuillLib
