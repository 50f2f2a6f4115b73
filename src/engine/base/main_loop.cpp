#include "engine/base/main_loop.h"

namespace engine {

namespace {

MainLoop* s_current = nullptr;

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
        posted.swap(m_posted);
    }
    for (const auto& call : posted) Guarded("Main loop", call);

    TaskFrame::Queue now;
    now.TakeAll(m_due);
    while (TaskFrame* frame = now.Take()) frame->Resume();
}

void MainLoop::PostFromThread(std::function<void()> call) {
    std::lock_guard hold(m_lock);
    m_posted.push_back(std::move(call));
}

}  // namespace engine
