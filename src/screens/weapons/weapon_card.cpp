/*
 * Shows one weapon on a card and carries out the upgrade, unlock and trial effects that its
 * buttons ask for. InitializeCard stores the type and level, then calls the helpers that draw from
 * them; Refill reads the save again and takes the same path after a change. Gaining the focus
 * swaps the still picture for a live model and raises a static event. An upgrade or unlock runs in
 * a fixed order: WeaponManager changes the save, the card redraws, the effects play, and then the
 * event goes out, so listeners such as WeaponTryButton find the card up to date.
 */
#include "screens/weapons/weapon_card.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "screens/weapons/try_gun_popup_button.h"
#include "screens/weapons/weapon_display.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/preview/ui_3d_image.h"

REGISTER_COMPONENT(WeaponCard);

namespace {

constexpr int kLevelsPerStar = WeaponManager::kLevelsPerStar;
// The furthest turn to either side; at 1.5 radians per second a full sway there and back takes
// about 4.2 seconds.
constexpr float kSwayDegrees = 32;
constexpr float kSwayRadiansPerSecond = 1.5f;
constexpr float kPunchSeconds = 0.35f;

WeaponManager& Weapons() {
    return *Shortcuts::Get<WeaponManager>();
}

// Finishes running tweens first, so that a punch that interrupts another starts from the object's
// proper scale and not from a swollen one.
void Punch(Object& object, float amount) {
    Tween::CompleteAll(object);
    Tween::PunchScale(object, Vec3(amount), kPunchSeconds, 2).Unscaled();
}

} // namespace

void WeaponCard::Describe(Fields& fields) {
    fields.Required("m_weaponName", m_weaponName);
    fields.Required("m_description", m_description);
    fields.Required("m_levelText", m_levelText);
    fields.Required("m_weaponFireRate", m_weaponFireRate);
    fields.Required("m_damageLabel", m_damageLabel);
    fields.Required("m_weaponDamage", m_weaponDamage);
    fields.Required("m_upgradeableArrow", m_upgradeableArrow);
    fields.Required("m_starHolder", m_starHolder);
    fields.Required("m_UnlockNodeHolder", m_UnlockNodeHolder);
    fields.Required("m_lockIcon", m_lockIcon);
    fields.Required("trialTagObject", trialTagObject);
    fields.Required("m_equippedImage", m_equippedImage);
    fields.Required("m_takeButton", m_takeButton);
    fields.Required("starImages", starImages);
    fields.Required("unlockNodes", unlockNodes);
    fields.Required("crown", crown);
    fields.Required("disabledStar", disabledStar);
    fields.Required("enabledStar", enabledStar);
    fields.Required("disabledNode", disabledNode);
    fields.Required("enabledNode", enabledNode);
    fields.Required("m_weaponImage", m_weaponImage);
    fields.Required("m_liveModel", m_liveModel);
    fields.Required("m_canvasGroup", m_canvasGroup);
    fields.Required("m_upgradeFX", m_upgradeFX);
    fields.Required("m_starFX", m_starFX);
    fields.Optional("m_focusSound", m_focusSound);
    fields.Optional("m_starSound", m_starSound);
    fields.Optional("m_unlockSound", m_unlockSound);
    fields.Operation("SetAlpha", this, &WeaponCard::SetAlpha);
    fields.Operation("TryToAutoEquip", this, &WeaponCard::TryToAutoEquip);
}

// Until the first upgrade is recorded in the save, the flag stays false and no random number is
// drawn. The flag is static, so one draw holds for every card.
void WeaponCard::SetRVGateProbability() {
    IsRVUpgradeProbabilityMet = Shortcuts::SaveData().FirstWeaponUpgraded &&
                                Random::Value() <= Shortcuts::GameParameters().RevampedRVGateProbability.Value();
}

void WeaponCard::OnEnable() {
    Shortcuts::Get<PlayerController>()->OnSwitchWeapon.Add(this, &WeaponCard::OnSwitchWeapon);
    Shortcuts::Inventory().RegisterOnMoneyChange(Shortcuts::MainCurrency(), {this, &WeaponCard::SetUpgradeArrow});
}

void WeaponCard::OnDisable() {
    // The player is looked up again and tested, because it may already be gone when the card is
    // disabled.
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        player->OnSwitchWeapon.Remove(this, &WeaponCard::OnSwitchWeapon);
}

void WeaponCard::OnUpdate() {
    if (!m_isFocused)
        return;
    // Unscaled time keeps the model swaying while the game's own time is slowed or stopped.
    m_swaySeconds += Time::UnscaledDelta();
    const float angle = kSwayDegrees * std::sin(m_swaySeconds * kSwayRadiansPerSecond);
    // Each frame's angle is applied to the stored resting pose, not to the current rotation, so
    // the turns don't add up.
    m_liveModel->InstancedObject()->Child(0)->SetLocalRotation(Math::AngleAxis(angle, Math::kUp) * m_restingPose);
    m_liveModel->SetDirty();
}

