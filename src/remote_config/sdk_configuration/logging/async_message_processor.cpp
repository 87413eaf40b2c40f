#include "remote_config/sdk_configuration/logging/async_message_processor.h"

#include <algorithm>
#include <chrono>

#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/console_log_output.h"

namespace Dasko::Sdk {
namespace {

constexpr std::chrono::milliseconds kProcessingInterval{100};
constexpr size_t kMessagesThatWakeTheWorker = 11;

} // namespace

AsyncMessageProcessor::AsyncMessageProcessor(Outputs outputs, ILogger& logger)
    : m_logger(logger), m_outputs(std::move(outputs)) {}

AsyncMessageProcessor::Outputs AsyncMessageProcessor::LogOutputs() const {
    const std::lock_guard lock(m_bufferLock);
    return m_outputs;
}

bool AsyncMessageProcessor::HasOutputs() const {
    const std::lock_guard lock(m_bufferLock);
    return !m_outputs.empty();
}

void AsyncMessageProcessor::SetLogOutputs(Outputs outputs) {
    const std::lock_guard lock(m_bufferLock);
    m_outputs.swap(outputs);
}

void AsyncMessageProcessor::RemoveOutput(const std::shared_ptr<ILogOutput>& output) {
    const std::lock_guard lock(m_bufferLock);
    std::erase(m_outputs, output);
}

void AsyncMessageProcessor::Add(LogMessage message) {
    std::unique_lock lock(m_bufferLock);
    m_buffer.push_back(std::move(message));
    if (m_stopped) {
        lock.unlock();
        Flush();
    } else if (m_buffer.size() >= kMessagesThatWakeTheWorker) {
        m_bufferFilled.notify_one();
    }
}

void AsyncMessageProcessor::StartProcessing() {
    m_worker = std::jthread([this](const std::stop_token& stop) { ProcessOnLoop(stop); });
}

void AsyncMessageProcessor::StopProcessing() {
    {
        const std::lock_guard lock(m_bufferLock);
        m_worker.request_stop();
        m_stopped = true;
    }
    m_bufferFilled.notify_one();
    m_worker = {};
    Flush();
}

void AsyncMessageProcessor::ProcessOnLoop(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
        std::unique_lock lock(m_bufferLock);
        m_bufferFilled.wait_for(lock, kProcessingInterval,
                                [&] { return stop.stop_requested() || m_buffer.size() >= kMessagesThatWakeTheWorker; });
        lock.unlock();
        Flush();
    }
}

void AsyncMessageProcessor::Flush() {
    const std::lock_guard delivering(m_deliveryLock);
    std::vector<LogMessage> batch;
    {
        const std::lock_guard lock(m_bufferLock);
        batch.swap(m_buffer);
    }
    if (batch.empty())
        return;

    Outputs outputs = LogOutputs();
    std::ranges::reverse(outputs);
    for (const auto& output : outputs) {
        ILogOutput& target = *output;
        try {
            target.Push(batch);
        } catch (const LogOutputUnusableException&) {
            RemoveOutput(output);
            m_logger.LogError("Log output of type " + FullNameOf(typeid(target)) +
                                  " threw a LogOutputUnusableException, removing it from log output list.",
                              std::current_exception());
        } catch (const std::exception&) {
            WriteConsoleEntry(LogLevel::Error, ExceptionText(std::current_exception()));
        }
    }
}

} // namespace Dasko::Sdk
