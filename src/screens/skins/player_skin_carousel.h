#pragma once

#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "screens/inventory/inventory_tab.h"
#include "ui_framework/widgets/ui_button.h"

#include <optional>

class Animator;
class Image;
class PlayerAppearanceReplicator;
class RectTransform;
class ScrollView;
class Text;

inline namespace QuillLib {
class TranslateTMP;
}

/// Sells the hero in the middle of the carousel for gems.
class UnlockPlayerSkinButton : public Component, public IButtonFeedbackProvider {
public:
    void Setup(EPlayerSkinType playerSkinType);
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;

    Ref<Text> m_costText;
    EPlayerSkinType m_playerSkinType = EPlayerSkinType::DEFAULT;
    int m_cost = 0;
};

/// The strip of heroes on the skin tab. The one in the middle poses and is offered while it is locked; one that is
/// owned is put on when the strip comes to rest on it. The first figure stands for all the colours.
class PlayerSkinCarousel : public UIBehaviour {
public:
    /// The trigger of the skin's pose in `people/showcase`.
    static std::string_view GetAnimProperty(EPlayerSkinType skinType);

    /// A colour brings the first figure, dressed in it.
    void FocusOnSkin(EPlayerSkinType skinType, bool instantaneous);
    void OnArrowClicked(int direction);
    void OpenVip();

private:
    struct InstancedSkin {
        EPlayerSkinType Skin;
        Ref<::PlayerAppearanceReplicator> PlayerAppearanceReplicator;
        Vec3 Scale;
        Ref<::Animator> Animator;
        std::string_view AnimProperty;
        Ref<Object> Podium;
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override;
    void OnHiding() override;
    void OnHidden() override;
    void VisibleUpdate() override;

    void Init();
    void AddFigure(EPlayerSkinType skin, EPlayerSkinType dress);
    void FitToCanvas();
    /// From 0 at the view's left edge to 1 at its right.
    float ViewportX(const InstancedSkin& figure) const;
    int MiddleIndex() const;
    void Stage(const InstancedSkin& figure) const;
    void Select(std::optional<int> index);
    void RefreshButtons(EPlayerSkinType skin) const;
    void UpdateSkinBonusText(EPlayerSkinType skinType) const;
    bool IsAtRest() const;
    bool IsMoving() const;

    /// Where the holder stands when that figure is in the middle.
    float HolderXFor(const Object& target) const;
    void SetHolderX(float x);
    void FocusOnTransform(const Object& target, float speed);
    void MoveToTargetIndex(int targetIndex, bool instantaneous);

    void OnTabChanged(InventoryTab::ETabType oldTab, InventoryTab::ETabType newTab);
    void OnShowVipScreen();
    void OnHiddenVipScreen() { ScaleFigures(0, 1); }
    void ScaleFigures(float from, float to);

    Ref<RectTransform> m_skinHolder;
    Ref<ScrollView> m_scrollRect;
    Ref<Object> m_playerSkinPlaceholderTemplate;
    Ref<Object> m_podiumTemplate;
    Ref<Image> m_backgroundColor;
    Ref<UnlockPlayerSkinButton> m_unlockPlayerSkinButton;
    Ref<Object> m_vipButton;
    Ref<TranslateTMP> m_nameText;
    Ref<TranslateTMP> m_bonusSkinText;

    std::vector<InstancedSkin> m_instancedSkins;
    bool m_initialized = false;
    float m_canvasWidth = 0; ///< That the strip was laid out for.
    std::optional<int> m_prevClosestItem;
    EPlayerSkinType m_lastValidSkin = EPlayerSkinType::DEFAULT; ///< The figure that was last put on by resting on it.
    EPlayerSkinType m_lastColorSkinSelected = EPlayerSkinType::DEFAULT;
    EPlayerSkinType m_currentSelectedSkin = EPlayerSkinType::DEFAULT;
    float m_scaleFactor = 1;
    Tween m_moveTween;
    Tween m_scaleTween;
};

/// Has the figure beside it strike a hero's pose.
class ShopSkinAnimatorTriggerer : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    EPlayerSkinType m_skinTypeAnimation = EPlayerSkinType::DEFAULT;
    Ref<Animator> m_animator;
};