void WeaponCard::InitializeCard(const WeaponBase& weaponBase, int fireRate, int damage, WeaponType weaponType,
                                int level) {
    // Both fields must be set before the helpers below run, since those read them and not the
    // parameters.
    type = weaponType;
    weaponLevel = level;
    Owner().SetName(fmt::format("Card_{}", EnumName(type)));
    m_weaponName->SetTextFast(GetTranslatedWeaponKey(weaponBase.WeaponObject().Name()));
    m_description->SetTextFast(weaponBase.UIDescriptionKey);
    // Levels count from 0 but are shown from 1: level 0 reads as 1. The top level gets its own
    // text.
    m_levelText->SetTextFast(level < WeaponManager::kMaxLevel ? "ui_weapon_level" : "ui_max", level + 1);
    m_weaponFireRate->SetText(std::to_string(fireRate));
    WeaponDisplay::NameDamage(*m_damageLabel, type, level);
    m_weaponDamage->SetText(std::to_string(damage));
    ShowWhetherInHand();
    UpdateWeaponTexture();
    SetupWeaponStars();
    SetupUnlockNodes();
    SetUpgradeArrow();
    ShowLook();
}

// weaponLevel is a copy, so it goes stale once WeaponManager changes the save. This must run
// before anything that relies on the new level, such as CelebrateUpgrade.
void WeaponCard::Refill() {
    const int level = Shortcuts::SaveData().AllWeaponData[type].Level;
    InitializeCard(*Weapons().GetWeaponTemplate(type), WeaponDisplay::FireRate(type, level),
                   WeaponDisplay::Damage(type, level), type, level);
}

// Chooses between three looks: unlocked, on trial, and locked, which is a black silhouette with a
// lock. Ownership wins over a trial, so buying the weapon on trial removes the crown and tag. The
// tint goes to both the still and the live model, because the focus can swap them at any time.
void WeaponCard::ShowLook() {
    const bool unlocked = IsUnlocked();
    const bool onTrial = !unlocked && IsOnTrial();
    const Color tint = unlocked || onTrial ? Color::White() : Color{0, 0, 0, 1};
    m_weaponImage->SetColor(tint);
    m_liveModel->RawImage()->SetColor(tint);
    m_lockIcon->SetActive(!unlocked && !onTrial);
    m_starHolder->SetActive(unlocked);
    m_UnlockNodeHolder->SetActive(unlocked);
    crown->Owner().SetActive(onTrial);
    trialTagObject->SetActive(onTrial);
}

void WeaponCard::UpdateWeaponTexture() {
    m_weaponImage->SetTexture(WeaponDisplay::Picture(type));
    m_weaponImage->SetEnabled(!m_isFocused);
    m_liveModel->Owner().SetActive(m_isFocused);
    // Without the focus the preview is given no object, so only the card in focus asks for a live
    // model.
    m_liveModel->ChangePreviewObject(m_isFocused ? WeaponDisplay::Placeholder(type) : nullptr, "default");
    // The pose is read as soon as the model is set, before OnUpdate has turned it; every later
    // sway is built on it.
    if (m_isFocused)
        m_restingPose = m_liveModel->InstancedObject()->Child(0)->LocalRotation();
}

// Whole division counts the finished stars. If a star took 5 levels, level 7 would light one star
// here and, from the remainder, two nodes in SetupUnlockNodes.
void WeaponCard::SetupWeaponStars() {
    for (int star = 0; star < std::ssize(starImages); ++star)
        starImages[star]->SetSprite(star < weaponLevel / kLevelsPerStar ? enabledStar : disabledStar);
}

void WeaponCard::SetupUnlockNodes() {
    // A top level that completes a star leaves a remainder of 0, which would show an empty row, so
    // the top level lights every node.
    const bool full = weaponLevel >= WeaponManager::kMaxLevel;
    for (int node = 0; node < std::ssize(unlockNodes); ++node)
        unlockNodes[node]->SetSprite(full || node < weaponLevel % kLevelsPerStar ? enabledNode : disabledNode);
}

// Also runs whenever the main currency changes. The checks go from left to right, so no cost is
// asked for at the top level, where there is no next upgrade.
void WeaponCard::SetUpgradeArrow() {
    m_upgradeableArrow->SetActive(IsUnlocked() && weaponLevel < WeaponManager::kMaxLevel &&
                                  WeaponSale::CanAfford(WeaponSale::Payment::Coins, GetUpgradeCost()));
}

void WeaponCard::SetAlpha(float alpha) {
    m_canvasGroup->SetAlpha(alpha);
}

void WeaponCard::SetFocus(bool focused) {
    if (focused == m_isFocused)
        return;
    if (focused) {
        // The switch is requested before the card is redrawn. Should it take effect later,
        // OnSwitchWeapon brings the marks up to date.
        TryToAutoEquip();
        return FocusWithoutEquipping();
    }
    m_isFocused = false;
    ShowWhetherInHand();
    UpdateWeaponTexture();
}

