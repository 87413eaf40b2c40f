/*
 * Shows the win streak as a bar of five counts, on the victory screen and on the game-over screen,
 * and pays the prizes that sit at its gates. On victory, Setup draws the bar as it was before the
 * win, and UpdateStreak fills the slider and hands over to the node it reaches. That node pulses,
 * then either leads to the lobby or opens the prize popup. The popup's button pays, and the end of
 * its hide animation leads to the lobby. The saved StreakCount drives all drawing, the rewards
 * table says which counts are gates, and m_holdsInput tracks the input block along the way.
 */
#include "screens/win_streak/win_streak_ui.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "screens/end_of_level/victory_screen.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(WinStreakNode);
REGISTER_COMPONENT(WinStreakUI);
REGISTER_COMPONENT(StreakBreakUI);
REGISTER_COMPONENT(WinStreakScreen);
REGISTER_COMPONENT(WinStreakSlot);

using enum RewardBase::RewardType;

namespace {

constexpr int kBlock = 5;
constexpr float kFillSeconds = 1;
constexpr float kPulseScale = 1.3f;
constexpr float kPulseSeconds = 0.3f;
constexpr float kLeaveDelay = 1;
constexpr const char* kReachedSound = "UI_Star";
constexpr const char* kPrizeSound = "UI_Unlock";

int Count() {
    // A negative saved count is read as 0, which also keeps the remainders below from going
    // negative.
    return std::max(Shortcuts::SaveData().StreakCount, 0);
}

/// Where the count stands in its block, from 0.
int PlaceOfCount() {
    // Counts 1 to 5 give 0 to 4, and 6 gives 0 again. For 7: 7 % 5 is 2, plus 4 is 6, and 6 % 5 is
    // 1, the second node. Adding kBlock - 1 rather than subtracting 1 avoids a negative index; a
    // count of 0 gives 4.
    return (Count() % kBlock + kBlock - 1) % kBlock;
}

WinStreakRewards& Table() {
    return *Shortcuts::Get<WinStreakRewards>();
}

// Picks by the number of gems, with each limit belonging to the lower group: 30 gives few, 31 and
// 50 give more, 51 and 100 give most, and 101 gives vault. As a template it serves both the looks
// of a node and the sprites of the popup, so the two agree on the size of a heap.
template <class T>
const T* ByHeap(const RewardBase& gems, const T* few, const T* more, const T* most, const T* vault) {
    const int amount = gems.GetAmount({});
    if (amount <= 30)
        return few;
    if (amount <= 50)
        return more;
    return amount <= 100 ? most : vault;
}

} // namespace

void WinStreakNode::RewardUI::Describe(Fields& fields) {
    fields.Required("m_defaultSprite", m_defaultSprite);
    fields.Required("m_claimableSprite", m_claimableSprite);
    fields.Required("m_claimedSprite", m_claimedSprite);
}

void WinStreakNode::Describe(Fields& fields) {
    fields.Required("m_completedSprite", m_completedSprite);
    fields.Required("m_normalSprite", m_normalSprite);
    fields.Required("m_nodeImage", m_nodeImage);
    fields.Required("m_text", m_text);
    fields.Required("m_checkMark", m_checkMark);
    fields.Required("m_glow", m_glow);
    fields.Required("m_shine", m_shine);
    fields.Required("m_rewardCompletedMark", m_rewardCompletedMark);
    fields.Required("m_fewGemsUI", m_fewGemsUI);
    fields.Required("m_moreGemUI", m_moreGemUI);
    fields.Required("m_maxGemsUI", m_maxGemsUI);
    fields.Required("m_gemsVaultUI", m_gemsVaultUI);
    fields.Required("m_skinUI", m_skinUI);
    fields.Required("m_chestUI", m_chestUI);
}

// Returns a pointer to one of this node's own members, or null for a count without a prize. That
// is why m_look can be kept and compared by address with m_chestUI. A prize that is neither gems
// nor a skin, a weapon included, gets the chest look.
const WinStreakNode::RewardUI* WinStreakNode::LookOf(int number) const {
    if (!Table().IsRewardIndex(number))
        return nullptr;
    const std::shared_ptr<RewardBase> reward = Table().RewardAt(Table().GetRewardIndex(number));
    if (reward->rewardType == GEM)
        return ByHeap(*reward, &m_fewGemsUI, &m_moreGemUI, &m_maxGemsUI, &m_gemsVaultUI);
    return reward->rewardType == SKIN ? &m_skinUI : &m_chestUI;
}

