#pragma once

#include "engine/scene/component.h"

/// The five multipliers of a gauge. The one that the player would get is lit.
class GaugeDial : public Component {
public:
    void Light(int sector);

private:
    void Describe(Fields& fields) override;

    std::vector<Ref<Object>> m_lights; ///< One for each sector.
};
