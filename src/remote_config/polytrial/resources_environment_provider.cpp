/*
 * Takes the active environment's name from a JSON asset, and leaves the environment as it was when
 * there is no such asset.
 */
#include "remote_config/polytrial/resources_environment_provider.h"

#include "engine/assets/asset.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace DaskoGames::Vireo {

ResourcesEnvironmentProvider::ResourcesEnvironmentProvider(std::string environmentJsonResourcesPath)
    : m_environmentJsonResourcesPath(std::move(environmentJsonResourcesPath)),
      m_logger(Dasko::Sdk::LoggerFactory::Create(typeid(ResourcesEnvironmentProvider))) {}

void ResourcesEnvironmentProvider::ReadEnvironment() {
    // The path comes without folder or extension: "a/b" becomes "resources/a/b.json".
    const std::string resource = "resources/" + m_environmentJsonResourcesPath + ".json";
    if (!Assets::Locate(resource))
        return;
    try {
        // Parsing finishes before the assignment, so a failure keeps the previous environment.
        m_activeEnvironment = {Dasko::Sdk::JsonToken::Parse(Assets::ReadText(resource))["name"].ToOptionalText()};
    } catch (const std::exception&) {
        m_logger->LogError("Failed to deserialize environment from resources.", std::current_exception());
    }
}

} // namespace DaskoGames::Vireo