// The last parameter is a pointer to a member of RewardUI, naming the sprite for a gate that is
// still ahead: the claimable one on the victory bar, the default one on the game-over bar. Plain
// nodes ignore it.
void WinStreakNode::Draw(int number, bool completed, Sprite RewardUI::* spriteAhead) {
    m_nodeNumber = number;
    m_look = LookOf(number);
    if (m_look)
        m_nodeImage->SetSprite(completed ? m_look->m_claimedSprite : m_look->*spriteAhead);
    else
        m_nodeImage->SetSprite(completed ? m_completedSprite : m_normalSprite);
    m_text->SetText(std::to_string(number));
    // Number and tick belong to plain nodes and exclude each other; a gate shows neither and has
    // its own completed mark.
    m_text->Owner().SetActive(!m_look && !completed);
    m_checkMark->SetActive(!m_look && completed);
    m_rewardCompletedMark->Owner().SetActive(m_look && completed);
    m_glow->SetActive(m_look == &m_chestUI && !completed);
}

void WinStreakNode::SetupNode(int number, bool completed) {
    // The gate of the count itself has its claim still to come.
    const bool done = completed && !(number == Count() && Table().IsRewardIndex(number));
    Draw(number, done, &RewardUI::m_claimableSprite);
    // The shine is for gem and skin gates still to be claimed. A chest has the glow instead, set
    // in Draw.
    m_shine->SetActive(m_look && m_look != &m_chestUI && !done);
}

void WinStreakNode::SetupForFailScreen(int number, bool completed) {
    Draw(number, completed, &RewardUI::m_defaultSprite);
}

void WinStreakNode::UpdateClaimedNode() {
    if (m_look)
        m_nodeImage->SetSprite(m_look->m_claimedSprite);
    m_glow->SetActive(false);
    m_shine->SetActive(false);
    m_rewardCompletedMark->Owner().SetActive(true);
}

void WinStreakNode::UpdateNode(int number) {
    m_celebration = StartRoutine(Celebrate(number));
}

Routine WinStreakNode::Celebrate(int number) {
    const bool isGate = Table().IsRewardIndex(number);
    // A gate keeps its claimable picture through the pulse and is marked by UpdateClaimedNode once
    // the popup's button is pressed.
    if (!isGate)
        SetupNode(number, true);
    Audio::Play(kReachedSound);
    const Ref<Object> picture = m_nodeImage->Owner();
    // Up to 1.3 and back to 1 at 0.3 s each, so 0.6 s pass before the popup opens or the way to
    // the lobby begins.
    co_await Tween::Sequence(picture)
        .Append(Tween::Scale(picture, kPulseScale, kPulseSeconds))
        .Append(Tween::Scale(picture, 1, kPulseSeconds));

    const Ref<WinStreakUI> bar = GetComponentInParent<WinStreakUI>();
    if (isGate) {
        bar->ClaimReward(Table().GetRewardIndex(number), m_nodeNumber, this);
        co_return;
    }
    // Input comes back before the one-second wait, not after it, so the player is not locked out
    // while the bar lingers.
    bar->ReleaseInput();
    co_await Seconds(kLeaveDelay);
    GoToLobby();
}

void WinStreakNode::GoToLobby() {
    GetComponentInParent<WinStreakUI>()->GoToLobby();
}

void WinStreakNode::OnHiding() {
    // Stopped along with the node, so that the sequence cannot open a popup or change the state
    // once the bar is on its way out.
    m_celebration.Stop();
}

void WinStreakUI::Describe(Fields& fields) {
    fields.Required("m_nodes", m_nodes);
    fields.Required("m_slider", m_slider);
    fields.Required("m_sliderValues", m_sliderValues);
    fields.Required("m_winStreakPopupAnimation", m_winStreakPopupAnimation);
    fields.Required("m_rewardShowAnimation", m_rewardShowAnimation);
    fields.Required("m_rewardHideAnimation", m_rewardHideAnimation);
    fields.Required("m_rewardPopup", m_rewardPopup);
    fields.Required("m_rewardImage", m_rewardImage);
    fields.Required("m_skinFigure", m_skinFigure);
    fields.Required("m_rewardText", m_rewardText);
    fields.Required("m_fewGemsSprite", m_fewGemsSprite);
    fields.Required("m_moreGemSprite", m_moreGemSprite);
    fields.Required("m_maxGemsSprite", m_maxGemsSprite);
    fields.Required("m_gemsVaultSprite", m_gemsVaultSprite);
    fields.Required("m_skinSprite", m_skinSprite);
    fields.Required("m_chestSprite", m_chestSprite);
    fields.Required("m_coinFx", m_coinFx);
    fields.Required("m_hcFx", m_hcFx);
    fields.Operation("UpdateStreak", this, &WinStreakUI::UpdateStreak);
    // ClaimReward is overloaded, so the cast is needed to pick the version without arguments, the
    // one that pays.
    fields.Operation("ClaimReward", this, static_cast<void (WinStreakUI::*)()>(&WinStreakUI::ClaimReward));
    fields.Operation("OnRewardAnimationEnded", this, &WinStreakUI::OnRewardAnimationEnded);
}

