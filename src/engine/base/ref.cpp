/*
 * Gives each Referable a slot and a fresh generation, so that an id can tell later whether its
 * object still exists. The destructor zeroes the slot and puts it back for reuse; as generations
 * only count up, an old id does not match the slot's next occupant.
 */
#include "engine/base/ref.h"

#include "engine/base/strings.h"

#include <deque>
#include <stdexcept>
#include <vector>

namespace {

/// A slot holds the generation of its present occupant, or 0.
struct SlotTable {
    // A deque, because growth at its end leaves the slot addresses held by ids valid.
    std::deque<std::uint64_t> slots;
    std::vector<std::uint64_t*> vacant;
    std::uint64_t lastGeneration = 0;
};

SlotTable& Table() {
    // Never destroyed: static objects hold references until the very end.
    static auto* table = new SlotTable;
    return *table;
}

} // namespace

Referable::Referable() {
    SlotTable& table = Table();
    if (table.vacant.empty())
        table.vacant.push_back(&table.slots.emplace_back());
    m_id.m_slot = table.vacant.back();
    table.vacant.pop_back();
    m_id.m_generation = *m_id.m_slot = ++table.lastGeneration;
}

Referable::~Referable() {
    *m_id.m_slot = 0;
    Table().vacant.push_back(m_id.m_slot);
}

void ThrowDeadRef(const std::type_info& pointerType, bool wasSet) {
    const std::string type = Strings::Replace(Strings::TypeName(pointerType), "*", "");
    throw std::logic_error(wasSet ? "A " + type + " was used after its destruction"
                                  : "A missing " + type + " was used");
}
