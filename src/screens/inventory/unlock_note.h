#pragma once

#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_behaviour.h"

class CanvasGroup;
class RectTransform;

/// A bubble that points at a slot and says how its item is come by. It fades a while after it first appeared, however
/// often it has moved since.
class UnlockNote : public UIBehaviour {
public:
    void Hide();

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void ShowAt(Vec3 worldPos);

    Ref<TranslateTMP> m_text;

private:
    void KeepTextInView();

    Ref<RectTransform> m_textRect;
    Ref<CanvasGroup> m_canvasGroup;
    bool m_isVisible = false;
};
