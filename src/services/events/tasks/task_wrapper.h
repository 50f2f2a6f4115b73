#pragma once

#include <stop_token>
#include <typeindex>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/task.h"

namespace events {

enum class TaskWrapperResult { Unknown, Succeeded, Cancelled, Failed };

// What one step of a task has found out; each step has a class of its own for it.
class TaskOutput {
public:
    explicit TaskOutput(TaskWrapperResult result = TaskWrapperResult::Unknown) : Result(result) {}
    virtual ~TaskOutput() = default;

    TaskWrapperResult Result;
};

using TaskOutputPtr = std::shared_ptr<const TaskOutput>;

// How a task went, and its steps' outputs by their exact class.
class TaskWrapperData : public TaskOutput {
public:
    // The output of a step so far; after the run only when the task has succeeded.
    template <class T>
    std::shared_ptr<const T> GetTaskOutputDataOrDefault() const {
        return Find<T>(m_runnerOutputs);
    }
    // The output of a failed step, after the run.
    template <class T>
    std::shared_ptr<const T> GetTaskOutputDataOrDefaultForError() const {
        return Find<T>(m_failedRunnerOutputs);
    }

    void AddOrUpdateData(TaskOutputPtr output);
    void AddOrUpdateDataForError(TaskOutputPtr output);
    void Clear() { m_runnerOutputs.Clear(); }
    void ClearFailedRunners() { m_failedRunnerOutputs.Clear(); }
    void ResolveResult(const std::stop_token& token);

private:
    using Outputs = engine::OrderedMap<std::type_index, TaskOutputPtr>;

    template <class T>
    static std::shared_ptr<const T> Find(const Outputs& outputs) {
        const TaskOutputPtr* const output = outputs.Find(typeid(T));
        return output ? std::static_pointer_cast<const T>(*output) : nullptr;
    }

    Outputs m_runnerOutputs;
    Outputs m_failedRunnerOutputs;
};

// One step of a task.
class ITaskRunner : public engine::Living {
public:
    virtual engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) = 0;
};

// Something that an event asks of the backend: steps that run one after another until one fails. It may be run again.
class TaskWrapper : public engine::Living {
public:
    using OnTaskCompleted = engine::Callback<const TaskWrapperData&>;
    using Runners = engine::List<std::shared_ptr<ITaskRunner>>;

    TaskWrapper(std::string id, OnTaskCompleted onCompleted, Runners runners)
        : m_id(std::move(id)), m_onCompletedDelegate(std::move(onCompleted)), m_taskRunnersSequence(std::move(runners)) {}

    const std::string& GetId() const { return m_id; }
    // While the task runs again, IsCompleted and Output still tell of the run before.
    bool IsCompleted() const { return m_outputData.Result != TaskWrapperResult::Unknown; }
    const TaskWrapperData& Output() const { return m_outputData; }

    // Runs the steps. One that throws is logged, and the task has failed.
    engine::Task<> RunTask(std::stop_token token);
    // Ends the task for good, wherever it is, and without its callback.
    void End();

private:
    engine::Task<> RunSteps(std::stop_token token);

    const std::string m_id;
    const OnTaskCompleted m_onCompletedDelegate;
    TaskWrapperData m_outputData;
    const Runners m_taskRunnersSequence;
};

using TaskWrapperPtr = std::shared_ptr<TaskWrapper>;

}  // namespace events
