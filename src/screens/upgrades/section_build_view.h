#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

class Section;

/// The panel that floats above a build spot.
// TODO: there is no panel yet, and nothing creates or registers these two.
class SectionBuildView : public UIBehaviour {
public:
    void Open(Vec3 /*position*/, const Ref<Section>& /*sectionToUnlock*/, const std::string& /*sectionNameKey*/,
              bool /*translateText*/) {}
    void Hide() {}
};

/// The build panel of a trap spot.
class TrapSectionBuildView : public SectionBuildView {
public:
    Ref<Object> GetTrapTemplate(TrapType /*trapType*/) const { return nullptr; }
};
