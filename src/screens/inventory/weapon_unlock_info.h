#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_behaviour.h"

class CanvasGroup;
class RectTransform;

/// The note, on a weapon that has not been found, of the world where it is. It fades a while after it first appeared,
/// however often it has moved since.
class WeaponUnlockInfo : public UIBehaviour {
public:
    void Show(Vec3 worldPos, WeaponType weaponType);
    void Hide();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    void KeepTextInView();

    Ref<TranslateTMP> m_text;
    Ref<RectTransform> m_textRect;
    Ref<CanvasGroup> m_canvasGroup;
    bool m_isVisible = false;
};
