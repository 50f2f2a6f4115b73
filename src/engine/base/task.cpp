/*
 * Carries a task through its waits and settles its outcome. A frame runs until WaitIn puts it in a
 * queue, and Resume sets it going again; a frame whose owner is gone is destroyed instead of
 * queued. Finish hands the waiting frames to the main loop.
 */
#include "engine/base/task.h"

#include "engine/base/main_loop.h"

namespace engine {

TaskFrame::TaskFrame(const Living& owner, std::coroutine_handle<> handle) : m_handle(handle), m_owner(owner.Mark()) {
    if (m_owner.IsAlive()) m_owner.Get()->m_tasks.Add(*this);
}

void TaskFrame::Resume() {
    m_running = true;
    m_handle.resume();  // the task may have ended and destroyed this object
}

void TaskFrame::WaitIn(Queue& queue) {
    m_running = false;
    if (m_owner.IsAlive()) {
        queue.Add(*this);
    } else {
        m_handle.destroy();
    }
}

void TaskFrame::End() {
    // Without an owner, a task that is running now is destroyed by its next WaitIn.
    m_owner = {};
    if (!m_running) m_handle.destroy();
}

TaskOutcome::~TaskOutcome() {
    if (m_status != TaskStatus::Failed || m_isErrorSeen) return;
    Guarded("A task whose result nobody looked at", [this] { std::rethrow_exception(m_error); });
}

void TaskOutcome::Fail(std::exception_ptr error) {
    m_error = std::move(error);
    TaskStatus status = TaskStatus::Failed;
    try {
        std::rethrow_exception(m_error);
    } catch (const Cancelled&) {
        // Also catches Ended; the destructor logs only Failed, so a cancelled task ends quietly.
        status = TaskStatus::Cancelled;
    } catch (...) {
    }
    Finish(status);
}

void TaskOutcome::ThrowUnlessDone() {
    if (m_status == TaskStatus::Running) throw Error("The task is still running");
    if (!m_error) return;
    m_isErrorSeen = true;
    std::rethrow_exception(m_error);
}

void TaskOutcome::Finish(TaskStatus status) {
    if (m_status != TaskStatus::Running) throw Error("The task has a result already");
    m_status = status;
    if (MainLoop* loop = MainLoop::Running()) loop->Continue(m_waiters);
}

}  // namespace engine
