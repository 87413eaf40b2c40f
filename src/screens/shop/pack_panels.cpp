/*
 * Decides what the shop shows by what the player owns and by the variant that applies to them.
 * Panels, folds and single objects are switched from the product holdings and the unlock flags in
 * the save. `ProductOwnership` and `ProductFold` read the holdings again at each showing, and a
 * fold also remembers an explicit choice. The variant swappers wait for the player's segmentation
 * and then activate one of their layouts.
 */
#include "screens/shop/pack_panels.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/products/product_holdings.h"
#include "economy/skins/player_skin.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/scroll_view.h"
#include "remote_config/tuning/player_segmentation.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(CharacterPack);
REGISTER_COMPONENT(WeaponPack);
REGISTER_COMPONENT(ProductOwnership);
REGISTER_COMPONENT(ProductFold);
REGISTER_COMPONENT(NoGemOfferInUI);
REGISTER_COMPONENT(IAP_VariantSwapper);
REGISTER_COMPONENT(Ad_VariantSwapper);

namespace {

constexpr int kVariantWithoutAdIcon = 1;
constexpr int kLateLevelIndex = 29;
constexpr int kLateNoAdsVariant = 2;

const ProductHoldings& Holdings() {
    return *Shortcuts::Get<ProductHoldings>();
}

bool IsSkinLocked(EPlayerSkinType skin) {
    return !Shortcuts::SaveData().PlayerSkinData[skin].Unlocked;
}

bool IsWeaponLocked(WeaponType weapon) {
    return !Shortcuts::SaveData().AllWeaponData[weapon].Unlocked;
}

} // namespace

void CharacterPack::Describe(Fields& fields) {
    fields.Required("m_skinGiven", m_skinGiven);
    fields.Required("m_characterPanel", m_characterPanel);
}

void CharacterPack::UnlockSkins() {
    for (const EPlayerSkinType skin : m_skinGiven) {
        // Skins that are already unlocked are skipped, so that their `Seen` mark is not taken
        // back.
        if (!IsSkinLocked(skin))
            continue;
        Shortcuts::Get<PlayerSkin>()->UnlockSkin(skin);
        Shortcuts::SaveData().PlayerSkinData[skin].Seen = false;
    }
}

void CharacterPack::Refresh() {
    // The panel stays for a holder of the pack, and for anyone who lacks one of the skins. It goes
    // when all were unlocked in other ways and the pack is not held.
    m_characterPanel->SetActive(std::ranges::any_of(m_skinGiven, IsSkinLocked) ||
                                Holdings().Holds(Products::kCharacterPackOne));
}

void WeaponPack::Describe(Fields& fields) {
    fields.Required("m_weaponGiven", m_weaponGiven);
    fields.Required("m_weaponPanel", m_weaponPanel);
}

void WeaponPack::UnlockWeapons() {
    for (const WeaponType weapon : m_weaponGiven)
        Shortcuts::Get<WeaponManager>()->UnlockWeapon(weapon);
}

void WeaponPack::Refresh() {
    m_weaponPanel->SetActive(std::ranges::any_of(m_weaponGiven, IsWeaponLocked) ||
                             Holdings().Holds(Products::kWeaponPackOne));
}

void ProductOwnership::Describe(Fields& fields) {
    fields.Optional("m_productId", m_productId);
    fields.Optional("m_whenHeld", m_whenHeld);
    fields.Optional("m_whenNotHeld", m_whenNotHeld);
}

bool ProductOwnership::IsHeld() const {
    // The product id is optional, and an entry without one answers for no-ads.
    return m_productId.empty() ? Holdings().HoldsNoAds() : Holdings().Holds(m_productId);
}

void ProductOwnership::OnShow() {
    const bool held = IsHeld();
    for (const Ref<Object>& object : m_whenHeld)
        object->SetActive(held);
    for (const Ref<Object>& object : m_whenNotHeld)
        object->SetActive(!held);
}

void ProductFold::Describe(Fields& fields) {
    fields.Required("m_list", m_list);
    fields.Required("m_ownedMark", m_ownedMark);
    fields.Required("m_chevron", m_chevron);
    fields.Operation("Toggle", this, &ProductFold::Toggle);
}

