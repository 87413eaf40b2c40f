#include "screens/skins/player_skin_grid.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/skins/player_skin.h"
#include "economy/skins/player_skin_reference.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "screens/skins/player_skin_carousel.h"

REGISTER_COMPONENT(PlayerSkinSlot);
REGISTER_COMPONENT(PlayerSkinGridSlotProvider);
REGISTER_COMPONENT(SkinUnlockInfo);
REGISTER_COMPONENT(SkinTab);

namespace {

using Condition = PlayerSkinReference::UnlockConditionType;

const PlayerSkinReference& Catalogue() {
    return *Shortcuts::Get<PlayerSkinReference>();
}

Condition ConditionOf(EPlayerSkinType skin) {
    return Catalogue().PlayerSkinObtentionType.at(static_cast<std::size_t>(skin));
}

PlayerSkinData& RecordOf(EPlayerSkinType skin) {
    return Shortcuts::SaveData().PlayerSkinData[skin];
}

const char* HintKey(Condition condition) {
    switch (condition) {
    case Condition::DAILY_MISSION:
        return "ui_unlock_in_daily_missions";
    case Condition::DAILY_REWARD:
        return "ui_unlock_in_daily_rewards";
    case Condition::ACHIEVEMENT:
        return "ui_unlock_in_achievements";
    default:
        return "";
    }
}

} // namespace

void PlayerSkinSlot::Describe(Fields& fields) {
    fields.Required("m_rawImage", m_rawImage);
    fields.Required("m_backgroundImage", m_backgroundImage);
    fields.Required("m_equippedImage", m_equippedImage);
    fields.Required("m_lockIcon", m_lockIcon);
    fields.Required("m_unseenMarker", m_unseenMarker);
    fields.Required("m_lockedColor", m_lockedColor);
    fields.Required("m_lockedBackgroundColor", m_lockedBackgroundColor);
    fields.Required("m_unlockedBackgroundColor", m_unlockedBackgroundColor);
    fields.Operation("OnClick", this, &PlayerSkinSlot::OnClick);
}

void PlayerSkinSlot::Setup(EPlayerSkinType type) {
    m_playerSkinType = type;
    const SkinPreviewOutput& preview = Catalogue().SkinPreviewTextures.at(static_cast<std::size_t>(type));
    m_rawImage->SetSprite(preview.Figure);
    m_rawImage->SetMaterial(preview.Material);
    SetIsEquipped(type == Shortcuts::SaveData().CurrentPlayerSkin);
    RefreshState();
}

void PlayerSkinSlot::RefreshState() {
    const PlayerSkinData& record = RecordOf(m_playerSkinType);
    m_rawImage->SetColor(record.Unlocked ? Color::White() : m_lockedColor);
    m_backgroundImage->SetColor(record.Unlocked ? m_unlockedBackgroundColor : m_lockedBackgroundColor);
    m_lockIcon->SetActive(!record.Unlocked);
    m_unseenMarker->SetActive(record.Unlocked && !record.Seen);
    Owner().SetActive(record.Unlocked || ConditionOf(m_playerSkinType) != Condition::RANDOM);
}

UIButton::FeedbackType PlayerSkinSlot::GetFeedback() {
    const bool isHero = PlayerSkin::GetSkinCategory(m_playerSkinType) == EPlayerSkinCategory::MESH;
    return UIButton::FeedbackFor(isHero || RecordOf(m_playerSkinType).Unlocked);
}

void PlayerSkinSlot::OnClick() {
    if (GetFeedback() == UIButton::FeedbackType::FAILURE)
        return Shortcuts::Get<SkinUnlockInfo>()->Show(Position(), m_playerSkinType);
    Shortcuts::Get<PlayerSkinCarousel>()->FocusOnSkin(m_playerSkinType, false);
    if (!RecordOf(m_playerSkinType).Unlocked)
        return;
    Shortcuts::Get<PlayerSkin>()->ApplySkin(m_playerSkinType);
    RecordOf(m_playerSkinType).Seen = true;
    RefreshState();
}

void PlayerSkinGridSlotProvider::Describe(Fields& fields) {
    fields.Required("m_slotTemplate", m_slotTemplate);
}

void PlayerSkinGridSlotProvider::OnStart() {
    PlayerSkin& skins = *Shortcuts::Get<PlayerSkin>();
    skins.OnPlayerSkinChanged.Add(this, &PlayerSkinGridSlotProvider::OnPlayerSkinChanged);
    // For the tiles: one that is hidden never has a first frame in which to listen.
    skins.OnPlayerSkinUnlocked.Add(this, &PlayerSkinGridSlotProvider::OnPlayerSkinUnlocked);
    m_playerSkinTypes = Catalogue().InventoryPlayerSkinOrder;
}

void PlayerSkinGridSlotProvider::Refresh() {
    for (const EPlayerSkinType skin : m_playerSkinTypes) {
        Ref<PlayerSkinSlot>& slot = m_playerSkinSlots[skin];
        if (!slot) {
            slot = Instantiate(m_slotTemplate, Owner())->GetComponent<PlayerSkinSlot>();
            slot->Owner().SetName(fmt::format("Skin_{}", EnumName(skin)));
        }
        slot->Setup(skin);
    }
}

void PlayerSkinGridSlotProvider::OnPlayerSkinChanged(EPlayerSkinType skin) {
    for (const auto& [type, slot] : m_playerSkinSlots)
        slot->SetIsEquipped(type == skin);
}

void PlayerSkinGridSlotProvider::OnPlayerSkinUnlocked() {
    for (const auto& [type, slot] : m_playerSkinSlots)
        slot->RefreshState();
}

void SkinUnlockInfo::OnCreate() {
    UnlockNote::OnCreate();
    Shortcuts::InitSingleton(this);
}

void SkinUnlockInfo::Show(Vec3 worldPos, EPlayerSkinType skinType) {
    m_text->SetKey(HintKey(ConditionOf(skinType)));
    ShowAt(worldPos);
}

void SkinTab::Describe(Fields& fields) {
    fields.Required("m_unseenMarker", m_unseenMarker);
}

void SkinTab::VisibleUpdate() {
    m_unseenMarker->SetActive(std::ranges::any_of(Shortcuts::SaveData().PlayerSkinData, [](const auto& entry) {
        return entry.second.Unlocked && !entry.second.Seen;
    }));
}
