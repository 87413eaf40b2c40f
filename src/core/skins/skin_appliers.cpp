/*
 * Dresses an object according to the inventory held by its SkinProvider. The provider takes the
 * player's saved inventory, or BotRandomSkin gives it a random one, both in OnCreate, because the
 * appliers look for it just once, in OnStart. From then on each applier follows the inventory's
 * change event for its own category.
 */
#include "core/skins/skin_appliers.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(SkinProvider, -1);
REGISTER_COMPONENT(SkinMaterialApplier);
REGISTER_COMPONENT(SkinTemplateApplier);
REGISTER_COMPONENT(BotRandomSkin);

void SkinProvider::Describe(Fields& fields) {
    fields.Optional("m_isPlayerSkin", m_isPlayerSkin);
}

void SkinProvider::OnCreate() {
    if (!m_isPlayerSkin)
        return;
    const auto& record = QuillLibCoreShortcuts::Get<SkinManager>()->SkinSystemSaveData;
    // This shared pointer points at PlayerSkins but shares ownership of the whole record, so the
    // record lives as long as the provider holds it, and no copy is made.
    EquippedSkin = {record, &record->PlayerSkins};
}

Ref<SkinItem> SkinProvider::GetCurrentSkin(SkinCategory category) const {
    return EquippedSkin ? EquippedSkin->GetCurrentSkin(category) : nullptr;
}

void SkinApplier::Describe(Fields& fields) {
    fields.Required("m_skinCategory", m_skinCategory);
}

void SkinApplier::OnStart() {
    m_skinProvider = GetComponent<SkinProvider>();
    if (!m_skinProvider->EquippedSkin)
        return;
    m_skinProvider->EquippedSkin->OnSkinChanged.Add(this, &SkinApplier::OnSkinChanged);
    // The event reports later changes only, so the skin already worn is applied by hand.
    OnSkinChanged(m_skinCategory, m_skinProvider->GetCurrentSkin(m_skinCategory));
}

// An empty item is ignored, which leaves the previous look in place.
void SkinApplier::OnSkinChanged(SkinCategory category, const Ref<SkinItem>& item) {
    if (category == m_skinCategory && item)
        OnSkinUpdate(*item);
}

void SkinMaterialApplier::Describe(Fields& fields) {
    SkinApplier::Describe(fields);
    fields.Required("m_renderer", m_renderer);
}

void SkinMaterialApplier::OnSkinUpdate(const SkinItem& item) {
    m_renderer->SetMaterial(item.Material);
}

void SkinTemplateApplier::Describe(Fields& fields) {
    SkinApplier::Describe(fields);
    fields.Required("m_templateSpawnParent", m_templateSpawnParent);
    fields.Optional("m_lastHat", m_lastHat);
}

void SkinTemplateApplier::OnSkinUpdate(const SkinItem& item) {
    // The old object goes first, or two would be shown at once. An item without a template just
    // clears the place.
    if (m_lastHat)
        m_lastHat->Destroy();
    m_lastHat = item.Template ? Instantiate(item.Template, m_templateSpawnParent) : nullptr;
}

void BotRandomSkin::SkinList::Describe(Fields& fields) {
    fields.Optional("Skins", Skins);
}

void BotRandomSkin::Describe(Fields& fields) {
    fields.Optional("m_skinToUnlock", m_skinToUnlock);
}

void BotRandomSkin::OnCreate() {
    const auto outfit = std::make_shared<SkinInventory>();
    for (std::size_t category = 0; category < m_skinToUnlock.size(); ++category) {
        // The index serves as the category, so the order of the lists matters. An empty list
        // leaves its category without a skin and keeps its place for those after it.
        if (const std::vector<Ref<SkinItem>>& skins = m_skinToUnlock[category].Skins; !skins.empty())
            outfit->EquipSkin(static_cast<SkinCategory>(category),
                              skins[Random::Range(0, static_cast<int>(skins.size()))]);
    }
    GetComponent<SkinProvider>()->EquippedSkin = outfit;
}
