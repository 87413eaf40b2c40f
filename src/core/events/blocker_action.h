#pragma once

#include "core/util/collection_helper.h"
#include "engine/base/ref.h"

#include <functional>
#include <stdexcept>
#include <tuple>

inline namespace QuillLib {

enum class EBlockerActionStepResult { PASS, BLOCK };

template <class... Args>
class BlockerAction;

/// A step of a `BlockerAction`. One that answers BLOCK calls `chain.NextStep()` exactly once, now or later.
template <class... Args>
class IBlockerActionStep {
public:
    virtual ~IBlockerActionStep() = default;

    virtual EBlockerActionStepResult OnBlockerState(BlockerAction<Args...>& chain, Args... args) = 0;
};

template <class... Args>
struct BlockerStep {
    Ref<IBlockerActionStep<Args...>> Handler;
    int Priority = 0;

    bool operator<(const BlockerStep& other) const { return Priority < other.Priority; }
};

/// Steps run from the highest priority down, any of which may hold the rest until an ad or an animation has ended.
/// Errors go to whoever started or resumed the run.
template <class... Args>
class BlockerAction : public Referable {
public:
    using Step = IBlockerActionStep<Args...>;

    explicit BlockerAction(std::function<void(Args...)> allStepsFinished = nullptr)
        : OnAllStepsFinished(std::move(allStepsFinished)) {}

    /// The chain does not own its steps, and skips one that is gone.
    void RegisterStep(const Ref<Step>& step, int priority = 0) {
        if (!step)
            throw std::invalid_argument("A blocking step must be a live Referable");
        CollectionHelper::AddSorted(m_steps, {step, priority});
    }

    void UnregisterStep(const Ref<Step>& step) {
        for (auto i = std::ssize(m_steps); i-- > 0;) {
            if (m_steps[i].Handler == step) {
                m_steps.erase(m_steps.begin() + i);
                return;
            }
        }
    }

    /// Starts a run, in place of one that is being held.
    void Invoke(Args... args) {
        m_arguments = {args...};
        m_eventIndex = 0;
        m_finished = false;
        NextStep();
    }

    void NextStep() {
        while (m_eventIndex < m_steps.size()) {
            const Ref<Step> step = m_steps[m_steps.size() - ++m_eventIndex].Handler;
            if (!step)
                continue;
            const auto result =
                std::apply([&](Args... args) { return step->OnBlockerState(*this, args...); }, m_arguments);
            if (result == EBlockerActionStepResult::BLOCK || m_finished)
                return;
        }
        OnAllStepPassed();
    }

    void OnAllStepPassed() {
        m_eventIndex = 0;
        m_finished = true;
        if (OnAllStepsFinished)
            std::apply(OnAllStepsFinished, m_arguments);
    }

    std::function<void(Args...)> OnAllStepsFinished;

private:
    std::vector<BlockerStep<Args...>> m_steps;
    std::tuple<Args...> m_arguments;
    std::size_t m_eventIndex = 0; ///< Steps started in this run.
    bool m_finished = false;
};

} // namespace QuillLib
