/*
 * Drives the pages that stand in for real ads. A full-screen page ends through End, which destroys
 * it and raises Closed or FailedToShow; the rewarded page first plays a pretended video and stores
 * the reward before closing. The banner strip stays until its owner removes it, and lays itself
 * out again when the screen size changes.
 */
#include "services/sdk_ads/dummy/dummy_ad_pages.h"

#include <charconv>

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"

namespace Dasko::Sdk::Ads::Dummy {
namespace {

/// What the notch and the system bars cover, in the canvas's units.
Insets SafeInsets(const Canvas& canvas) {
    // The safe area is measured from the bottom left. On a screen 2400 high, with safe y 60,
    // height 2240 and scale 2, the bottom inset is 30 and the top one (2400 - 60 - 2240) / 2 = 50.
    // A scale of 0 counts as 1 to avoid dividing by it.
    const PixelRect safe = Screen::SafeArea();
    const float scale = canvas.ScaleFactor() > 0 ? canvas.ScaleFactor() : 1;
    const auto units = [scale](int pixels) { return static_cast<float>(pixels) / scale; };
    return {.left = units(safe.x),
            .top = units(Screen::Height() - safe.y - safe.height),
            .right = units(Screen::Width() - safe.x - safe.width),
            .bottom = units(safe.y)};
}

} // namespace

REGISTER_COMPONENT(DummyInterstitialAd);
REGISTER_COMPONENT(DummyRewardedAd);
REGISTER_COMPONENT(DummyBannerAd);

Object& DummyAdDocument::Element(std::string_view name) const {
    const Ref<Object> element = Owner().FindDescendant(name);
    if (!element)
        throw std::logic_error(fmt::format("{} has no element \"{}\"", Owner().Name(), name));
    return *element;
}

void DummyAdDocument::SetText(std::string_view element, std::string text) const {
    Element(element).GetComponentInChildren<Text>()->SetText(std::move(text));
}

void DummyAdDocument::OnClicked(std::string_view button, Delegate<> listener) const {
    Element(button).GetComponent<Button>()->OnClick.Add(std::move(listener));
}

void DummyFullScreenAd::OnCreate() {
    OnClicked("close-button", {this, [this] { End(Closed); }});
    OnClicked("fail-to-show-button", {this, [this] { End(FailedToShow); }});
    // The flag is read only here, so changing it does not affect a page that is already open.
    Element("details").SetActive(AreDetailsShown);
}

void DummyFullScreenAd::OnStart() {
    const Insets insets = SafeInsets(*GetComponent<Canvas>());
    // The right and top offsets are negative because they pull those edges inwards.
    RectTransform::Of(Element("page")).SetOffsets({insets.left, insets.bottom}, {-insets.right, -insets.top});
}

void DummyFullScreenAd::SetAdInfo(IAdInfo info) {
    m_adInfo = std::move(info);
    SetText("placement-name-field", m_adInfo.PlacementName);
    SetText("ad-unit-id-field", m_adInfo.AdUnitId);
}

// Only the first outcome counts. The page is destroyed before the event is raised, so a second
// click, or a listener that leads back here, finds it destroyed and does nothing.
void DummyFullScreenAd::End(const Event<>& outcome) {
    if (Owner().IsDestroyed())
        return;
    Owner().Destroy();
    outcome();
}

void DummyRewardedAd::Describe(Fields& fields) {
    fields.Optional("m_videoSeconds", m_videoSeconds);
    fields.Optional("m_onVideoEnded", m_onVideoEnded);
}

void DummyRewardedAd::OnCreate() {
    // The base must run too, as it connects the close and fail buttons.
    DummyFullScreenAd::OnCreate();
    OnClicked("grant-reward-button", {this, &DummyRewardedAd::GrantReward});
    StartRoutine(PlayVideo());
}

Routine DummyRewardedAd::PlayVideo() {
    const Ref<Image> progress = Element("video-progress").GetComponent<Image>();
    // Unscaled time keeps the video running while the game is paused. After 1.2 of 3 seconds the
    // bar stands at 0.4 and the countdown shows 2, as 1.8 is rounded up. A length of 0 skips the
    // loop, and with it the division.
    for (float played = 0; played < m_videoSeconds; played += Time::UnscaledDelta()) {
        progress->SetFillAmount(played / m_videoSeconds);
        SetText("countdown", std::to_string(Math::CeilToInt(m_videoSeconds - played)));
        co_await NextFrame();
    }
    progress->SetFillAmount(1);
    m_onVideoEnded();
}

void DummyRewardedAd::GrantReward() {
    const auto text = [this](std::string_view field) {
        return Element(field).GetComponentInChildren<Text>()->GetText();
    };
    const std::string digits = text("amount-field");
    int amount = 0;
    // Text that does not start with a number, or one too large for an int, leaves the amount at 0;
    // "12x" gives 12.
    std::from_chars(digits.data(), digits.data() + digits.size(), amount);
    // The reward must be stored before End, because listeners of Closed read it. The plain close
    // button leaves it empty.
    m_reward = {text("reward-name-field"), amount, AdInfo().PlacementName};
    End(Closed);
}

void DummyBannerAd::OnCreate() {
    OnClicked("banner", {this, [this] { BannerClicked(); }});
}

void DummyBannerAd::OnUpdate() {
    // The stored size starts at zero, so a strip that was never styled gets the default style on
    // its first update.
    if (Screen::Size() != m_styledScreenSize)
        SetBannerStyle(m_currentBannerStyle);
}

void DummyBannerAd::SetBannerStyle(const IReadOnlyBannerStyle& style) {
    const bool atTop = style.Position == BannerPosition::Top;
    // Checked before anything is stored, so a bad position leaves the current style as it was.
    if (!atTop && style.Position != BannerPosition::Bottom)
        throw std::out_of_range("A banner's position is Top or Bottom");
    m_currentBannerStyle = style;
    m_styledScreenSize = Screen::Size();

    // Only the screen edge that the strip touches needs padding; the side facing the middle of the
    // screen gets none.
    Insets padding = SafeInsets(*GetComponent<Canvas>());
    (atTop ? padding.bottom : padding.top) = 0;
    Object& container = Element("banner-container");
    Object& background = Element("banner-background");
    container.GetComponent<LayoutGroup>()->SetAlignment({0.5f, atTop ? 1 : 0});
    background.GetComponent<LayoutGroup>()->SetPadding(padding);
    background.GetComponent<Image>()->SetColor(style.BackgroundColor);
    // Rebuilding at once lets GetAdRect report the new place without waiting for a later layout
    // pass.
    Layouts::RebuildNow(container);
}

void DummyBannerAd::SetVisible(bool visible) {
    GetComponent<Canvas>()->SetEnabled(visible);
}

PixelRect DummyBannerAd::GetAdRect() const {
    if (!GetComponent<Canvas>()->IsVisible())
        return {};
    const Rect rect = RectTransform::Of(Element("banner")).ScreenRect();
    return {Math::RoundToInt(rect.min.x), Math::RoundToInt(rect.min.y), Math::RoundToInt(rect.Width()),
            Math::RoundToInt(rect.Height())};
}

} // namespace Dasko::Sdk::Ads::Dummy