// Never activates anything: a bar that was already inactive also answers false, and its callers
// then do nothing.
bool WinStreakUI::StaysOn() {
    if (!Shortcuts::GameParameters().WinStreakEnabled)
        Owner().SetActive(false);
    return Owner().IsActiveSelf();
}

// With firstNumber 6 and reached 1, the slider takes m_sliderValues[1], node 6 is drawn as
// completed and the nodes after it as still ahead. The index check of at() requires an entry for
// the value of reached.
void WinStreakUI::ShowBlock(int firstNumber, int reached) {
    m_slider->SetValue(m_sliderValues.at(static_cast<std::size_t>(reached)));
    for (int i = 0; const Ref<WinStreakNode>& node : m_nodes) {
        node->SetupNode(firstNumber + i, i < reached);
        ++i;
    }
}

void WinStreakUI::Setup() {
    if (!StaysOn())
        return;
    // Refreshed before drawing, because the nodes ask the table which numbers are gates.
    Table().RefreshRewards();
    // The newest count is left unreached for Fill to animate. For a count of 8 the place is 2, so
    // the block starts at 6, with 6 and 7 done and 8 still ahead.
    ShowBlock(Count() - PlaceOfCount(), PlaceOfCount());
}

void WinStreakUI::FakeSetup() {
    // A count of 5 gives 5 - 0 + 1 = 6, so the bar starts at 6 with an empty slider.
    if (StaysOn())
        ShowBlock(Count() - Count() % kBlock + 1, 0);
}

void WinStreakUI::ShowNextFiveNodesIfApplicable() {
    if (Count() % kBlock == 0)
        FakeSetup();
}

void WinStreakUI::PlayPopupAnimation() {
    // Notes that a block already in force is now this bar's to lift; nothing is blocked here.
    // Without the flag, ReleaseInput would do nothing.
    m_holdsInput = true;
    m_winStreakPopupAnimation->Play();
}

void WinStreakUI::UpdateStreak() {
    if (StaysOn())
        m_fill = StartRoutine(Fill());
}

Routine WinStreakUI::Fill() {
    // For a count of 8 the place is 2, and the slider runs from where it stands to
    // m_sliderValues[3], three nodes reached.
    const auto place = static_cast<std::size_t>(PlaceOfCount());
    const float from = m_slider->Value();
    for (float elapsed = 0; elapsed < kFillSeconds;) {
        co_await NextFrame();
        elapsed += Time::Delta();
        // The last frame usually overshoots the second. Clamping the share to 1 lets the slider
        // end exactly on its target.
        m_slider->SetValue(Math::Lerp(from, m_sliderValues.at(place + 1), Math::Clamp01(elapsed / kFillSeconds)));
    }
    m_nodes.at(place)->UpdateNode(Count());
}

void WinStreakUI::ShowPrize(const RewardBase& reward) {
    // The popup is reused, so the figure has to be switched off again for a prize that is not a
    // skin.
    m_skinFigure->Owner().SetActive(reward.rewardType == SKIN);
    if (reward.rewardType == GEM) {
        m_rewardImage->SetSprite(
            *ByHeap(reward, &m_fewGemsSprite, &m_moreGemSprite, &m_maxGemsSprite, &m_gemsVaultSprite));
        m_rewardText->SetText(fmt::format("{} {}", reward.GetAmount({}), I18n::GetString("ui_gems")));
        return;
    }
    m_rewardText->SetText(reward.DisplayName({}));
    if (reward.rewardType == SKIN) {
        m_rewardImage->SetSprite(m_skinSprite);
        reward.ShowIcon(*m_skinFigure, {});
    } else {
        m_rewardImage->SetSprite(reward.rewardType == WEAPON ? reward.GetTexture({}) : m_chestSprite);
    }
}

// Shows the prize without paying it. The node and its number are kept for the version without
// arguments, which pays. Despite its name, nodeIndex is the streak count shown on the node, such
// as 10, and not a position in m_nodes.
void WinStreakUI::ClaimReward(int rewardIndex, int nodeIndex, const Ref<WinStreakNode>& node) {
    m_currentNodeIndex = nodeIndex;
    m_currentNode = node;
    const std::shared_ptr<RewardBase> reward = Table().RewardAt(rewardIndex);
    ShowPrize(*reward);
    DaskoTolva::Bridge().TrackDesignEvent("streak_reward_claimed:" + reward->GetName({}, false), 0);
    m_rewardPopup->SetActive(true);
    m_rewardShowAnimation->Play();
    Audio::Play(kPrizeSound);
    // The popup's button needs touches, so the block held during the fill ends here.
    ReleaseInput();
}

