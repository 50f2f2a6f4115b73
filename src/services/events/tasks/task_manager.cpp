#include "services/events/tasks/task_manager.h"

#include "engine/base/main_loop.h"
#include "services/events/event_log.h"

namespace events {

void TaskManager::EnqueueTask(TaskWrapperPtr wrapper) {
    if (!wrapper || !IsAlive()) return;
    const std::string& id = wrapper->GetId();
    if (m_taskQueue.Contains(wrapper)) {
        EventLog().ErrorFormat("[TaskManager] Impossible to enqueue new task: Request '{}' already present in queue", id);
        return;
    }
    if (std::ranges::any_of(m_activeTasks, [&](const Run& run) { return run.IsActiveAs(id) && !run.task.IsCompleted(); })) {
        EventLog().ErrorFormat(
            "[TaskManager] Impossible to enqueue new task: Request '{}' already present among the active tasks in an incomplete state", id);
        return;
    }
    m_taskQueue.Add(std::move(wrapper));
    if (m_runManageActiveTasks && !m_isPumping) Pump();
}

bool TaskManager::IsActiveTask(std::string_view taskId) const {
    return std::ranges::any_of(m_activeTasks, [&](const Run& run) { return run.IsActiveAs(taskId); });
}

// Manages the tasks once a frame while there are any, and ends then: most events have no task for days.
engine::Task<> TaskManager::Pump() {
    m_isPumping = true;
    while (!m_taskQueue.empty() || !m_activeTasks.empty()) {
        co_await engine::NextFrame();
        ManageActiveTasks();
    }
    m_isPumping = false;
}

void TaskManager::ManageActiveTasks() {
    std::erase_if(m_activeTasks, [](const Run& run) { return run.task.IsCompleted(); });
    // Starts only the tasks that are queued now. A callback may queue another one, and a task that fails at once and is retried
    // would never let this loop end.
    for (int waiting = m_taskQueue.Count(); waiting > 0 && !m_taskQueue.empty(); --waiting) {
        const TaskWrapperPtr wrapper = m_taskQueue[0];
        m_taskQueue.RemoveAt(0);
        engine::Task<> task = wrapper->RunTask(m_cancellationTokenSource.get_token());
        m_activeTasks.Add({wrapper, std::move(task)});
    }
}

void TaskManager::CancelTasks() {
    m_taskQueue.clear();
    for (Run& run : m_activeTasks) run.isCancelled = true;
    std::exchange(m_cancellationTokenSource, {}).request_stop();
}

void TaskManager::Release() {
    MarkDead();
    m_taskQueue.clear();
    for (const Run& run : m_activeTasks) run.wrapper->End();
}

}  // namespace events
