#pragma once

#include "engine/scene/authored_event.h"
#include "engine/scene/component.h"

#include <map>

/// An arrow that points a new player at something. It waits, switched off, until it is asked for by its id.
class FTUEArrow : public Component {
public:
    static inline std::map<std::string, Ref<FTUEArrow>, std::less<>> FTUEArrows;
    static void RunOnStart() { FTUEArrows.clear(); }

    /// Activates the arrow registered under that id. Empty when there is none.
    static Ref<FTUEArrow> SpawnArrow(std::string_view id);

private:
    static Ref<FTUEArrow> Find(std::string_view id);

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override { m_onEnabled(); }
    void OnDisable() override { m_onDisable(); }
    void OnDestroy() override;

    std::string m_uniqueId;
    AuthoredEvent m_onEnabled;
    AuthoredEvent m_onDisable;
};
