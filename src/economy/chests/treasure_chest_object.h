#pragma once

#include "combat/player/visit.h"
#include "engine/base/date_time.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"
#include "ui_framework/views/ui_view_name.h"

class ChestTimer;
class ModelRenderer;
struct ChestData;

inline namespace QuillLib {
class RewardedAdButton;
class UIShineEffect;
class UIView;
} // namespace QuillLib

/// A chest in the base, which is opened once in the life of a save. Walking up to it opens it, shows its own button
/// or, when chests have timers, offers a wait or a video. It goes once its prize is accepted.
class TreasureChestObject : public Component {
public:
    /// Both are raised by the unlock panel, with a chest's id.
    static inline Event<const std::string&> OnChestUnlocked;
    static inline Event<const std::string&> OnChestTimerStarted;

    static void ResetData() { m_chests.clear(); }
    /// Of a chest whose timer has been started.
    static TimeSpan TimeUntilOpen(const std::string& chestID);

    const std::string& UniqueId() const { return m_uniqueId; }
    /// Shows the reward screen. The chest stays closed until that calls `ClaimChest`.
    void OpenChest();
    void ClaimChest();
    void UnlockChest(const std::string& chestID);
    void StartTimer(const std::string& chestID);
    /// Lets the open button work without a video.
    void DisableRV();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void Register();
    void OnEnterGame();
    void OnEnterLobby();
    void OnGameOver();
    void OfferTimer();
    ChestData& Data() const;

    static inline std::vector<Ref<TreasureChestObject>> m_chests;

    std::string m_uniqueId; ///< Across all worlds.
    Ref<ModelRenderer> m_visual;
    Ref<UIView> m_openCanvas;
    Ref<ChestTimer> m_timerCanvas;
    Ref<RewardedAdButton> m_button;
    Color m_noRVButtonColor;
    Ref<Object> m_rvSpinnerWrapper;
    Ref<UIShineEffect> m_shineEffect;
    bool m_openWithRV = false;
    UIViewName m_uiViewToOpen;          ///< A view with a `TreasureChestScreen`.
    Ref<Object> m_reward;               ///< A template with an `IReward`; may be empty.
    bool m_isDroneModuleReward = false; ///< Drone parts, drawn as it opens, take that one's place.
    bool m_enableCurrencyGain = true;
    bool m_openDirectlyWithoutPopup = false;
    Visit m_visit{*this, Visit::To::Screen};
};
