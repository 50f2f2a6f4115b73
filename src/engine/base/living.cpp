#include "engine/base/living.h"

#include "engine/base/task.h"

namespace engine {

MarkHandle Living::Mark() const {
    if (!m_mark.Get()) {
        m_mark = MarkHandle(new LifeMark);
        m_mark.Get()->m_alive = !m_dead;
    }
    return m_mark;
}

void Living::MarkDead() {
    if (m_dead) return;
    m_dead = true;
    if (!m_mark.Get()) return;
    MarkHandle mark = m_mark;  // keeps the mark alive, as a task that ends may free its last other holder
    mark.Get()->m_alive = false;
    while (TaskFrame* task = mark.Get()->m_tasks.Take()) task->End();
}

// A task that ends may begin another one on the same object, and that one stays: only the tasks that are there now are ended.
void Living::EndTasks() {
    if (!m_mark.Get()) return;
    IntrusiveQueue<TaskFrame, OwnedTasks> tasks;
    tasks.TakeAll(m_mark.Get()->m_tasks);
    while (TaskFrame* task = tasks.Take()) task->End();
}

}  // namespace engine
