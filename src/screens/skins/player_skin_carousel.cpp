#include "screens/skins/player_skin_carousel.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/behaviour_ext.h"
#include "economy/products/product_holdings.h"
#include "economy/skins/player_skin.h"
#include "economy/skins/player_skin_reference.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "engine/platform/input.h"
#include "screens/common/player_appearance_replicator.h"
#include "screens/shop/currency_rv_popups.h"
#include "screens/shop/pack_offers.h"
#include "screens/shop/shop_payments.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(UnlockPlayerSkinButton);
REGISTER_COMPONENT(PlayerSkinCarousel);
REGISTER_COMPONENT(ShopSkinAnimatorTriggerer);

using enum EPlayerSkinType;

namespace {

constexpr std::string_view kUnselected = "Unselected";
constexpr Color TransparentColor{1, 1, 1, 0};

// Canvas units.
constexpr float kFigureSpacing = 514;
constexpr float kFeetY = -130;
constexpr float kRestingSpeed = 250;

// Shares of the view's width, from its middle.
constexpr float kReach = 0.4f;
constexpr float kFullSizeReach = 0.15f;

constexpr float kSmallestShare = 0.3f;
constexpr float kLeftmostTurn = 220;
constexpr float kRightmostTurn = 140;
constexpr float kSnapRate = 6;

// Real seconds.
constexpr float kFadeSeconds = 0.2f;
constexpr float kMoveSeconds = 0.3f;
constexpr float kScaleSeconds = 0.3f;

bool IsHero(EPlayerSkinType skin) {
    return PlayerSkin::GetSkinCategory(skin) == EPlayerSkinCategory::MESH;
}

bool IsUnlocked(EPlayerSkinType skin) {
    return Shortcuts::SaveData().PlayerSkinData[skin].Unlocked;
}

int Percent(float multiplier) {
    return Math::RoundToInt((multiplier - 1) * 100);
}

/// False for a skin without a bonus.
bool WriteBonus(TranslateTMP& text, EPlayerSkinType skin) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const auto write = [&](std::string_view key, auto... amounts) {
        text.SetTextFast(key, amounts...);
        return true;
    };
    switch (skin) {
    case CYBORG:
    case KNIGHT:
        return write("ui_skin_bonus_cyborg", parameters.CyborgSkinAdditionalHealth.Value());
    case PIRATE:
    case AGENT:
        return write("ui_skin_bonus_pirate", Percent(parameters.PirateSkinCoinMultiplier));
    case RAMBO:
    case WIZARD:
    case SUPER_HERO:
        return write("ui_skin_bonus_soldier", Percent(parameters.SoldierSkinDamageMultiplier));
    case FUTURISTIC_FEMALE:
    case ALIEN:
        return write("ui_skin_bonus_futuristic_female", Percent(parameters.FuturisticFemaleSkinSpeedMultiplier));
    case NINJA:
    case MONKEY:
        return write("ui_skin_bonus_ninja", Percent(parameters.NinjaSkinFireRateMultiplier));
    case VIP:
        return write("ui_skin_bonus_vip", Percent(parameters.VIPSkinDamageMultiplier),
                     Percent(parameters.VIPSkinFireRateMultiplier));
    default:
        return false;
    }
}

} // namespace

void UnlockPlayerSkinButton::Describe(Fields& fields) {
    fields.Required("m_costText", m_costText);
    fields.Operation("OnClick", this, &UnlockPlayerSkinButton::OnClick);
}

void UnlockPlayerSkinButton::Setup(EPlayerSkinType playerSkinType) {
    m_playerSkinType = playerSkinType;
    m_cost = Shortcuts::GameParameters().PremiumPlayerSkinCost;
    m_costText->SetText(std::to_string(m_cost));
}

UIButton::FeedbackType UnlockPlayerSkinButton::GetFeedback() {
    return UIButton::FeedbackFor(ShopPayments::CanAffordGems(m_cost));
}

void UnlockPlayerSkinButton::OnClick() {
    if (GetFeedback() == UIButton::FeedbackType::FAILURE)
        return Shortcuts::Get<GemsRVPopup>()->Show();
    ShopPayments::TakeGems(m_cost);
    Shortcuts::Get<PlayerSkin>()->ApplySkin(m_playerSkinType);
    ShopPayments::ReportGemsSpent(m_cost, Strings::ToLower(EnumName(m_playerSkinType)), "unlockSkin");
}

