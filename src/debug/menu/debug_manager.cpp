/*
 * Runs the debug menu, from the gesture that opens it to the page on show. OnStart restores the
 * lock and the size from the saved tags and registers the manager as a GUI handler. Each draw then
 * shows either the password field or a header and a body, and the current category and page decide
 * which of three levels the body is: categories, a category's pages, or one page.
 */
#include "debug/menu/debug_manager.h"

#include "core/holder.h"
#include "core/shortcuts.h"
#include "debug/gui/better_gui.h"
#include "debug/menu/debug_manager_settings.h"
#include "debug/menu/debug_menu.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/input_field.h"
#include "engine/platform/input.h"

REGISTER_COMPONENT(DebugManager, -9900);

namespace {

constexpr const char* kSizeTag = "dm_ui_size";
constexpr float kZoomPerSecond = 0.6f;
constexpr float kSmallButton = 22;
constexpr float kGapBeforeClose = 8;
constexpr float kGapBetweenZooms = 4;

/// Twice round the screen clockwise, from the top left quarter and back to it.
constexpr std::array<glm::ivec2, 9> s_touchCorners{
    {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}}};

// Saved and live values both pass through here, so an out-of-range one is never applied.
void SetSizeFactor(float factor) {
    BetterGUI::UISizeFactor = std::clamp(factor, DebugManager::MIN_SIZE_FACTOR, DebugManager::MAX_SIZE_FACTOR);
}

} // namespace

DebugManager::DebugManager() = default;
DebugManager::~DebugManager() = default;

void DebugManager::RunOnStart() {
    CreateHolder<DebugManager>("DebugManager");
}

void DebugManager::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
    m_debugManagerSaveData = DebugManagerSaveData::Load();
}

void DebugManager::OnStart() {
    // Only the presence of the tag counts, not its value.
    m_locked = !DebugManagerTag().contains(kUnlockedTag);
    SetSizeFactor(GetTagOrDefault(kSizeTag, BetterGUI::UISizeFactor));
    QuillLibCoreShortcuts::Get<OnGUIManager>()->RegisterHandler(this);
}

void DebugManager::OnUpdate() {
    // A full count marks a finished sequence. Taps are no longer followed then, which keeps the
    // index into the corners in range.
    if (m_openStep < s_touchCorners.size() && Input::PointerPressed())
        FollowTapSequence(Input::Touches().front().position);
    if ((Input::KeyPressed(Key::D) && !InputField::IsTyping()) || m_openStep == s_touchCorners.size())
        OpenDebugManager();
}

// Reduces the tap to signs about the centre: on a screen of 1000 by 2000, (100, 1900) gives (-1,
// 1), the first corner. A wrong tap starts over, but at step 1 if it lies in that first corner.
void DebugManager::FollowTapSequence(Vec2 tap) {
    const Vec2 centre = Vec2(Screen::Size()) / 2.0f;
    const glm::ivec2 quarter{tap.x >= centre.x ? 1 : -1, tap.y >= centre.y ? 1 : -1};
    if (quarter == s_touchCorners[m_openStep])
        ++m_openStep;
    else
        m_openStep = quarter == s_touchCorners.front() ? 1 : 0;
}

// Category and page are left as they are; only the tap sequence starts afresh.
void DebugManager::CloseDebugManager() {
    m_debugManagerOpen = false;
    m_openStep = 0;
}

void DebugManager::OnGUINoAlloc() {
    BetterGUI::Panel([this] {
        if (m_locked)
            return DrawLock();
        if (!m_debugMenusLoaded)
            DiscoverPages();
        // Runs on every unlocked draw, but adds the tag only if it is not there yet.
        DebugManagerTag().try_emplace(kUnlockedTag, true);
        DrawHeader();
        BetterGUI::BigSeparator();
        DrawBody();
    });
}

// m_pages owns the pages and the map holds bare pointers to them, so the pages must live as long
// as the map is used. A page appears under each category it names.
void DebugManager::DiscoverPages() {
    m_pages = DebugMenuRegistry::CreateAll();
    for (const auto& page : m_pages)
        for (const std::string& category : page->GetUICategories())
            s_debugMenus[category].push_back(page.get());
    m_debugMenusLoaded = true;
    OnDebugManagerInitialized();
}

