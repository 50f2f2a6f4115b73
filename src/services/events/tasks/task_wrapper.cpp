#include "services/events/tasks/task_wrapper.h"

#include "services/events/event_log.h"

namespace events {

void TaskWrapperData::AddOrUpdateData(TaskOutputPtr output) {
    const TaskOutput& added = *output;
    m_runnerOutputs.Set(typeid(added), std::move(output));
}

void TaskWrapperData::AddOrUpdateDataForError(TaskOutputPtr output) {
    const TaskOutput& added = *output;
    m_failedRunnerOutputs.Set(typeid(added), std::move(output));
}

void TaskWrapperData::ResolveResult(const std::stop_token& token) {
    using enum TaskWrapperResult;
    Result = token.stop_requested() ? Cancelled : Succeeded;
    if (Result == Succeeded) {
        for (const auto& [type, output] : m_runnerOutputs) {
            if (output->Result == Failed) AddOrUpdateDataForError(output);
            if (output->Result != Succeeded && Result != Cancelled) Result = output->Result == Cancelled ? Cancelled : Failed;
        }
    }
    if (Result != Succeeded) Clear();
}

engine::Task<> TaskWrapper::RunTask(std::stop_token token) {
    m_outputData.Clear();
    m_outputData.ClearFailedRunners();
    try {
        co_await RunSteps(token);
    } catch (const engine::Cancelled&) {
        m_outputData.AddOrUpdateData(std::make_shared<TaskOutput>(TaskWrapperResult::Cancelled));
    } catch (...) {
        EventLog().ErrorFormat("[TaskManager] Request '{}' ended with an error: {}", m_id, engine::CurrentErrorText());
        m_outputData.AddOrUpdateData(std::make_shared<TaskOutput>(TaskWrapperResult::Failed));
    }
    if (!IsAlive()) co_return;
    m_outputData.ResolveResult(token);
    m_onCompletedDelegate(m_outputData);
}

engine::Task<> TaskWrapper::RunSteps(std::stop_token token) {
    for (const auto& runner : m_taskRunnersSequence) {
        if (token.stop_requested()) break;
        const TaskOutputPtr output = co_await runner->RunTaskWithResult(m_outputData, token);
        m_outputData.AddOrUpdateData(output);
        if (output->Result == TaskWrapperResult::Failed || output->Result == TaskWrapperResult::Cancelled) break;
    }
}

void TaskWrapper::End() {
    MarkDead();
    for (const auto& runner : m_taskRunnersSequence) runner->MarkDead();
}

}  // namespace events