std::string_view PlayerSkinCarousel::GetAnimProperty(EPlayerSkinType skinType) {
    switch (skinType) {
    case DEFAULT:
        return "Default";
    case CYBORG:
    case WIZARD:
        return "Cyborg";
    case PIRATE:
    case MONKEY:
    case AGENT:
        return "Pirate";
    case RAMBO:
    case KNIGHT:
    case SURVIVOR_DAD:
    case MILITARY_CHARACTER:
        return "Rambo";
    case FUTURISTIC_FEMALE:
        return "FuturisticFemale";
    case NINJA:
    case ALIEN:
        return "Ninja";
    case VIP:
    case SUPER_HERO:
        return "VIP";
    default:
        Log::Warning("Player Skin menu animation doesn't exist for {}", EnumName(skinType));
        return kUnselected;
    }
}

void PlayerSkinCarousel::Describe(Fields& fields) {
    fields.Required("m_skinHolder", m_skinHolder);
    fields.Required("m_scrollRect", m_scrollRect);
    fields.Required("m_playerSkinPlaceholderTemplate", m_playerSkinPlaceholderTemplate);
    fields.Required("m_podiumTemplate", m_podiumTemplate);
    fields.Required("m_backgroundColor", m_backgroundColor);
    fields.Required("m_unlockPlayerSkinButton", m_unlockPlayerSkinButton);
    fields.Required("m_vipButton", m_vipButton);
    fields.Required("m_nameText", m_nameText);
    fields.Required("m_bonusSkinText", m_bonusSkinText);
    fields.Operation("OnArrowClicked", this, &PlayerSkinCarousel::OnArrowClicked);
    fields.Operation("OpenVip", this, &PlayerSkinCarousel::OpenVip);
}

void PlayerSkinCarousel::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void PlayerSkinCarousel::OnStart() {
    Shortcuts::Get<InventoryTab>()->OnTabChange.Add(this, &PlayerSkinCarousel::OnTabChanged);
}

void PlayerSkinCarousel::Init() {
    const EPlayerSkinType worn = Shortcuts::SaveData().CurrentPlayerSkin;
    m_lastColorSkinSelected = IsHero(worn) ? DEFAULT : worn;
    AddFigure(DEFAULT, m_lastColorSkinSelected);
    for (const EPlayerSkinType skin : Shortcuts::Get<PlayerSkinReference>()->InventoryPlayerSkinOrder) {
        if (IsHero(skin))
            AddFigure(skin, skin);
    }
    FitToCanvas();
}

void PlayerSkinCarousel::AddFigure(EPlayerSkinType skin, EPlayerSkinType dress) {
    const Ref<Object> podium = Instantiate(m_podiumTemplate, m_skinHolder->Owner());
    const Ref<Object> figure = Instantiate(m_playerSkinPlaceholderTemplate, m_skinHolder->Owner());
    const Ref<PlayerAppearanceReplicator> replicator = figure->GetComponent<PlayerAppearanceReplicator>();
    replicator->ApplySkin(dress);
    m_instancedSkins.push_back(
        {skin, replicator, figure->LocalScale(), replicator->GetAnimator(), GetAnimProperty(skin), podium});
}

void PlayerSkinCarousel::FitToCanvas() {
    const float width = GetUIView()->GetRectTransform().Width();
    if (std::exchange(m_canvasWidth, width) == width)
        return;
    float x = width / 2;
    for (const InstancedSkin& figure : m_instancedSkins) {
        figure.PlayerAppearanceReplicator->Owner().SetLocalPosition({x, kFeetY, 0});
        x += kFigureSpacing;
    }
    m_skinHolder->SetWidth(x - kFigureSpacing + width / 2);
}

void PlayerSkinCarousel::OnShow() {
    m_skinHolder->Owner().SetActive(true);
    if (!std::exchange(m_initialized, true))
        Init();
    for (const InstancedSkin& figure : m_instancedSkins)
        figure.Animator->Update(0);
    BehaviourExt::InvokeNextFrame(this, [this] { FocusOnSkin(Shortcuts::SaveData().CurrentPlayerSkin, true); });
    Tween::Property(m_backgroundColor, &Image::GetColor, &Image::SetColor, Color::White(), kFadeSeconds)
        .From(TransparentColor)
        .Unscaled();

    UIView& vipOffer = *UIViewManager::GetView(UnlockVipButton::kViewName);
    vipOffer.OnShow.Add(this, &PlayerSkinCarousel::OnShowVipScreen);
    vipOffer.OnHidden.Add(this, &PlayerSkinCarousel::OnHiddenVipScreen);
}