void ProductFold::OnShow() {
    // Inactive children have to be included, since a closed list is inactive itself. `all_of` is
    // true for an empty range, so a list without any products counts as owned.
    const bool holdsAll = std::ranges::all_of(m_list->GetComponentsInChildren<ProductOwnership>(Inactive::Include),
                                              [](const auto& product) { return product->IsHeld(); });
    m_ownedMark->SetActive(holdsAll);
    // An earlier choice wins. Without one, two of three products held leaves the list open, and
    // three of three closes it.
    Show(m_choice.value_or(!holdsAll));
}

void ProductFold::SetOpen(bool open) {
    m_choice = open;
    Show(open);
}

/// The line is often the last thing in the window, so what opens under it is brought into view.
void ProductFold::Toggle() {
    constexpr float kShareLeftAbove = 0.05f;
    // The list's own state is inverted, not `m_choice`, which is empty until the first choice even
    // when the list is open.
    SetOpen(!m_list->IsActiveSelf());
    if (m_list->IsActiveSelf())
        GetComponentInParent<ScrollView>()->GlideTo(Owner(), kShareLeftAbove);
}

void ProductFold::Show(bool open) {
    // `m_choice` is left alone here, so that the default taken in `OnShow` does not count as a
    // choice.
    m_list->SetActive(open);
    m_chevron->SetLocalEulerAngles({0, 0, open ? -90 : 0});
}

void NoGemOfferInUI::OnShow() {
    UIViewManager::DisableCoinPanelInteraction(true);
}

void NoGemOfferInUI::OnHidden() {
    // This undoes the call in `OnShow`, so the two must stay paired.
    UIViewManager::DisableCoinPanelInteraction(false);
}

void IAP_VariantSwapper::Describe(Fields& fields) {
    fields.Required("m_variants", m_variants);
    fields.Required("m_type", m_type);
    fields.Optional("m_addIcon", m_addIcon);
}

void IAP_VariantSwapper::OnCreate() {
    // Two of the types read the segmentation treatment from the save, so the selection waits for
    // this event.
    PlayerSegmentation::OnPlayerSegmented.Add(this, &IAP_VariantSwapper::HandleVariants);
}

void IAP_VariantSwapper::HandleVariants() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const PlayerSegmentationTreatment& treatment = Shortcuts::SaveData().SegmentationTreatment;
    switch (m_type) {
    case IAP_VariantType::Ads:
        return SelectVariant(parameters.NoAdsVariant);
    case IAP_VariantType::Subscription:
        return SelectVariant(parameters.SubscriptionVariant);
    case IAP_VariantType::WeaponPack:
        return SelectVariant(parameters.WeaponPackVariant);
    case IAP_VariantType::StarterPack:
        SelectVariant(treatment.StarterPackVariant);
        return SetAdIcon(treatment.StarterPackVariant);
    case IAP_VariantType::PremiumPack:
        SelectVariant(treatment.PremiumPackVariant);
        return SetAdIcon(treatment.PremiumPackVariant);
    }
    SelectVariant(0);
}

void IAP_VariantSwapper::SelectVariant(int id) {
    // An id past the end falls back to the first: with three variants, 3 shows variant 0.
    const int shown = id < std::ssize(m_variants) ? id : 0;
    for (int i = 0; i < std::ssize(m_variants); ++i)
        m_variants[i]->SetActive(i == shown);
}

void IAP_VariantSwapper::SetAdIcon(int id) {
    m_addIcon->SetActive(id != kVariantWithoutAdIcon);
}

void Ad_VariantSwapper::HandleVariants() {
    IAP_VariantSwapper::HandleVariants();
    // From index 29 on the base class's selection is replaced. A `NoAdsVariant` of 0 or 1 becomes
    // 2, while 3 stays 3, and an id past the end of the list still falls back to the first.
    if (Shortcuts::LevelManager().CurrentLevelIndex() >= kLateLevelIndex)
        SelectVariant(std::max(kLateNoAdsVariant, Shortcuts::GameParameters().NoAdsVariant.Value()));
}