void WinStreakUI::ClaimReward() {
    // Taking the node out of the field makes a second press find null and return, so one popup
    // leads to one claim.
    const Ref<WinStreakNode> node = std::exchange(m_currentNode, nullptr);
    if (!node)
        return;
    // Input is blocked again while the popup hides. The flag goes with it, so that
    // OnRewardAnimationEnded, or OnHiding if the bar goes first, lifts the block.
    m_holdsInput = true;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
    // The number is checked first, so TakeOwedGate is not called for a count that is no gate. If
    // either test fails nothing is paid, yet the node is still marked and the popup still closes.
    if (Table().IsRewardIndex(m_currentNodeIndex) && WinStreakRewards::TakeOwedGate(m_currentNodeIndex)) {
        Log::Info("Win Streak Reward Claimed");
        RewardBase::OverrideData context = WinStreakRewards::ClaimContext();
        context.MainCurrencyFX = m_coinFx;
        context.HcCurrencyFX = m_hcFx;
        for (const Ref<CurrencyFXUI>& flyIn : {m_coinFx, m_hcFx})
            flyIn->Owner().SetPosition(m_rewardImage->Owner().Position());
        // The local shared_ptr keeps the reward alive through Claim, even if the callback
        // refreshes the table it came from.
        const std::shared_ptr<RewardBase> reward = Table().RewardAt(Table().GetRewardIndex(m_currentNodeIndex));
        reward->Claim(context, [table = Ref(&Table())] {
            if (table)
                table->RefreshRewards();
        });
    }
    // Marked before the next block is drawn. For a count of 10 the same nodes are then redrawn as
    // 11 to 15, and in the reverse order the claimed mark would land on one of those.
    node->UpdateClaimedNode();
    ShowNextFiveNodesIfApplicable();
    m_rewardHideAnimation->Play();
}

void WinStreakUI::OnRewardAnimationEnded() {
    m_rewardPopup->SetActive(false);
    ReleaseInput();
    GoToLobby();
}

void WinStreakUI::GoToLobby() {
    GameStateManager& states = Shortcuts::GameStateManager();
    // Leaves from the victory state alone, and not while a change is running, so a late or
    // repeated call has no effect.
    if (!VictoryScreen::ShowsGauge() && states.State() == EGameState::VICTORY && !states.IsChanging())
        states.SetState(EGameState::LOBBY);
}

void WinStreakUI::ReleaseInput() {
    // The exchange makes extra calls harmless: just the one that finds the flag set unblocks, and
    // a block this bar does not hold is left alone.
    if (std::exchange(m_holdsInput, false))
        Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
}

void WinStreakUI::OnHiding() {
    m_fill.Stop();
    m_winStreakPopupAnimation->Stop();
    // Forgetting the node disarms the popup's button. A prize still waiting behind it is not taken
    // here.
    m_currentNode = nullptr;
    m_rewardPopup->SetActive(false);
    ReleaseInput();
}

void StreakBreakUI::Describe(Fields& fields) {
    fields.Required("m_nodes", m_nodes);
    fields.Required("m_chains", m_chains);
    fields.Required("m_sliderLeft", m_sliderLeft);
    fields.Required("m_sliderRight", m_sliderRight);
}

void StreakBreakUI::Setup() {
    // With a count of 0 there is no streak to lose, so the bar is hidden as it is when the feature
    // is off.
    if (!Shortcuts::GameParameters().WinStreakEnabled || Count() == 0)
        return Owner().SetActive(false);
    Table().RefreshRewards();
    // After a full block the next one is shown, with nothing reached.
    const int reached = Count() % kBlock;
    // With a count of 7, reached is 2: the left slider gets 1 and the right one 5 - 1 - 2 = 2. The
    // nodes read 6 to 10, the first two reached, and the chain at index 1 marks the break after 7.
    // The max keeps the left value from becoming -1 when nothing is reached.
    m_sliderLeft->SetValue(static_cast<float>(std::max(reached - 1, 0)));
    m_sliderRight->SetValue(static_cast<float>(kBlock - 1 - reached));
    for (int i = 0; i < kBlock; ++i) {
        m_chains.at(static_cast<std::size_t>(i))->SetActive(i == PlaceOfCount());
        m_nodes.at(static_cast<std::size_t>(i))->SetupForFailScreen(Count() - reached + i + 1, i < reached);
    }
}

void WinStreakSlot::Describe(Fields& fields) {
    fields.Optional("m_rewardId", m_rewardId);
    fields.Optional("m_icon", m_icon);
    fields.Optional("m_text", m_text);
    fields.Optional("m_nameText", m_nameText);
    fields.Optional("m_definition", m_definition);
}
