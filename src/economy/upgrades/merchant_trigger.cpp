/*
 * Adds a shopkeeper and a stall to the upgrade circle and moves them with the game state. On a
 * level start the circle closes, the animator's hidden flag goes on, and stall and cover trade
 * places; a reset undoes this. Only `OnGameStart` looks at the parameter, so a direct call to
 * `ProcessGameStart` closes the shop regardless.
 */
#include "economy/upgrades/merchant_trigger.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "screens/hud/bubble_rv.h"

REGISTER_COMPONENT(MerchantTrigger);

namespace {

constexpr std::string_view kHidden = "Hidden";
constexpr float kSunkenStall = -3.6f; ///< Metres, so that its sign and awning are below the floor too.
constexpr float kSunkenCover = -1.2f;
constexpr float kSinkSeconds = 0.5f;

} // namespace

void MerchantTrigger::Describe(Fields& fields) {
    UpgradeTrigger::Describe(fields);
    fields.Required("m_animator", m_animator);
    fields.Optional("m_stall", m_stall);
    fields.Optional("m_cover", m_cover);
    fields.Optional("m_canSpawnBubble", m_canSpawnBubble);
}

void MerchantTrigger::OnGameStart(EGameState newState, EGameState oldState) {
    // While merchants stay open, the base class's `OnGameStart` is not called either, so the
    // circle remains usable as well.
    if (!Shortcuts::GameParameters().EnableMerchantsDuringWave)
        ProcessGameStart(newState, oldState);
}

void MerchantTrigger::ProcessGameStart(EGameState /*newState*/, EGameState /*oldState*/) {
    DisableUpgradeTrigger();
    SetStallOpen(false);
    m_animator->SetBool(kHidden, true);
}

void MerchantTrigger::OnReset(EGameState newState, EGameState oldState) {
    UpgradeTrigger::OnReset(newState, oldState);
    // Also while he is away: whoever arrives in the lobby finds his stall open.
    ProcessGameReset(newState, oldState);
}

void MerchantTrigger::ProcessGameReset(EGameState /*newState*/, EGameState /*oldState*/) {
    m_animator->SetBool(kHidden, false);
    SetStallOpen(true);
}

// Open puts the stall at local height 0 and the cover at -1.2; closed puts the stall at -3.6 and
// the cover at 0. The old tweens are killed first, or a quick change of state would leave two of
// them pulling at one object.
void MerchantTrigger::SetStallOpen(bool isOpen) {
    m_stallTween.Kill();
    if (m_stall)
        m_stallTween = Tween::LocalY(m_stall, isOpen ? 0 : kSunkenStall, kSinkSeconds);
    m_coverTween.Kill();
    if (m_cover)
        m_coverTween = Tween::LocalY(m_cover, isOpen ? kSunkenCover : 0, kSinkSeconds);
}

void MerchantTrigger::OnPlayerEnter() {
    UpgradeTrigger::OnPlayerEnter();
    if (m_canSpawnBubble)
        BubbleRV::OfferCoins();
}
