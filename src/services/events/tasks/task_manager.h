#pragma once

#include "services/events/tasks/task_wrapper.h"

namespace events {

// Starts an event's tasks in the frame after they were queued, and holds each until it has run.
class TaskManager : public engine::Living {
public:
    // The manager runs its tasks by itself. Without the flag its owner calls ManageActiveTasks.
    explicit TaskManager(bool runManageActiveTasks = true) : m_runManageActiveTasks(runManageActiveTasks) {}
    ~TaskManager() override { Release(); }

    // Queues a task. It is refused, and logged, while it is queued or one of its id is running.
    virtual void EnqueueTask(TaskWrapperPtr wrapper);
    bool IsActiveTask(std::string_view taskId) const;
    void ManageActiveTasks();

    // Cancels all tasks. Those that run stop after their present step, and tell their callbacks.
    void CancelTasks();
    // Ends all tasks at once, tells nobody, and takes no more.
    void Release();

private:
    struct Run {
        TaskWrapperPtr wrapper;
        engine::Task<> task;
        bool isCancelled = false;

        bool IsActiveAs(std::string_view id) const { return !isCancelled && wrapper->GetId() == id; }
    };

    engine::Task<> Pump();

    const bool m_runManageActiveTasks;
    engine::List<TaskWrapperPtr> m_taskQueue;
    engine::List<Run> m_activeTasks;
    std::stop_source m_cancellationTokenSource;
    bool m_isPumping = false;
};

}  // namespace events