// Unlike SetFocus, it doesn't test for a card that already has the focus: calling it again replays
// the sound and raises the event again. The flag is set first because the helpers read it, and the
// event comes last.
void WeaponCard::FocusWithoutEquipping() {
    m_isFocused = true;
    // The sine starts from 0, so the model begins in its resting pose and doesn't jump.
    m_swaySeconds = 0;
    Audio::Play(m_focusSound);
    ShowWhetherInHand();
    UpdateWeaponTexture();
    SetUpgradeArrow();
    OnFocusChanged(*this);
}

// A locked weapon can be taken only while its trial lasts. A weapon already in hand causes no
// request.
void WeaponCard::TryToAutoEquip() {
    if ((IsUnlocked() || IsOnTrial()) && Shortcuts::SaveData().CurrentWeapon != type)
        Shortcuts::Get<PlayerController>()->RequestSwitch(type);
}

// Both types are ignored: each card compares itself with CurrentWeapon, so the save must hold the
// new weapon by the time this is called.
void WeaponCard::OnSwitchWeapon(WeaponType /*from*/, WeaponType /*to*/) {
    ShowWhetherInHand();
}

void WeaponCard::ShowWhetherInHand() {
    const bool isInHand = Shortcuts::SaveData().CurrentWeapon == type;
    m_equippedImage->SetActive(isInHand);
    m_takeButton->SetActive(m_isFocused && !isInHand && (IsUnlocked() || IsOnTrial()));
}

void WeaponCard::OnUpgrade() {
    // Beyond the top level a weapon has no stats.
    if (!m_isFocused || weaponLevel >= WeaponManager::kMaxLevel)
        return;
    Weapons().UpgradeWeapon(type);
    Refill();
    CelebrateUpgrade();
    // The flag is drawn again before the event, so that a listener choosing the next offer reads
    // the new value.
    SetRVGateProbability();
    OnWeaponUpgraded(*this);
}

void WeaponCard::OnBuy() {
    if (!m_isFocused)
        return;
    Weapons().UnlockWeapon(type);
    Refill();
    CelebrateUnlock();
    // Listeners hear of the unlock before the weapon is requested for the player's hand.
    OnWeaponUnlocked(*this);
    TryToAutoEquip();
}

// The trial must already be recorded in TryGunPopupButton, or the redraw would still show a locked
// weapon. It raises no event.
void WeaponCard::OnTry() {
    if (!m_isFocused)
        return;
    Refill();
    CelebrateUnlock();
}

void WeaponCard::CelebrateUpgrade() {
    m_upgradeFX->Play();
    Punch(m_liveModel->Owner(), 0.2f);
    Punch(m_weaponDamage->Owner(), 0.4f);
    Punch(m_weaponFireRate->Owner(), 0.4f);
    // weaponLevel is already the new level. If a star took 5 levels, reaching level 8 would leave
    // 3, and the third node, at index 2, is punched. A remainder of 0 means that a star was
    // completed.
    if (const int nodes = weaponLevel % kLevelsPerStar; nodes > 0)
        return Punch(unlockNodes.at(nodes - 1)->Owner(), 0.5f);

    // With the same 5, level 10 gives index 1, the second star. This needs a level above 0, which
    // holds after an upgrade.
    Object& star = starImages.at(weaponLevel / kLevelsPerStar - 1)->Owner();
    WeaponDisplay::PopStar(star);
    m_starFX->Owner().SetPosition(star.Position());
    m_starFX->Play();
    Audio::Play(m_starSound);
}

void WeaponCard::CelebrateUnlock() {
    Punch(m_liveModel->Owner(), 0.35f);
    // The star effect is shared with CelebrateUpgrade, which moves it to a star, so each use
    // places it before playing.
    m_starFX->Owner().SetPosition(m_weaponImage->Position());
    m_starFX->Play();
    Audio::Play(m_unlockSound);
}

int WeaponCard::GetUpgradeCost() const {
    return Weapons().GetUpgradeCost(type);
}

int WeaponCard::GetBuyCost() const {
    return Weapons().GetWeaponTemplate(type)->GetUnlockCost();
}

// Looks at the level being bought, not the present one: with 5 levels to a star, it is true at
// level 4.
bool WeaponCard::IsNextUpgradeOnlyFromRV() const {
    return Shortcuts::GameParameters().RevampedRVGateOnFifth.Value() && (weaponLevel + 1) % kLevelsPerStar == 0;
}

bool WeaponCard::IsUnlocked() const {
    return Shortcuts::SaveData().AllWeaponData[type].Unlocked;
}

// The trial weapon has a default and keeps its value when the time runs out, so a match alone
// doesn't mean that a trial is running; IsOnTrial checks both.
bool WeaponCard::IsWeaponCardContainingTrialWeapon() const {
    return Shortcuts::Get<TryGunPopupButton>()->GetTrialWeapon() == type;
}

bool WeaponCard::IsOnTrial() const {
    return !Shortcuts::Get<TryGunPopupButton>()->IsTryingWeaponTimeExpired() && IsWeaponCardContainingTrialWeapon();
}