void PlayerSkinCarousel::OnHiding() {
    if (const Ref<UIView> vipOffer = UIViewManager::GetGetAliveView(UnlockVipButton::kViewName)) {
        vipOffer->OnShow.RemoveAll(this);
        vipOffer->OnHidden.RemoveAll(this);
    }
}

void PlayerSkinCarousel::OnHidden() {
    // The tab only disables its canvas, and all the figures would go on being animated.
    Select(std::nullopt);
    m_skinHolder->Owner().SetActive(false);
}

void PlayerSkinCarousel::VisibleUpdate() {
    m_scrollRect->SetDraggable(!GetUIView()->IsShowing() && !GetUIView()->IsHiding());
    FitToCanvas();
    for (const InstancedSkin& figure : m_instancedSkins)
        Stage(figure);

    const int index = MiddleIndex();
    const InstancedSkin& middle = m_instancedSkins.at(index);
    m_currentSelectedSkin = IsHero(middle.Skin) ? middle.Skin : m_lastColorSkinSelected;
    RefreshButtons(middle.Skin);
    Select(index);
    m_nameText->SetKey(Shortcuts::Get<PlayerSkinReference>()
                           ->SkinPreview()
                           .at(static_cast<std::size_t>(m_currentSelectedSkin))
                           .UINameKey);

    if (!IsAtRest())
        return;
    FocusOnTransform(middle.PlayerAppearanceReplicator->Owner(), Time::UnscaledDelta() * kSnapRate);
    if (IsUnlocked(middle.Skin) && std::exchange(m_lastValidSkin, middle.Skin) != middle.Skin)
        Shortcuts::Get<PlayerSkin>()->ApplySkin(m_currentSelectedSkin);
}

bool PlayerSkinCarousel::IsAtRest() const {
    return std::ranges::all_of(Input::Touches(), &Touch::IsOver) && m_scrollRect->Draggable() && !IsMoving();
}

bool PlayerSkinCarousel::IsMoving() const {
    return std::abs(m_scrollRect->Velocity().x) >= kRestingSpeed || m_moveTween.IsPlaying();
}

float PlayerSkinCarousel::ViewportX(const InstancedSkin& figure) const {
    const RectTransform& view = GetUIView()->GetRectTransform();
    const float x = view.Owner().InverseTransformPoint(figure.PlayerAppearanceReplicator->Position()).x;
    return (x - view.LocalRect().min.x) / view.Width();
}

int PlayerSkinCarousel::MiddleIndex() const {
    const auto middle = std::ranges::min_element(
        m_instancedSkins, {}, [this](const InstancedSkin& figure) { return std::abs(0.5f - ViewportX(figure)); });
    return static_cast<int>(middle - m_instancedSkins.begin());
}

void PlayerSkinCarousel::Stage(const InstancedSkin& figure) const {
    const float toMiddle = 0.5f - ViewportX(figure);
    const float nearness = Math::Clamp01((kReach - std::abs(toMiddle)) / (kReach - kFullSizeReach));
    const float leftness = Math::Clamp01((toMiddle + kReach) / (2 * kReach));
    Object& object = figure.PlayerAppearanceReplicator->Owner();
    const float share = Math::Lerp(kSmallestShare, 1.f, nearness) * m_scaleFactor;
    object.SetLocalScale(figure.Scale * share);
    figure.Podium->SetLocalScale(Vec3(share));
    figure.Podium->SetLocalPosition(object.LocalPosition());
    object.SetLocalEulerAngles({0, Math::Lerp(kRightmostTurn, kLeftmostTurn, leftness), 0});
}

void PlayerSkinCarousel::Select(std::optional<int> index) {
    const std::optional<int> previous = std::exchange(m_prevClosestItem, index);
    if (previous == index)
        return;
    if (previous) {
        const InstancedSkin& figure = m_instancedSkins.at(*previous);
        figure.Animator->ResetTrigger(figure.AnimProperty);
        figure.Animator->SetTrigger(kUnselected);
    }
    if (index) {
        const InstancedSkin& figure = m_instancedSkins.at(*index);
        figure.Animator->ResetTrigger(kUnselected);
        figure.Animator->SetTrigger(figure.AnimProperty);
        UpdateSkinBonusText(figure.Skin);
    }
}

