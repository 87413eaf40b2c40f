#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "remote_config/sdk_configuration/logging/log_output.h"

namespace Dasko::Sdk {

/// Collects messages from any thread and delivers them to its outputs in batches, on a thread of its own.
class AsyncMessageProcessor {
public:
    using Outputs = std::vector<std::shared_ptr<ILogOutput>>;

    /// `logger` takes the processor's own errors, and must outlive it.
    AsyncMessageProcessor(Outputs outputs, ILogger& logger);

    Outputs LogOutputs() const;
    bool HasOutputs() const;
    void SetLogOutputs(Outputs outputs);
    void RemoveOutput(const std::shared_ptr<ILogOutput>& output);

    void Add(LogMessage message);
    void StartProcessing();
    /// Ends the worker and delivers what is left. Later messages are delivered at once, on their caller's thread.
    void StopProcessing();
    /// Returns when everything added so far has been delivered.
    void Flush();

private:
    void ProcessOnLoop(const std::stop_token& stop);

    ILogger& m_logger;
    std::recursive_mutex m_deliveryLock; ///< Keeps batches in order; an output may log while it is held.
    mutable std::mutex m_bufferLock;     ///< Guards the next three.
    Outputs m_outputs;
    std::vector<LogMessage> m_buffer;
    bool m_stopped = false;
    std::condition_variable_any m_bufferFilled;
    std::jthread m_worker;
};

} // namespace Dasko::Sdk
