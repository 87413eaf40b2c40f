#pragma once

#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "ui_framework/views/ui_behaviour.h"

class BuyBuildSectionButton;
class Section;
class RectTransform;
class Trap;
inline namespace QuillLib {
class TranslateTMP;
}

/// The panel that floats above a turret's build spot while the player stands on it. The scene has one.
class SectionBuildView : public UIBehaviour {
public:
    /// Without `translateText`, the name is a text with translation markup in it.
    void Open(Vec3 position, const Ref<Section>& sectionToUnlock, const std::string& sectionNameKey,
              bool translateText);
    void Hide();
    void RefreshAllButtonsUI();

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void FollowGameState();

private:
    /// Keeps the whole panel on the screen: a fight's camera leans towards the zombies, and so away from a panel that
    /// stands aside.
    void OnLateUpdate() override;
    void OnInGame();
    /// The spot lies where the player stands to hold a gate, so in a fight the panel shrinks and leaves the gate in
    /// view.
    void StandAside(bool aside, float seconds);
    bool IsRightOfGate() const;

    Ref<Section> m_sectionToUnlock;
    Ref<TranslateTMP> m_nameText;
    std::vector<Ref<BuyBuildSectionButton>> m_buyBuildSectionButtons;
    Ref<RectTransform> m_bubble;
    Ref<Object> m_tail;

    Vec3 m_baseScale{1};
    Vec2 m_bubblePosition{0};
    Tween m_move;
    float m_aside = 0;      ///< How much of the way aside it has gone, from 0 to 1.
    float m_asideShift = 0; ///< Canvas units to the right, where the screen has room for them.
};

/// The panel of a trap spot, with a button for each kind of trap. The scene has one.
class TrapSectionBuildView : public SectionBuildView {
public:
    Ref<Trap> GetTrapTemplate(TrapType trapType) const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Ref<Trap> m_spikeTrapTemplate;
    Ref<Trap> m_fireTrapTemplate;
};
