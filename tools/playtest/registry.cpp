/*
 * Holds the maps behind the registration macros, and refuses a name that is already taken instead
 * of replacing its entry.
 */
#include "registry.h"

#include "core/shortcuts.h"
#include "driver.h"
#include "ui_framework/views/ui_view_manager.h"

#include <nlohmann/json.hpp>

std::map<std::string, Command>& Registry::Commands() {
    // Built on the first call, so a registration that runs during static initialisation finds the
    // map ready, whichever file comes first.
    static std::map<std::string, Command> commands;
    return commands;
}

std::map<std::string, StatusField>& Registry::StatusFields() {
    static std::map<std::string, StatusField> fields;
    return fields;
}

bool Registry::AddCommand(const std::string& name, Command command) {
    if (!Commands().emplace(name, std::move(command)).second)
        Fail("The command \"{}\" is registered twice", name);
    return true;
}

bool Registry::AddStatus(const std::string& name, StatusField field) {
    if (!StatusFields().emplace(name, std::move(field)).second)
        Fail("The status field \"{}\" is registered twice", name);
    return true;
}

bool Registry::AddGameStatus(const std::string& name, StatusField field) {
    return AddStatus(name, [field] {
        // Asked at each reading, not at registration, so a field can turn from null to a value.
        const bool hasGame = Driver::Get().Options().scene.empty() && Shortcuts::IsSingletonSet<UIViewManager>();
        return hasGame ? field() : nlohmann::json();
    });
}
