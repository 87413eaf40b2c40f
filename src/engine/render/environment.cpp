/*
 * Registers the scene's light and air components and hands their authored values to the render
 * system. Settings overwrite the one environment that `Current` gives out when they are created,
 * while suns and blooms stand in the render system's lists from `OnEnable` to `OnDisable`.
 */
#include "engine/render/environment.h"

#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "engine/render/render_system.h"

// Early, so that create hooks read the authored fog.
REGISTER_COMPONENT(EnvironmentSettings, -20000);
REGISTER_COMPONENT(Sun);
REGISTER_COMPONENT(Bloom);

Environment& Environment::Current() {
    return RenderSystem::Get().environment;
}

void Environment::Describe(Fields& fields) {
    fields.Optional("fog", fog);
    fields.Optional("fogColor", fogColor);
    fields.Optional("fogStart", fogStart);
    fields.Optional("fogEnd", fogEnd);
    fields.Optional("ambientSky", ambientSky);
    fields.Optional("ambientGround", ambientGround);
    fields.Optional("sky", sky);
}

void EnvironmentSettings::Describe(Fields& fields) {
    m_environment.Describe(fields);
}

void EnvironmentSettings::OnCreate() {
    // Copies the whole struct: of several settings the last one created wins, and nothing is
    // merged.
    Environment::Current() = m_environment;
}

void Sun::Describe(Fields& fields) {
    fields.Optional("color", light.color);
    fields.Optional("intensity", light.intensity);
    fields.Optional("shadows", light.shadows);
    fields.Optional("shadowDistance", light.shadowDistance);
    fields.Optional("cullingMask", cullingMask);
}

void Sun::OnEnable() {
    // Appended, so the list runs in the order of enabling, and a sun switched off and on again
    // moves to the end.
    RenderSystem::Get().suns.push_back(this);
}

void Sun::OnDisable() {
    std::erase(RenderSystem::Get().suns, this);
}

void Bloom::Describe(Fields& fields) {
    fields.Optional("intensity", intensity);
    fields.Optional("threshold", threshold);
}

void Bloom::OnEnable() {
    RenderSystem::Get().blooms.push_back(this);
}

void Bloom::OnDisable() {
    std::erase(RenderSystem::Get().blooms, this);
}
