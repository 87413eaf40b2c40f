#include "remote_config/sdk_configuration/logging/console_log_output.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/sdk_configuration/logging/logger_config.h"

namespace Dasko::Sdk {
namespace {

using Configuration::IConfigService;

const bool kRegistered = ReflectionUtility::RegisterWithFactory<ConsoleLogOutput, IConfigService*, ILogOutput>(
    [](IConfigService* service) { return std::make_shared<ConsoleLogOutput>(service->GetHandle<LoggerConfig>()); });

void AppendLine(std::string& text, std::string_view line) {
    if (!text.empty())
        text += '\n';
    text += line;
}

/// In an author's run, a file under the working directory is named from there, which a terminal can follow.
std::string Shortened(const std::string& fileName) {
    if (!ApplicationInfo::IsEditor)
        return fileName;
    std::error_code noWorkingDirectory;
    const std::string relative =
        std::filesystem::path(fileName).lexically_relative(std::filesystem::current_path(noWorkingDirectory)).string();
    return relative.empty() || relative.starts_with("..") ? fileName : relative;
}

std::string Print(const StackFrame& frame) {
    const std::string method = frame.Method.empty() ? "<unknown method>" : frame.Method;
    return frame.FileName.empty() ? method
                                  : fmt::format("{} (at {}:{})", method, Shortened(frame.FileName), frame.Line);
}

} // namespace

void WriteConsoleEntry(LogLevel level, std::string_view text, std::string_view context) {
    const std::string entry = context.empty() ? std::string(text) : fmt::format("{} ({})", text, context);
    if (level == LogLevel::Error)
        Log::Error("{}", entry);
    else if (level == LogLevel::Warning)
        Log::Warning("{}", entry);
    else
        Log::Info("{}", entry);
}

ConsoleLogOutput::ConsoleLogOutput(std::shared_ptr<Configuration::IConfigHandle<LoggerConfig>> configHandle)
    : m_configHandle(std::move(configHandle)) {
    m_configHandle->UpdateAvailable.Add([this] { TakeLatestConfig(); });
    TakeLatestConfig();
}

void ConsoleLogOutput::TakeLatestConfig() {
    m_configHandle->UpdateConfig();
    m_prefixWithCategory = m_configHandle->Config()->PrefixLogMessageWithItsCategory;
}

void ConsoleLogOutput::Push(const std::vector<LogMessage>& batch) {
    for (const LogMessage& message : batch)
        Write(message, m_prefixWithCategory);
}

void ConsoleLogOutput::Write(const LogMessage& message, bool prefixWithCategory) {
    std::string text = message.Message;
    if (message.Exception)
        AppendLine(text, ExceptionText(message.Exception));
    if (message.StackTrace)
        AppendLine(text, Print(*message.StackTrace));
    if (prefixWithCategory)
        text = fmt::format("[{1}] {0}", text, message.SourceCategories.empty() ? "" : message.SourceCategories.front());
    WriteConsoleEntry(message.Level, text, message.Context);
}

} // namespace Dasko::Sdk
