/*
 * Keeps the tutorial arrows findable by id. Each one registers itself on creation and then
 * switches itself off; SpawnArrow looks it up and switches it on, and destruction removes the
 * entry.
 */
#include "world/tutorial/ftue_arrow.h"

#include "engine/assets/fields.h"
#include "engine/base/log.h"

REGISTER_COMPONENT(FTUEArrow, -10);

Ref<FTUEArrow> FTUEArrow::Find(std::string_view id) {
    // The arrows of a world that has just been left stay listed until the end of the frame.
    const auto entry = FTUEArrows.find(id);
    // An arrow being destroyed counts as absent, so a new one with the same id can take over its
    // entry.
    return entry != FTUEArrows.end() && entry->second && !entry->second->Owner().IsDestroyed() ? entry->second
                                                                                               : nullptr;
}

Ref<FTUEArrow> FTUEArrow::SpawnArrow(std::string_view id) {
    const Ref<FTUEArrow> arrow = Find(id);
    if (arrow)
        arrow->Owner().SetActive(true);
    return arrow;
}

void FTUEArrow::Describe(Fields& fields) {
    fields.Required("m_uniqueId", m_uniqueId);
    fields.Optional("m_onEnabled", m_onEnabled);
    fields.Optional("m_onDisable", m_onDisable);
}

void FTUEArrow::OnCreate() {
    // The first arrow keeps the id; a duplicate is switched off and SpawnArrow can't reach it.
    if (Find(m_uniqueId))
        Log::Error("There are two tutorial arrows named {}", m_uniqueId);
    else
        FTUEArrows[m_uniqueId] = this;
    Owner().SetActive(false);
    m_onDisable();
}

void FTUEArrow::OnDestroy() {
    // The entry may belong to another arrow with the same id, which must stay listed.
    if (const auto entry = FTUEArrows.find(m_uniqueId); entry != FTUEArrows.end() && entry->second.Get() == this)
        FTUEArrows.erase(entry);
}
