/*
 * Moves the last known configuration between the device, the server and memory. Start-up takes it
 * from the cache or the shipped default. A fetch sends its hash from a worker, which turns the
 * reply into the new answer, remembers it and writes it to the cache. Initialize must finish
 * before the first fetch: it sets the token that goes into the request, and its SetLastConfig
 * would replace a newer answer.
 */
#include "remote_config/polytrial/polytrial_client.h"

#include "engine/base/strings.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace DaskoGames::Vireo {

PolytrialClient::PolytrialClient(LiveOpsClientConfig config, Dasko::Sdk::IFileSystem& fileSystem)
    : m_liveOpsClient(std::move(config)), m_fileSystem(fileSystem),
      m_logger(Dasko::Sdk::LoggerFactory::Create(typeid(PolytrialClient))), m_cache(fileSystem, m_logger) {}

Task<PolytrialClient::Answer> PolytrialClient::Initialize(std::optional<std::string> daskoLabToken) {
    m_daskoLabToken = std::move(daskoLabToken);
    Answer data = co_await m_cache.Load();
    if (!data)
        data = co_await LoadShippedDefault();
    SetLastConfig(data);
    co_return data;
}

Task<PolytrialClient::Answer> PolytrialClient::LoadShippedDefault() {
    const auto text =
        co_await m_fileSystem.TryReadTextFileAsync(PathToDefaultConfig, Dasko::Sdk::TargetDirectory::StreamingAssets);
    try {
        co_return text ? PolytrialResponseData::Parse(*text) : std::nullopt;
    } catch (const Dasko::Sdk::JsonException&) {
        m_logger->LogError("Failed to deserialize the shipped default config.", std::current_exception());
        co_return std::nullopt;
    }
}

Task<PolytrialClient::Answer> PolytrialClient::FetchConfig(std::string userId, JsonMap attributes,
                                                           CancellationToken token) {
    const Answer last = LastConfig();
    const auto& environment = m_environmentProvider.ActiveEnvironment();
    // The body is filled on the calling thread, so the worker never reads the token or the
    // environment, which have no lock. Without a last answer, no hash is sent.
    PostConfigRequestBody body{
        .TokenId = m_daskoLabToken,
        .DebugParameter = {m_debugOptions.ForceConfigRefresh, m_debugOptions.ShowUserAttributesWarnings},
        .ConfigHash = last ? last->ConfigHash : std::nullopt,
        .UserId = std::move(userId),
        .Attributes = std::move(attributes),
        .EnvironmentName = environment ? environment->Name : std::nullopt};
    // shared_from_this needs a client that a shared_ptr owns, and throws std::bad_weak_ptr
    // otherwise.
    return RunOnWorker([self = shared_from_this(), body = std::move(body), token = std::move(token)] {
        const LiveOpsConfigResponse response = self->m_liveOpsClient.GetConfig(body, token);
        self->m_logger->LogTrace("Remote config received from server");
        return self->ProcessResponse(response);
    });
}

PolytrialClient::Answer PolytrialClient::ProcessResponse(const LiveOpsConfigResponse& response) {
    if (Dasko::Sdk::ApplicationInfo::IsEditor && !response.Warnings.empty())
        m_logger->LogWarning("Received the following warnings from Dasko Lab:\n" +
                             Strings::Join(response.Warnings, "\n"));
    // Taken before LastConfig, so that reading, merging and storing are one step among overlapping
    // replies. m_lastConfigLock is taken inside this lock, never the other way round.
    const std::lock_guard lock(m_processingLock);
    Answer last = LastConfig();
    if (!response.Configuration)
        return last;
    auto data = PolytrialResponseData::FromLiveOpsConfiguration(*response.Configuration);
    // Only the variables are carried over. If the last answer had hash "h1" and {a: 1}, a reply
    // with hash "h2" and no variables is kept as "h2" with {a: 1}.
    if (!data.Config || data.Config->empty())
        data.Config = last ? last->Config : std::nullopt;
    SetLastConfig(data);
    m_cache.Save(data);
    return data;
}

PolytrialClient::Answer PolytrialClient::LastConfig() const {
    const std::lock_guard lock(m_lastConfigLock);
    return m_lastPolytrialConfig;
}

void PolytrialClient::SetLastConfig(Answer data) {
    const std::lock_guard lock(m_lastConfigLock);
    m_lastPolytrialConfig = std::move(data);
}

} // namespace DaskoGames::Vireo
