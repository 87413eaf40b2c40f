#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Fits its rectangle, once, to the part of the screen that no notch or system bar covers.
class SafeArea : public Component {
public:
    /// While the screen has no size yet, it tries again a limited number of times.
    void ApplySafeArea(int retryCount = 0);

private:
    void Describe(Fields& fields) override;
    void OnStart() override { ApplySafeArea(); }

    bool m_conformX = true;
    bool m_conformY = true;
};

} // namespace QuillLib
