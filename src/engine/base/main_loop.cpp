/*
 * Drives tasks and callbacks on the main thread. A pass makes the posted calls, makes the tasks
 * due that wait for it, asks the watches, and then resumes due tasks in rounds, since one that
 * ends may make another due.
 */
#include "engine/base/main_loop.h"

namespace engine {

namespace {

MainLoop* s_current = nullptr;

// Resumes the tasks that are waiting now. Those that join the queue meanwhile wait for the next time.
void ResumeAll(TaskFrame::Queue& waiting) {
    TaskFrame::Queue now;
    now.TakeAll(waiting);
    while (TaskFrame* frame = now.Take()) frame->Resume();
}

}  // namespace

MainLoop::MainLoop() {
    if (s_current) throw Error("A main loop is already running");
    s_current = this;
}

MainLoop::~MainLoop() { s_current = nullptr; }

MainLoop* MainLoop::Running() { return s_current; }

MainLoop& MainLoop::Current() {
    if (!s_current) throw Error("No main loop is running");
    return *s_current;
}

void MainLoop::Pass() {
    std::vector<std::function<void()>> posted;
    {
        std::lock_guard hold(m_lock);
        // Taken out under the lock but called without it, so that a call may post another one,
        // which waits for the next pass.
        posted.swap(m_posted);
    }
    for (const auto& call : posted) Guarded("Main loop", call);
    m_due.TakeAll(m_nextPass);
    RunWatches();
    // What is still due after the last round stays in m_due for the next pass.
    for (int link = 0; link < k_longestChain && !m_due.IsEmpty(); ++link) {
        ResumeAll(m_due);
        RunWatches();
    }
}

void MainLoop::RunFixedStep() { ResumeAll(m_fixedStep); }

void MainLoop::Watch(std::function<bool()> isOver) { m_watches.push_back(std::move(isOver)); }

void MainLoop::RunWatches() {
    std::vector<std::function<bool()>> watches;
    // Emptied first, as a watch may itself add watches.
    watches.swap(m_watches);
    std::erase_if(watches, [](const auto& watch) {
        // Stays true when the watch throws, which drops it.
        bool isOver = true;
        Guarded("Main loop", [&] { isOver = watch(); });
        return isOver;
    });
    std::move(m_watches.begin(), m_watches.end(), std::back_inserter(watches));
    m_watches = std::move(watches);
}

void MainLoop::PostFromThread(std::function<void()> call) {
    std::lock_guard hold(m_lock);
    m_posted.push_back(std::move(call));
}

}  // namespace engine
