#include "world/intro/first_world_scenario.h"

#include "combat/effects/death_fx.h"
#include "combat/player/player_controller.h"
#include "combat/projectiles/bell_bullets.h"
#include "combat/weapons/throwable_weapons.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/camera/h_camera_follower.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/util/easing.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/physics/rigidbody.h"
#include "screens/story/story_panel_screen.h"
#include "services/ads/ad_manager.h"
#include "ui_framework/widgets/health_bar.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/base/barricade.h"
#include "world/intro/scenario_zombies.h"
#include "world/worlds/inplace_fog.h"
#include "world/worlds/story_board_manager.h"

REGISTER_COMPONENT(FirstWorldScenario);

namespace {

constexpr float kBlendRate = 0.3f; ///< Of the zoom and the fog, per scaled second.
constexpr float kCloseFov = 30;
constexpr float kChaseFov = 50;
constexpr float kLiftedFogStart = 60;

constexpr float kDebrisForce = 300;
constexpr float kDebrisRadius = 50;
constexpr float kDebrisLift = 0.5f;
constexpr float kDebrisSeconds = 5;
constexpr float kBlastDepth = 1.5f;
constexpr float kBlastTrauma = 0.5f;
constexpr float kBlastImpulse = 10;
constexpr float kBlastTorque = 4;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

HCameraFollower& Follower() {
    return *Shortcuts::Get<HCameraFollower>();
}

bool IsDynamiteChosen() {
    return Shortcuts::SaveData().CurrentWeapon == WeaponType::DYNAMITE;
}

void SetHealthBarShown(bool shown) {
    if (const Ref<HealthBar>& bar = Player().HealthBar())
        bar->Owner().SetActive(shown);
}

void CutTo(Vec3 localPosition, const Quat& localRotation) {
    Follower().Owner().SetLocalPosition(localPosition);
    Follower().Owner().SetLocalRotation(localRotation);
    Follower().SetForceUpdate(true);
}

Routine Blend(float from, float to, std::function<void(float)> apply) {
    for (float progress = 0; progress < 1;) {
        progress += Time::Delta() * kBlendRate;
        apply(from + (to - from) * Easing::Ease(EasingType::QUAD_OUT, progress));
        co_await NextFrame();
    }
}

void BlowAway(ZombieInfo& zombie, Vec3 blast) {
    const Ref<Ragdoll> ragdoll = Ragdoll::Spawn(zombie);
    const Vec3 away = zombie.Position() - blast;
    const float up = Random::Range(2.5f, 3.0f);
    ragdoll->ApplyImpulse(Vec3{away.x * Random::Range(0.9f, 1.1f), up, away.z * Random::Range(0.9f, 1.1f)} *
                          kBlastImpulse);
    ragdoll->ApplyTorque((Vec3{Random::Value(), Random::Value(), Random::Value()} - 0.5f) * kBlastTorque);
    Shortcuts::Get<CrowdController>()->UnregisterZombie(zombie, true);
}

} // namespace

void FirstWorldScenario::Describe(Fields& fields) {
    fields.Required("m_dynamiteTarget", m_dynamiteTarget);
    fields.Required("m_bridgeFull", m_bridgeFull);
    fields.Required("m_bridgeBroken", m_bridgeBroken);
    fields.Required("m_bridgeShatter", m_bridgeShatter);
    fields.Required("m_bridgeSlowmo", m_bridgeSlowmo);
    fields.Required("m_shakeProfile", m_shakeProfile);
    fields.Required("m_zombieCluster", m_zombieCluster);
    fields.Optional("m_explosionSound", m_explosionSound);
    fields.Required("m_barricadeToRepair", m_barricadeToRepair);
    fields.Optional("m_gateObstacles", m_gateObstacles);
    fields.Operation("SetupPlayer", this, &FirstWorldScenario::SetupPlayer);
    fields.Operation("ZoomOut", this, &FirstWorldScenario::ZoomOut);
    fields.Operation("SetFog", this, &FirstWorldScenario::SetFog);
    fields.Operation("RepairBarricadeAnimation", this, &FirstWorldScenario::RepairBarricadeAnimation);
    fields.Operation("ShowHealthBar", this, &FirstWorldScenario::ShowHealthBar);
    fields.Operation("EquipDynamite", this, &FirstWorldScenario::EquipDynamite);
    fields.Operation("Face", this, &FirstWorldScenario::Face);
    fields.Operation("LookBack", this, &FirstWorldScenario::LookBack);
    fields.Operation("FilmFrom", this, &FirstWorldScenario::FilmFrom);
    fields.Operation("FilmAsUsual", this, &FirstWorldScenario::FilmAsUsual);
    fields.Operation("OpenGate", this, &FirstWorldScenario::OpenGate);
    fields.Operation("SkipToEnd", this, &FirstWorldScenario::SkipToEnd);
}

