#include "ui_framework/views/ui_view_manager.h"

#include "core/save/save_slot_data.h"
#include "core/util/application_helper.h"
#include "engine/assets/document.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_name.h"

void Codec<UIViewName>::Read(UIViewName& value, const Reader& reader) {
    value.Name = reader.As<std::string>();
}

inline namespace QuillLib {

REGISTER_TYPE(UIFrameworkSaveData);
REGISTER_SETTINGS(UIFrameworkSettings, "ui_framework");

std::shared_ptr<UIFrameworkSaveData> UIFrameworkSaveData::Load() {
    return LoadModuleRecord<UIFrameworkSaveData>();
}

void UIFrameworkSaveData::Describe(Fields& fields) {
    fields.Optional("UIViewShowCount", UIViewShowCount);
    fields.Optional("UIViewHideCount", UIViewHideCount);
    fields.Optional("UIViewDuration", UIViewDuration);
}

void UIFrameworkSettings::Describe(Fields& fields) {
    fields.Optional("m_uiViewTemplates", m_uiViewTemplates);
    fields.Optional("m_templateFolder", m_templateFolder);
}

std::vector<Ref<UIView>> UIFrameworkSettings::UIViewTemplates() const {
    auto templates = m_uiViewTemplates;
    if (!m_templateFolder.empty()) {
        for (const std::string& name : Assets::List(m_templateFolder)) {
            if (const std::string path = m_templateFolder + "/" + name; !Document::IsPartial(path + ".json"))
                templates.push_back(Assets::Template(path)->GetComponent<UIView>());
        }
    }
    std::erase_if(templates, [](const Ref<UIView>& view) { return !view || view->IsNameless(); });
    return templates;
}

void UIFrameworkSettings::BakeIntoDictionary(std::map<std::string, Ref<UIView>, std::less<>>& dictionary) const {
    for (const Ref<UIView>& view : UIViewTemplates())
        dictionary.emplace(view->Name(), view);
}

void UIViewManager::RunOnStart() {
    Scenes::OnLoaded().Remove(&UIViewManager::OnSceneLoaded);
    Scenes::OnLoaded().Add(&UIViewManager::OnSceneLoaded);
}

void UIViewManager::RunOnStartLate() {
    for (const Ref<Scene>& scene : Scenes::Loaded())
        OnSceneLoaded(*scene);
}

void UIViewManager::OnSceneLoaded(Scene& scene) {
    if (!Singleton<UIViewManager>::Exists() && Strings::Contains(scene.Name(), "MainScene"))
        CreateForRun<UIViewManager>()->Init();
}

void UIViewManager::Init() {
    QuillLibCoreShortcuts::InitSingleton(this);
    m_saveData = UIFrameworkSaveData::Load();
    QuillLibCoreShortcuts::Get<UIFrameworkSettings>()->BakeIntoDictionary(m_templateViewDictionary);
    for (const auto& [name, view] : m_templateViewDictionary) {
        // An earlier view may have asked for this one as it was created.
        if (view->AutoCreateOnStart() && !GetGetAliveView(name))
            CreateUIViewFromTemplate(view);
    }
}

Ref<UIView> UIViewManager::ShowView(std::string_view viewName, bool instantAction) {
    const Ref<UIView> view = GetView(viewName);
    if (view)
        view->Show(instantAction);
    else
        Log::Error("Trying to show a view which does not exists: {}!", viewName);
    return view;
}

void UIViewManager::HideView(std::string_view viewName, bool instantAction) {
    if (const Ref<UIView> view = GetGetAliveView(viewName))
        view->Hide(instantAction);
}

void UIViewManager::ChangeViewVisibility(std::string_view viewName, bool shouldShow, bool instantAction) {
    if (shouldShow)
        ShowView(viewName, instantAction);
    else
        HideView(viewName, instantAction);
}

Ref<UIView> UIViewManager::GetView(std::string_view viewName) {
    Ref<UIView> view;
    if (!GetAliveViewOrTemplate(viewName, view))
        return view;
    return ApplicationHelper::IsQuitting() ? nullptr : CreateUIViewFromTemplate(view);
}

Ref<UIView> UIViewManager::GetGetAliveView(std::string_view viewName) {
    const Ref<UIView> view = Lookup(&UIViewManager::m_aliveViewDictionary, viewName);
    return view && !view->Owner().IsDestroyed() ? view : nullptr;
}

bool UIViewManager::GetAliveViewOrTemplate(std::string_view viewName, Ref<UIView>& view) {
    view = GetGetAliveView(viewName);
    if (view)
        return false;
    view = Lookup(&UIViewManager::m_templateViewDictionary, viewName);
    return view != nullptr;
}

std::vector<Ref<UIView>> UIViewManager::GetAllAliveNamedViews() {
    std::vector<Ref<UIView>> views;
    if (const auto manager = Singleton<UIViewManager>::Instance()) {
        for (const auto& [name, view] : manager->m_aliveViewDictionary)
            views.push_back(view);
    }
    return views;
}

Ref<UIView> UIViewManager::CreateUIViewFromTemplate(const Ref<UIView>& viewTemplate) {
    return Instantiate(viewTemplate);
}

void UIViewManager::RegisterAliveView(const Ref<UIView>& view) {
    if (GetGetAliveView(view->Name()))
        Log::Warning("Duplicate view name found: {}!", view->Name());
    else
        Singleton<UIViewManager>::Instance()->m_aliveViewDictionary[view->Name()] = view;
}

bool UIViewManager::UnregisterAliveView(const Ref<UIView>& view) {
    return Lookup(&UIViewManager::m_aliveViewDictionary, view->Name()) == view &&
           Singleton<UIViewManager>::Instance()->m_aliveViewDictionary.erase(view->Name()) > 0;
}

std::shared_ptr<UIFrameworkSaveData> UIViewManager::SaveData() {
    const auto manager = Singleton<UIViewManager>::Instance();
    return manager ? manager->m_saveData : nullptr;
}

Ref<UIView> UIViewManager::Lookup(ViewDictionary UIViewManager::* dictionary, std::string_view viewName) {
    const auto manager = Singleton<UIViewManager>::Instance();
    if (!manager)
        return nullptr;
    const ViewDictionary& views = (*manager).*dictionary;
    const auto found = views.find(viewName);
    return found == views.end() ? nullptr : found->second;
}

} // namespace QuillLib