void PlayerSkinCarousel::UpdateSkinBonusText(EPlayerSkinType skinType) const {
    m_bonusSkinText->Owner().SetActive(WriteBonus(*m_bonusSkinText, skinType));
}

void PlayerSkinCarousel::RefreshButtons(EPlayerSkinType skin) const {
    const bool isLocked = IsHero(skin) && !IsUnlocked(skin);
    const bool isForGems = isLocked && skin != VIP;
    m_vipButton->SetActive(isLocked && skin == VIP &&
                           !Shortcuts::Get<ProductHoldings>()->Holds(Products::kVipSubscription));
    m_unlockPlayerSkinButton->Owner().SetActive(isForGems);
    if (!isForGems)
        return;
    m_unlockPlayerSkinButton->Setup(skin);
    // A strip that moves brings the next hero under the finger.
    m_unlockPlayerSkinButton->GetComponent<UIButton>()->SetInteractable(!IsMoving());
}

float PlayerSkinCarousel::HolderXFor(const Object& target) const {
    return RectTransform::Of(m_scrollRect->Owner()).Width() / 2 - target.LocalPosition().x;
}

void PlayerSkinCarousel::SetHolderX(float x) {
    m_scrollRect->StopMovement();
    m_skinHolder->SetAnchoredPosition({x, m_skinHolder->AnchoredPosition().y});
}

void PlayerSkinCarousel::FocusOnTransform(const Object& target, float speed) {
    SetHolderX(Math::Lerp(m_skinHolder->AnchoredPosition().x, HolderXFor(target), Math::Clamp01(speed)));
}

void PlayerSkinCarousel::MoveToTargetIndex(int targetIndex, bool instantaneous) {
    if (targetIndex < 0 || targetIndex >= std::ssize(m_instancedSkins))
        return;
    const float x = HolderXFor(m_instancedSkins[targetIndex].PlayerAppearanceReplicator->Owner());
    m_scrollRect->SetDraggable(false);
    m_moveTween.Kill();
    m_moveTween = Tween::Value(this, m_skinHolder->AnchoredPosition().x, x, instantaneous ? 0 : kMoveSeconds,
                               [this](float value) { SetHolderX(value); })
                      .Unscaled()
                      .OnComplete([this] { m_scrollRect->SetDraggable(true); });
}

void PlayerSkinCarousel::FocusOnSkin(EPlayerSkinType skinType, bool instantaneous) {
    const auto figure =
        std::ranges::find(m_instancedSkins, IsHero(skinType) ? skinType : DEFAULT, &InstancedSkin::Skin);
    if (figure == m_instancedSkins.end())
        return;
    if (!IsHero(skinType)) {
        figure->PlayerAppearanceReplicator->ApplySkin(skinType);
        m_lastColorSkinSelected = skinType;
    }
    MoveToTargetIndex(static_cast<int>(figure - m_instancedSkins.begin()), instantaneous);
}

void PlayerSkinCarousel::OnArrowClicked(int direction) {
    MoveToTargetIndex(MiddleIndex() + direction, false);
}

void PlayerSkinCarousel::OpenVip() {
    UIViewManager::ShowView(UnlockVipButton::kViewName);
}

void PlayerSkinCarousel::OnTabChanged(InventoryTab::ETabType /*oldTab*/, InventoryTab::ETabType newTab) {
    newTab == InventoryTab::ETabType::SKIN ? ScaleFigures(0, 1) : ScaleFigures(1, 0);
}

void PlayerSkinCarousel::OnShowVipScreen() {
    m_scaleTween.Kill();
    m_scaleFactor = 0;
}

void PlayerSkinCarousel::ScaleFigures(float from, float to) {
    m_scaleTween.Kill();
    m_scaleFactor = from;
    m_scaleTween = Tween::Value(this, from, to, kScaleSeconds, [this](float factor) { m_scaleFactor = factor; })
                       .Ease(Ease::OutBack)
                       .Unscaled();
}

void ShopSkinAnimatorTriggerer::Describe(Fields& fields) {
    fields.Required("m_skinTypeAnimation", m_skinTypeAnimation);
}

void ShopSkinAnimatorTriggerer::OnStart() {
    m_animator = GetComponent<Animator>();
    m_animator->SetTrigger(PlayerSkinCarousel::GetAnimProperty(m_skinTypeAnimation));
}