void FirstWorldScenario::SetupPlayer() {
    m_hasBegun = true;
    Shortcuts::Get<StoryPanelScreen>()->ShowStoryPanel(Shortcuts::Get<StoryBoardManager>()->Opening, nullptr);
    StartRoutine(PlayerRoutine());
}

Routine FirstWorldScenario::PlayerRoutine() {
    SetHealthBarShown(false);
    Player().PreventShoot.AddToken(this);
    // The story panel stops game time, so the touch that closes it still gets through.
    co_await Seconds(0.016);
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
    co_await Seconds(3);

    Player().PreventShoot.RemoveToken(this);
    Player().OverrideRotation(Math::kForward);
    co_await Until(IsDynamiteChosen);
    Player().PreventShoot.AddToken(this);
    co_await Until([] { return static_cast<bool>(Player().CurrentWeapon().As<ThrowableDynamite>()); });

    const Ref<ThrowableDynamite> dynamite = Player().CurrentWeapon().As<ThrowableDynamite>();
    const ThrowableDynamite::BulletSlot thrown = dynamite->WatchLastBullet();
    dynamite->OverrideTargetPosition(m_dynamiteTarget->Position());
    // A throw needs a target, but this one goes to the bridge whoever that is.
    const ZombiePtr nobody[1];
    dynamite->Shoot(nobody, 1, 0);
    co_await Until([thrown] { return static_cast<bool>(*thrown); });
    StartRoutine(ExplodeBridge(*thrown));
    co_await Seconds(2);

    Player().ResetRotationOverride();
    Player().PreventShoot.RemoveToken(this);
}

Routine FirstWorldScenario::ExplodeBridge(Ref<BellExplosiveBullet> explosive) {
    co_await While([explosive] { return explosive && explosive->Owner().IsActive(); });

    const Vec3 blast = m_dynamiteTarget->Position();
    BreakBridge();
    ScatterDebris(blast);
    for (const Ref<DeathFX>& effect : DeathFX::AllDeathFX) {
        if (effect)
            effect->Clear();
    }
    Audio::Play(m_explosionSound);
    Shortcuts::Get<SlowmoManager>()->SlowMoPulse(m_bridgeSlowmo);
    m_shakeProfile->AddTrauma(kBlastTrauma);
    for (const ZombiePtr& zombie : m_zombieCluster->GetSpawnedZombies())
        BlowAway(*zombie, blast);
}

void FirstWorldScenario::BreakBridge() {
    m_bridgeFull->SetActive(false);
    m_bridgeBroken->SetActive(true);
}

void FirstWorldScenario::ScatterDebris(Vec3 blast) {
    m_bridgeShatter->SetActive(true);
    for (const Ref<Rigidbody>& body : m_bridgeShatter->GetComponentsInChildren<Rigidbody>()) {
        body->AddExplosionForce(kDebrisForce, blast - Math::kUp * kBlastDepth, kDebrisRadius, kDebrisLift);
        const Ref<Object> piece = body->Owner();
        Tween::Scale(piece, 0, 0.3f).Delay(kDebrisSeconds).OnComplete([piece] { piece->Destroy(); });
    }
}