void DebugManager::DrawLock() {
    BetterGUI::TextField("Password", m_password, BetterGUI::WidthLeft(kSmallButton), BetterGUI::TextKind::Password);
    BetterGUI::SameLine();
    DrawCloseButton();
    const std::string& password = QuillLibCoreShortcuts::Get<DebugManagerSettings>()->DebugManagerPassword;
    // While the settings hold no password, nothing typed unlocks the menu.
    if (!password.empty() && m_password == password)
        m_locked = false;
}

void DebugManager::DrawHeader() {
    // Chosen before the back button is handled, so on the frame of that press the title is still
    // the old one.
    const std::string title =
        m_currentDebugMenu ? m_currentDebugMenu->GetUIName() : m_currentCategory.value_or("Debug Menu");
    if (m_currentCategory) {
        if (BetterGUI::Button("<##Back", kSmallButton)) {
            // Goes up a single level: from a page to its category, and from there to the list of
            // categories.
            if (m_currentDebugMenu)
                m_currentDebugMenu = nullptr;
            else
                m_currentCategory.reset();
        }
        BetterGUI::SameLine();
    }
    BetterGUI::Title("<b>" + title + ":</b>");
    // Three buttons of 22 and the gaps of 4 and 8 make 78.
    BetterGUI::AlignRight(3 * kSmallButton + kGapBetweenZooms + kGapBeforeClose);
    // Zooming out raises the factor, since a larger reference size makes everything smaller.
    DrawZoomButton("-##ZoomOut", BetterGUI::UISizeFactor < MAX_SIZE_FACTOR, 1);
    BetterGUI::SameLine(kGapBetweenZooms);
    DrawZoomButton("+##ZoomIn", BetterGUI::UISizeFactor > MIN_SIZE_FACTOR, -1);
    BetterGUI::SameLine(kGapBeforeClose);
    DrawCloseButton();
}

void DebugManager::DrawZoomButton(const std::string& text, bool enabled, float direction) {
    BetterGUI::Enabled(enabled, [&] {
        if (!BetterGUI::ColoredRepeatButton(text, DebugColors::GREEN_PIGMENT, kSmallButton))
            return;
        // Unscaled time keeps the speed independent of the game's time scale; half a second of
        // holding changes the factor by 0.3.
        SetSizeFactor(BetterGUI::UISizeFactor + direction * kZoomPerSecond * Time::UnscaledDelta());
        DebugManagerTag()[kSizeTag] = BetterGUI::UISizeFactor;
    });
}

void DebugManager::DrawCloseButton() {
    if (BetterGUI::ColoredButton("X##CloseMenu", DebugColors::RUBY_RED, kSmallButton))
        CloseDebugManager();
}

void DebugManager::DrawBody() {
    // The scope puts the page's name in front of its controls' names.
    if (m_currentDebugMenu)
        return BetterGUI::Scope(m_currentDebugMenu->GetUIName(), [this] { m_currentDebugMenu->OnDebugGUI(); });
    if (m_currentCategory)
        return DrawPageList(s_debugMenus.at(*m_currentCategory));
    // The remaining categories are still drawn after a press, and the page list follows on the
    // next frame.
    for (const auto& [category, pages] : s_debugMenus)
        if (BetterGUI::Button(category, BetterGUI::kFill))
            m_currentCategory = category;
}

// Lays the usable pages out in two columns. Only those listed are counted, so a skipped page
// leaves no hole: if the first is unusable, the second and third share a row.
void DebugManager::DrawPageList(const std::vector<IDebugMenu*>& pages) {
    int listed = 0;
    for (IDebugMenu* page : pages) {
        if (!page->IsMenuUsable())
            continue;
        if (listed++ % 2 == 1)
            BetterGUI::SameLine();
        // A page picks its own colour by also implementing IDebugMenuColored; the others get the
        // default blue.
        const auto* colored = dynamic_cast<const IDebugMenuColored*>(page);
        const Color color = colored ? colored->GetPrimaryColor() : DebugColors::DODGER_BLUE;
        if (BetterGUI::ColoredButton(page->GetUIName(), color, BetterGUI::ColumnWidth(2)))
            m_currentDebugMenu = page;
    }
}
