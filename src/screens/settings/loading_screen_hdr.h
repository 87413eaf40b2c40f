#pragma once

#include "engine/scene/component.h"

class Bloom;

/// Draws the loading scene at the highest quality, and can make its glow flare.
class LoadingScreenHDR : public Component {
public:
    void StartGlowPulse(float delay);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    Ref<Bloom> m_ppVolume;
    int m_originalTier = 0;
};
