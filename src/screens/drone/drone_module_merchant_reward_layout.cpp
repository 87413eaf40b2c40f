/*
 * Lays out a model for each saved offer and closes a shutter once nothing is left to buy.
 * RefreshLayout rebuilds the whole row from the save, while OnModuleBought removes a single model
 * with an animation. Both end by reading the Sold flags for the shutter, so an offer must be
 * marked before its purchase is announced here.
 */
#include "screens/drone/drone_module_merchant_reward_layout.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "ui_framework/widgets/object_in_ui.h"
#include "ui_framework/widgets/view_followers.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_reward.h"

REGISTER_COMPONENT(DroneModuleMerchantRewardLayout);

namespace {

constexpr float kModelScale = 0.2f;
constexpr Vec3 kLyingFlat{90, 0, 0};
constexpr float kShrinkSeconds = 0.5f;
constexpr float kShutterSeconds = 0.4f;

} // namespace

void DroneModuleMerchantRewardLayout::Describe(Fields& fields) {
    fields.Required("m_width", m_width);
    fields.Required("m_shutter", m_shutter);
}

void DroneModuleMerchantRewardLayout::RefreshLayout() {
    const auto& offers = Shortcuts::SaveData().LastDroneModuleSellableInfos;
    m_droneModuleRewards.clear();
    for (const auto& offer : offers)
        m_droneModuleRewards.push_back(Shortcuts::Get<DroneManager>()->GetDroneModuleReward(offer->ModuleType));

    for (; !m_droneModuleInstances.empty(); m_droneModuleInstances.pop_back())
        m_droneModuleInstances.back()->Destroy();

    const auto gaps = static_cast<float>(offers.size()) - 1;
    for (std::size_t index = 0; index < offers.size(); ++index) {
        // Three offers on a width of 2 give two gaps and x values of -1, 0 and 1. A single offer
        // has no gap; it goes to the middle, which also avoids dividing by zero.
        const float x = gaps > 0 ? m_width * (static_cast<float>(index) / gaps - 0.5f) : 0;
        m_droneModuleInstances.push_back(MakeModel(m_droneModuleRewards[index], x));
        // Sold offers keep an inactive model, so that positions in this list match those in the
        // saved offers.
        m_droneModuleInstances.back()->SetActive(!offers[index]->Sold);
    }
    DrawShutter();
}

void DroneModuleMerchantRewardLayout::DrawShutter() const {
    // An empty list counts as sold out too, since all_of is true for it.
    const bool isSoldOut = std::ranges::all_of(Shortcuts::SaveData().LastDroneModuleSellableInfos,
                                               [](const auto& offer) { return offer->Sold; });
    Tween::Scale(m_shutter, {1, 1, isSoldOut ? 1 : 0}, kShutterSeconds).Ease(Ease::InOutSine);
}

Ref<Object> DroneModuleMerchantRewardLayout::MakeModel(const Ref<DroneModuleReward>& reward, float x) const {
    // Created inactive, so the parts meant for a screen are switched off before RefreshLayout
    // first activates it.
    Object& model = InstantiateInactive(reward, Owner())->Owner();
    // The template is made for a screen.
    if (const auto spin = model.GetComponent<UIRotate>())
        spin->SetEnabled(false);
    model.GetComponent<ObjectInUI>()->SetEnabled(false);
    model.SetLayerRecursively(Owner().Layer());

    model.Child(0)->SetLocalScale(1);
    model.SetLocalScale(kModelScale);
    model.Rotate(kLyingFlat);
    model.SetLocalPosition({x, 0, 0});
    return model;
}

void DroneModuleMerchantRewardLayout::OnModuleBought(int index) {
    if (index < 0 || index >= std::ssize(m_droneModuleInstances))
        return;
    const Ref<Object> model = m_droneModuleInstances[index];
    // The shutter waits for the shrinking to end, so it does not start to close over the last
    // model.
    Tween::Scale(model, 0, kShrinkSeconds).Ease(Ease::InBack).OnComplete([self = Ref(this), model] {
        model->SetActive(false);
        if (self)
            self->DrawShutter();
    });
}
