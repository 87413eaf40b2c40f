/*
 * Carries each log message from a logger through one shared stream to the outputs. A logger stamps
 * the message with its time and categories; the stream adds the stack trace, applies the filter
 * and passes it to the regular or the discarded processor. Until Initialize has run, messages wait
 * in a queue, which is then replayed in order before direct delivery begins. The configuration is
 * swapped as a whole under the stream's mutex, so a message being handled keeps the snapshot it
 * started with.
 */
#include "remote_config/sdk_configuration/logging/stream_logger_factory.h"

#include <algorithm>
#include <deque>

#include "engine/base/log.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/sdk_configuration/logging/async_message_processor.h"
#include "remote_config/sdk_configuration/logging/console_log_output.h"
#include "remote_config/sdk_configuration/logging/logger_config.h"

namespace Dasko::Sdk {
namespace {

using Outputs = AsyncMessageProcessor::Outputs;

/// A.B.C gives A.B.C, A.B and A.
std::vector<std::string> GetCategoryWithParents(std::string_view category) {
    std::vector<std::string> categories;
    while (!category.empty()) {
        categories.emplace_back(category);
        const size_t dot = category.rfind('.');
        // Without a dot the view becomes empty, which ends the loop. An empty category gives no
        // entries at all, so such a message falls under the default filter.
        category = category.substr(0, dot == std::string_view::npos ? 0 : dot);
    }
    return categories;
}

// In the editor every message gets a frame. Elsewhere the level must be listed: the default set is
// 4 + 8 = 12, so an Info message, flag 2, gets none. Turning file info off blanks the file name
// but keeps the line number.
std::optional<StackFrame> CreateMessageStackTrace(const StackTraceOptions& options, LogLevel level,
                                                  const ILogger::Caller& caller) {
    if (!ApplicationInfo::IsEditor && !Includes(options.LogLevelsWithStackTrace, level))
        return std::nullopt;
    return StackFrame{caller.function_name(), options.EnableFileInfo ? caller.file_name() : "", caller.line()};
}

Outputs CreateOutputs(Configuration::IConfigService& configService) {
    Outputs outputs;
    // Each output is created in its own try block, so one that throws is reported and left out
    // while the others are still made. The report goes to the engine's log because the stream does
    // not exist yet.
    for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<ILogOutput>()) {
        try {
            outputs.push_back(ReflectionUtility::CreateInstance<ILogOutput>(type, &configService));
        } catch (const std::exception&) {
            Log::Error("Failed to create log output of type {0}.\n{1}", type->FullName,
                       ExceptionText(std::current_exception()));
        }
    }
    return outputs;
}

/// In an author's run the stream writes to the console itself, so that a line appears where it was logged.
Outputs WithoutConsoleInEditor(Outputs outputs) {
    if (ApplicationInfo::IsEditor)
        std::erase_if(outputs,
                      [](const auto& output) { return dynamic_cast<ConsoleLogOutput*>(output.get()) != nullptr; });
    return outputs;
}

// Shares ownership of the stream, which therefore lives on while any logger from the factory does,
// even after the factory is gone. The categories are worked out once, here, and copied into each
// message.
class StreamLogger final : public ILogger {
public:
    StreamLogger(std::shared_ptr<FilteredLogStream> logStream, std::string_view category)
        : m_logStream(std::move(logStream)), m_sourceCategories(GetCategoryWithParents(category)) {}

    void Log(LogLevel level, std::string message, std::string context, std::exception_ptr exception,
             Caller caller) override;

private:
    std::shared_ptr<FilteredLogStream> m_logStream;
    std::vector<std::string> m_sourceCategories;
};

} // namespace

