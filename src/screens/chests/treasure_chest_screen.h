#pragma once

#include "core/parameters/game_parameter.h"
#include "core/save/game_enums.h"
#include "economy/chests/rv_chest_configuration.h"
#include "ui_framework/views/ui_behaviour.h"

#include <optional>

class DroneProgressBarWidget;
class Text;
class TreasureChestAnim;
class TreasureChestObject;

inline namespace QuillLib {
class TranslateTMP;
class UIButton;
} // namespace QuillLib

/// Opens a chest before the player's eyes, and pays what is in it: coins, gems and perhaps an item, once or multiplied
/// for a video. The views are "ChestReward" and "BigChestReward".
class TreasureChestScreen : public UIBehaviour {
public:
    struct Prize {
        static constexpr int kByFormula = -1;

        Ref<TreasureChestObject> chest; ///< May be empty.
        Ref<Object> rewardTemplate;     ///< With an `IReward`; may be empty.
        int rewardQuantity = 1;
        std::optional<RvChestConfiguration> configuration; ///< Without one, no video is offered.
        bool enableCurrencyGain = true;
        int coinOverride = kByFormula;
        int gemOverride = kByFormula;
        std::optional<EPlayerSkinType> playerSkin; ///< For an item that is a `PlayerSkinChestReward`.
        std::function<void()> onClaimed;           ///< In the frame after the screen has gone.
    };

    /// An amount for a chest, by the formula at the player's level: more or less by that share, times the factor.
    static int Roll(const GameParameter<std::string>& formula, float spread, float factor);

    /// Does nothing while an earlier prize waits to be accepted.
    void Show(Prize prize);
    void AcceptReward(int multiplier);
    void ClaimRvReward() { AcceptReward(m_rvMultiplier); }

private:
    /// A row of amounts. There is one beside an item, and a larger one for a chest without.
    struct Amounts {
        Ref<Object> panel;
        Ref<Object> gemPanel;
        Ref<Text> gemText;
        Ref<Object> coinPanel;
        Ref<Text> coinText;

        void Show(bool shown, int coins, int gems) const;
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnFullyShown() override;
    void OnHidden() override;

    void RollCurrencies();
    void ShowItem();
    void OfferMultiplier();
    void PayCurrencies(int multiplier) const;
    void GrantItemAndLeave(int units);

    Ref<TreasureChestAnim> m_treasureChestAnim;
    Ref<TranslateTMP> m_rewardText;
    Ref<Object> m_rewardContainer;
    Ref<Object> m_gemObject;
    Ref<DroneProgressBarWidget> m_droneProgressBarWidget;
    Ref<UIButton> m_claimButton; ///< On a view of its own.
    Ref<UIButton> m_claimMultiplierButton;
    Ref<TranslateTMP> m_claimMultiplierText;
    bool m_isBigChest = false;
    Amounts m_with3DReward;
    Amounts m_without3DReward;

    Prize m_prize;
    bool m_isPrizeWaiting = false;
    int m_currentCoinReward = 0;
    int m_currentGemReward = 0;
    Ref<Object> m_rewardObject;
    int m_rvMultiplier = 1;
};
