#pragma once

#include "engine/async/routine.h"
#include "ui_framework/views/ui_behaviour.h"

class CanvasGroup;
class ZombieInfo;
enum class EZombieType;
inline namespace QuillLib {
class CameraShakeProfile;
class TranslateTMP;
} // namespace QuillLib

/// A band across the HUD that names each boss as he sets out for the base. Those that come together are named in turn.
class BossCall : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    void OnBossArrived(ZombieInfo& boss);
    Routine Call();

    Ref<CanvasGroup> m_band;
    Ref<TranslateTMP> m_name;
    Ref<CameraShakeProfile> m_shakeProfile;

    std::vector<EZombieType> m_uncalled;
    RoutineHandle m_call;
};
