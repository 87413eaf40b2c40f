#pragma once

#include "core/events/token_stack.h"
#include "core/save/game_enums.h"
#include "core/util/weighted_pool.h"
#include "ui_framework/widgets/ui_button.h"

#include <optional>

class Image;
class Text;

inline namespace QuillLib {
class RewardedAdButton;
class TranslateTMP;
class UIShineEffect;
} // namespace QuillLib

/// One choice between two waves of a run: a level of an upgrade, or several for a video.
class UpgradeButtonInfinite : public UIBehaviour, public IButtonFeedbackProvider {
public:
    /// The levels that a video gives.
    static int GetUpgradeAmountRV(EUpgradeType type);

    void Init(EUpgradeType type, bool isRv);
    EUpgradeType UpgradeType() const { return m_upgradeType; }
    int GetUpgradeLevel() const;
    UIButton::FeedbackType GetFeedback() override { return UIButton::FeedbackType::SUCCESS; }
    virtual void Refresh();
    void OnClick();
    void Upgrade();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override { Refresh(); }
    int Gain() const { return m_canGetFreeUpgrade ? GetUpgradeAmountRV(m_upgradeType) : 1; }

    Ref<TranslateTMP> m_titleText;
    Ref<TranslateTMP> m_levelText;
    Ref<Text> m_increaseText;
    Ref<Object> m_rvPanel;
    Ref<Image> m_buttonBackground;
    Ref<Image> m_icon;
    Color m_rvUpgradeButtonColor;
    Color m_baseButtonColor;
    EUpgradeType m_upgradeType = EUpgradeType::DAMAGE;
    bool m_canGetFreeUpgrade = false; ///< It is a choice for a video.
    Ref<UIShineEffect> m_shineEffect;
    Ref<RewardedAdButton> m_rewardedAdButton; ///< May be missing.
};

/// Offers upgrades between the waves of a run, drawn from those that still fit under their caps. One is taken.
class UpgradeScreenInfinite : public UIBehaviour {
public:
    /// Until one is chosen, and only during a run: outside it an upgrade would be bought for the save.
    static bool IsOpenToChoice();

    void RefreshBasicUpgrades();
    void RefreshRVUpgrades();
    /// Leaves the choice in sight for a moment.
    void CloseAfterChoice() { StartRoutine(Close()); }

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnHidden() override { m_spared.reset(); }
    static void RefreshUpgrades(const std::vector<Ref<UpgradeButtonInfinite>>& buttons,
                                const WeightedPool<EUpgradeType>& pool, bool rv);
    Routine Close();
    void BackToTheFight(bool instantly);

    Ref<TranslateTMP> m_waveCompleteText;
    std::vector<Ref<UpgradeButtonInfinite>> m_buttonInfiniteBasic;
    std::vector<Ref<UpgradeButtonInfinite>> m_buttonInfiniteRV;
    std::optional<ScopedToken> m_spared; ///< Nothing hurts the player, whom the screen holds where he stands.
};
