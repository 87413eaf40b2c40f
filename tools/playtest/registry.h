#pragma once

#include "engine/assets/type_registry.h"

#include <functional>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>

class Arguments;
class Driver;

using Command = std::function<void(Driver&, Arguments&)>;
using StatusField = std::function<nlohmann::json()>;

/// Every command and status field, by name. Each is added in one line, in whichever file of this folder it belongs:
///
///     REGISTER_COMMAND("set coins", [](Driver&, Arguments& arguments) { SetCoins(arguments.Integer()); });
///     REGISTER_GAME_STATUS("coins", [] { return Coins(); });
namespace Registry {

std::map<std::string, Command>& Commands();
std::map<std::string, StatusField>& StatusFields();

bool AddCommand(const std::string& name, Command command);
bool AddStatus(const std::string& name, StatusField field);
bool AddGameStatus(const std::string& name, StatusField field);

} // namespace Registry

#define REGISTER_COMMAND(name, ...) REGISTRATION = Registry::AddCommand(name, __VA_ARGS__)
/// The file includes <nlohmann/json.hpp>; the function returns anything that converts to JSON.
#define REGISTER_STATUS(name, ...) REGISTRATION = Registry::AddStatus(name, __VA_ARGS__)
/// For a field that needs the game: it is null while a scene runs alone, and until the game scene has come.
#define REGISTER_GAME_STATUS(name, ...) REGISTRATION = Registry::AddGameStatus(name, __VA_ARGS__)
