#pragma once

#include "engine/scene/component.h"

/// Walls an entrance up: its barricade and its spawner go, and a cover takes their place.
class BarricadeRemover : public Component {
public:
    void RemoveBarricade();

private:
    void Describe(Fields& fields) override;

    Ref<Object> barricade;
    Ref<Object> barricadeCover;
    Ref<Object> barricadeCoverNew;
    Ref<Object> zombieSpawner;
};
