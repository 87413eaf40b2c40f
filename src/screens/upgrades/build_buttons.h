#pragma once

#include "core/save/game_enums.h"
#include "engine/math/color.h"
#include "ui_framework/widgets/ui_button.h"

class Image;
class Section;
class Text;
inline namespace QuillLib {
class TranslateTMP;
}

/// Buys a build spot's section for its whole price at once.
class BuyBuildSectionButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void Setup(const Ref<Section>& sectionToUnlock);
    virtual void RefreshUI();
    virtual void OnClick();
    UIButton::FeedbackType GetFeedback() override;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    /// Pays, unlocks, and reports the purchase under that name.
    void Buy(const std::string& itemId);

    Ref<Section> m_sectionToUnlock;

private:
    bool CanAfford() const;
    void OnMoneyChange();

    Ref<Text> m_costText;
    Color m_notEnoughMoneyTextColor;
    Color m_basePriceTextColor;
    int m_cost = 0;
};

/// Builds a trap spot with its kind of trap; once the spot is built, switches to that kind for nothing.
class BuyTrapSectionButton : public BuyBuildSectionButton {
public:
    bool IsTrapAvailableByWorld() const;
    void RefreshUI() override;
    void OnClick() override;
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    bool IsBuilt() const;
    bool IsInstalled() const;

    TrapType m_trapType = TrapType::SPIKES;
    Ref<Object> m_costPanel;
    Ref<TranslateTMP> m_nameText;
    std::string m_baseNameKey;
    std::string m_switchNameKey;
    Color m_disabledButtonColor;

    Ref<Image> m_bgImage;
    Color m_baseButtonColor;
};
