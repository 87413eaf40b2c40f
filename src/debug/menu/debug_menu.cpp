/*
 * Collects page factories by place as registrations run, and makes one page from each on request.
 */
#include "debug/menu/debug_menu.h"

#include <map>

namespace {

// The map is made on first use, so a registration in another file may run before this file's own
// statics are set up.
std::multimap<int, std::unique_ptr<IDebugMenu> (*)()>& Factories() {
    static std::multimap<int, std::unique_ptr<IDebugMenu> (*)()> factories;
    return factories;
}

} // namespace

bool DebugMenuRegistry::Add(int place, std::unique_ptr<IDebugMenu> (*create)()) {
    // Two pages may share a place; they keep the order in which they were added.
    Factories().emplace(place, create);
    return true;
}

std::vector<std::unique_ptr<IDebugMenu>> DebugMenuRegistry::CreateAll() {
    std::vector<std::unique_ptr<IDebugMenu>> pages;
    for (const auto& [place, create] : Factories())
        pages.push_back(create());
    return pages;
}