Routine FirstWorldScenario::ZoomRoutine() {
    const auto setFov = [](float fov) { Follower().SetOverrideFOV(fov); };
    m_usualFov = Follower().GetFOV();
    setFov(kCloseFov);
    co_await Seconds(2.1);
    // The dynamite may come and go while the first blend runs.
    bool hadDynamite = false;
    co_await Blend(kCloseFov, kChaseFov, [&](float fov) {
        setFov(fov);
        hadDynamite |= IsDynamiteChosen();
    });
    if (!hadDynamite)
        co_await Until(IsDynamiteChosen);
    co_await Blend(kChaseFov, *m_usualFov, setFov);
    m_usualFov.reset();
}

Routine FirstWorldScenario::FogRoutine(Ref<InplaceFog> fog) {
    m_fog = fog;
    m_usualFogStart = fog->FogStart();
    fog->SetFogStart(kLiftedFogStart);
    co_await Seconds(2);
    co_await Blend(kLiftedFogStart, m_usualFogStart, [fog](float start) { fog->SetFogStart(start); });
    m_fog = nullptr;
}

Routine FirstWorldScenario::RepairRoutine() {
    Player().OverrideRotation(Math::kForward);
    co_await Seconds(0.3);
    CloseGate();
    co_await Seconds(0.5);
    Player().ResetRotationOverride();
}

void FirstWorldScenario::OpenGate() {
    m_barricadeToRepair->ScenarioSetOpen();
    for (const Ref<Object>& obstacle : m_gateObstacles) {
        if (obstacle->IsActiveSelf()) {
            obstacle->SetActive(false);
            m_clearedObstacles.push_back(obstacle);
        }
    }
}

void FirstWorldScenario::CloseGate() {
    // With a single entrance, this gate is walled up instead.
    if (m_barricadeToRepair->Owner().IsActive())
        m_barricadeToRepair->ScenarioRepair();
    for (const Ref<Object>& obstacle : std::exchange(m_clearedObstacles, {}))
        obstacle->SetActive(true);
}

void FirstWorldScenario::ShowHealthBar() {
    SetHealthBarShown(true);
    const Ref<AdManager> ads = Shortcuts::Get<AdManager>();
    const Delegate<> loadBanner(ads.Get(), &AdManager::LoadBanner);
    ads->OnInitializedEvent.Remove(loadBanner);
    ads->OnInitializedEvent.Add(loadBanner);
}

void FirstWorldScenario::EquipDynamite() {
    Player().SwitchToWeapon(WeaponType::DYNAMITE, false);
}

void FirstWorldScenario::Face(Ref<Object> target) {
    Player().OverrideRotation(Math::Flat(target->Position() - Player().Position()));
}

void FirstWorldScenario::LookBack(float metres) {
    Follower().SetTargetOffset(-Math::kForward * metres);
}

void FirstWorldScenario::FilmFrom(Ref<Object> viewpoint) {
    if (!m_usualViewpoint)
        m_usualViewpoint.emplace(Follower().Owner().LocalPosition(), Follower().Owner().LocalRotation());
    CutTo(viewpoint->LocalPosition(), viewpoint->LocalRotation());
}

void FirstWorldScenario::FilmAsUsual() {
    if (const auto usual = std::exchange(m_usualViewpoint, std::nullopt))
        CutTo(usual->first, usual->second);
}

void FirstWorldScenario::SkipToEnd() {
    BreakBridge();
    if (!std::exchange(m_hasBegun, false))
        return;

    StopAllRoutines();
    Shortcuts::Get<StoryPanelScreen>()->HideDialogue();
    for (const ZombiePtr& zombie : m_zombieCluster->GetSpawnedZombies())
        Shortcuts::Get<CrowdController>()->UnregisterZombie(*zombie, true);
    CloseGate();
    LookBack(0);
    FilmAsUsual();
    ShowHealthBar();
    if (m_usualFov)
        Follower().SetOverrideFOV(*m_usualFov);
    if (m_fog)
        m_fog->SetFogStart(m_usualFogStart);

    Player().ResetRotationOverride();
    if (Player().PreventShoot.IsHeldBy(this))
        Player().PreventShoot.RemoveToken(this);
    if (IsDynamiteChosen())
        Player().SwitchToWeapon(Shortcuts::SaveData().LastEquippedUnlockedWeapon, true);
}
