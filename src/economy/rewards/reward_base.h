#pragma once

#include "core/fwd.h"
#include "core/save/save_records.h"
#include "engine/assets/described.h"
#include "engine/canvas/sprite.h"

#include <functional>
#include <string>

class DroneProgressBarWidget;
class Image;
class Material;

inline namespace QuillLib {
class CurrencyFXUI;
}

/// Something that can be granted to the player. It knows how it is shown, whether it is still worth giving, and how to
/// grant itself; it never saves. Each kind is registered with `REGISTER_TYPE`, so that it can be authored and saved.
class RewardBase : public Described {
public:
    enum class RewardType {
        GEM,
        COIN,
        DRONEMODULE,
        SKIN,
        WEAPON,
        PLAYERUPGRADE,
        ARENALEVELS,
        POWERUPS,
        WOFSPINS,
        NOADS,
        P2BOT,
    };

    /// The context of one display or claim, made afresh by the feature that grants.
    struct OverrideData {
        float MainCurrencyFactor = 1;
        float GemCurrencyFactor = 1; ///< On every currency but coins.
        float CurrencySpeedFactor = 1;
        /// A claim needs the effect of its currency, since the effect is what pays.
        Ref<CurrencyFXUI> MainCurrencyFX;
        Ref<CurrencyFXUI> HcCurrencyFX;
        Ref<CurrencyFXUI> WtCurrencyFX;
        bool CurrencyFXDisplayQuantityText = false;
        std::string Origin;          ///< The feature's name in analytics.
        Ref<GCurrency> CurrencyType; ///< For `SetOther`.
        /// Likewise, it is the bar that grants drone parts.
        Ref<::DroneProgressBarWidget> DroneProgressBarWidget;
        float DroneProgressBarAnimDelay = 0; ///< No kind reads it.
        RewardRandomData RandomData;         ///< From the owner's save record.
    };

    /// What screens branch on. Each kind starts with its own; a currency starts as COIN.
    RewardType rewardType;

    virtual Sprite GetTexture(const OverrideData& overrideData) const = 0;
    /// For the icon. Only skins may have one.
    virtual Ref<Material> GetUIMaterial(const OverrideData&) const { return nullptr; }
    virtual int GetAmount(const OverrideData&) const { return 1; }
    /// Does nothing to a kind whose count cannot be set.
    virtual void SetAmount(const OverrideData&, int /*amount*/) {}
    virtual bool DisplayAmount(const OverrideData& overrideData) const = 0;
    /// `onEnd`, which may be empty, runs once: after the fly-in of a currency or the bar of drone parts, and before
    /// this returns for every other kind.
    virtual void Claim(const OverrideData& overrideData, std::function<void()> onEnd) = 0;
    /// False once granting it would be pointless.
    virtual bool CanBeRewarded(const OverrideData& overrideData) const = 0;
    /// Draws the random part, for the owner to keep; false, with nothing, when there is none. The kinds of
    /// `free_use_rewards.h` throw `std::logic_error`.
    virtual bool GenerateRandomValue(RewardRandomData& output) const;
    /// A translation key, or else an English text.
    virtual std::string GetName(const OverrideData& overrideData, bool translation) const = 0;
    /// A currency takes `CurrencyType` for its own.
    virtual void SetOther(const OverrideData&) {}

    /// The reward or, once the player has no use for it, the coins with which the wheel too stands in.
    static std::shared_ptr<RewardBase> OrStandIn(std::shared_ptr<RewardBase> reward, const OverrideData& overrideData);

    /// Gives the image this reward's texture and material.
    void ShowIcon(Image& image, const OverrideData& overrideData) const;
    /// In the player's language.
    std::string DisplayName(const OverrideData& overrideData) const;

    void Describe(Fields& fields) override;

protected:
    explicit RewardBase(RewardType type) : rewardType(type) {}
};

/// A kind that is granted in one go.
class InstantReward : public RewardBase {
public:
    void Claim(const OverrideData& overrideData, std::function<void()> onEnd) final;

protected:
    using RewardBase::RewardBase;

private:
    virtual void Grant() = 0;
};