/// Sorts messages into those that pass the filter and those that are discarded, each with a processor of its own.
class FilteredLogStream {
public:
    // All outputs go to the regular processor, less the console in the editor. The discarded one
    // starts empty and gets its share of them from UpdateConfigAndFilter.
    FilteredLogStream(Configuration::ConfigHandlePtr<LoggerConfig> configHandle, Outputs outputs)
        : m_configHandle(std::move(configHandle)),
          // The stream's own logger points at it without owning it.
          m_logger({std::shared_ptr<void>(), this}, FullNameOf(typeid(FilteredLogStream))),
          m_regular(WithoutConsoleInEditor(std::move(outputs)), m_logger), m_discarded({}, m_logger) {
        m_configHandle->UpdateAvailable.Add([this] { UpdateConfigAndFilter(); });
        // Must run before the first message arrives, since Log dereferences m_config without a
        // check.
        UpdateConfigAndFilter();
    }

    ~FilteredLogStream() { Shutdown(); }

    void Log(LogMessage message, const ILogger::Caller& caller) {
        std::unique_lock lock(m_mutex);
        // Copying the shared pointer keeps this configuration alive after the unlock, even if an
        // update replaces m_config meanwhile.
        const auto config = m_config;
        message.StackTrace = CreateMessageStackTrace(config->StackTraceOptions, message.Level, caller);
        if (m_live) {
            lock.unlock();
            DoLog(std::move(message), *config);
            return;
        }
        // Queued under the same lock that covered the m_live check, so the replay cannot finish in
        // between and leave the message behind. The filter is applied only at the replay, with the
        // configuration of that moment.
        m_beforeInitializationMessages.push_back(std::move(message));
        const bool isFirst = !std::exchange(m_announcedEarlyMessages, true);
        lock.unlock();
        // Announced once and outside the lock. The leading :: is needed because the member
        // function Log hides the engine's Log in this class.
        if (isFirst)
            ::Log::Info(
                "Logging before initialization, the logs will be processed after the log factory is initialized.");
    }

    // A repeated call does nothing, but m_initialized is not covered by m_mutex, so calls must not
    // overlap. The outputs are initialized before the workers start and the replay comes last, so
    // early messages reach processors that are already running.
    void Initialize() {
        if (m_initialized)
            return;
        InitializeOutputs();
        m_regular.StartProcessing();
        m_discarded.StartProcessing();
        m_initialized = true;
        ReplayEarlyMessages();
    }

    void Flush() {
        m_discarded.Flush();
        m_regular.Flush();
    }

    // The destructor calls this again after an explicit shutdown, so StopProcessing has to accept
    // a second call.
    void Shutdown() {
        m_discarded.StopProcessing();
        m_regular.StopProcessing();
    }

private:
    void InitializeOutputs() {
        // Works on a copy, because unusable outputs are removed from the processors during the
        // loop. The discarded processor's outputs are all taken from the regular one, so this pass
        // covers both.
        Outputs outputs = m_regular.LogOutputs();
        std::ranges::reverse(outputs);
        for (const auto& output : outputs) {
            ILogOutput& target = *output;
            try {
                target.Initialize();
            } catch (const LogOutputUnusableException&) {
                // The stream is not live yet, so this error joins the early messages and is
                // replayed to the outputs that remain.
                m_logger.LogError("Cannot initialize log output of type " + FullNameOf(typeid(target)),
                                  std::current_exception());
                m_regular.RemoveOutput(output);
                // Removal from both is needed: the discarded side may share the output, and the
                // next configuration update rebuilds that side from the regular one.
                m_discarded.RemoveOutput(output);
            }
        }
    }

    /// Whatever is logged meanwhile still joins the queue, so that messages keep their order.
    void ReplayEarlyMessages() {
        std::unique_lock lock(m_mutex);
        while (!m_beforeInitializationMessages.empty()) {
            LogMessage message = std::move(m_beforeInitializationMessages.front());
            m_beforeInitializationMessages.pop_front();
            const auto config = m_config;
            // Delivery runs unlocked so that other threads, or the outputs themselves, can log
            // meanwhile. The queue is checked again after relocking.
            lock.unlock();
            DoLog(std::move(message), *config);
            lock.lock();
        }
        // Set while the lock that saw the empty queue is still held, so no message can slip in
        // between and be stranded.
        m_live = true;
    }

