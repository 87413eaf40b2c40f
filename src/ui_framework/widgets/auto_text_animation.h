#pragma once

#include "engine/canvas/typewriter.h"

inline namespace QuillLib {

class UIView;

/// A typewriter that reveals its text anew whenever its view shows.
class AutoTextAnimation : public Typewriter {
public:
    void PlayAnimation() { StartRevealing(); }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnViewShow();

    bool m_playTypeWriterOnShow = true;
    bool m_hideTextDirectlyOnShow = true;
    Ref<UIView> m_view;
};

} // namespace QuillLib