    void DoLog(LogMessage message, const LoggerConfig& config) {
        const bool isDiscarded = config.LogFilter.IsDiscarded(message);
        // In the editor the stream stands in for the console output it took out: it writes what
        // passes, and discarded messages only if the console is listed for them. Elsewhere it
        // writes only when the regular processor has no outputs.
        const bool writesItself =
            ApplicationInfo::IsEditor
                ? !isDiscarded || std::ranges::count(config.OutputsForDiscardedLogs,
                                                     &ReflectionUtility::TypeOf<ConsoleLogOutput>()) > 0
                : !m_regular.HasOutputs();
        // Has to come before the message is moved into a processor.
        if (writesItself)
            ConsoleLogOutput::Write(message, config.PrefixLogMessageWithItsCategory);
        AsyncMessageProcessor& processor = isDiscarded ? m_discarded : m_regular;
        if (processor.HasOutputs())
            processor.Add(std::move(message));
    }

    // Rebuilds the discarded outputs from the regular ones, keeping the types listed in
    // OutputsForDiscardedLogs. With the default empty list none are kept, and DoLog then queues no
    // discarded message. The lock is taken only to publish the new configuration.
    void UpdateConfigAndFilter() {
        m_configHandle->UpdateConfig();
        const auto config = m_configHandle->Config();
        Outputs outputs = m_regular.LogOutputs();
        std::erase_if(outputs, [&config](const auto& output) {
            const ILogOutput& target = *output;
            const ClassInfo* type = ReflectionUtility::GetType(FullNameOf(typeid(target)));
            return std::ranges::count(config->OutputsForDiscardedLogs, type) == 0;
        });
        m_discarded.SetLogOutputs(std::move(outputs));
        const std::lock_guard lock(m_mutex);
        m_config = config;
    }

    Configuration::ConfigHandlePtr<LoggerConfig> m_configHandle;
    bool m_initialized = false;

    std::mutex m_mutex; ///< Guards the next four.
    std::shared_ptr<const LoggerConfig> m_config;
    std::deque<LogMessage> m_beforeInitializationMessages;
    bool m_announcedEarlyMessages = false;
    bool m_live = false; ///< Initialized, and the early messages have been replayed.

    // Declared before the processors because both are constructed with it; they are also destroyed
    // before it.
    StreamLogger m_logger;
    AsyncMessageProcessor m_regular;
    AsyncMessageProcessor m_discarded;
};

// Defined down here because it needs the complete FilteredLogStream. The timestamp is taken now,
// so a message replayed later still shows when it was logged. The stack trace is left for the
// stream, which has the options.
void StreamLogger::Log(LogLevel level, std::string message, std::string context, std::exception_ptr exception,
                       Caller caller) {
    m_logStream->Log({.Message = std::move(message),
                      .Level = level,
                      .StackTrace = std::nullopt,
                      .SourceCategories = m_sourceCategories,
                      .Context = std::move(context),
                      .Exception = std::move(exception),
                      .Timestamp = DateTime::UtcNow()},
                     caller);
}

StreamLoggerFactory::StreamLoggerFactory(Configuration::IConfigService& configService) {
    auto handle = configService.GetHandle<LoggerConfig>();
    m_filteredLogStream = std::make_shared<FilteredLogStream>(std::move(handle), CreateOutputs(configService));
}

std::shared_ptr<ILogger> StreamLoggerFactory::Create(const std::string& category) {
    return std::make_shared<StreamLogger>(m_filteredLogStream, category);
}

void StreamLoggerFactory::Initialize() {
    m_filteredLogStream->Initialize();
}

void StreamLoggerFactory::Flush() {
    m_filteredLogStream->Flush();
}

void StreamLoggerFactory::Shutdown() {
    m_filteredLogStream->Shutdown();
}

} // namespace Dasko::Sdk
