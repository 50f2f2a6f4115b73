#pragma once

#include <coroutine>
#include <functional>
#include <mutex>
#include <vector>

#include "engine/base/task.h"

namespace engine {

// Where tasks go on. The frame loop runs one pass a frame. When a task ends there, whoever awaits it goes on in the same pass, and so on:
// an answer takes no longer through many tasks than through one.
class MainLoop {
public:
    MainLoop();
    MainLoop(const MainLoop&) = delete;
    MainLoop& operator=(const MainLoop&) = delete;
    ~MainLoop();

    // The loop of this run; there is one at the most. Asking for an absent one with Current() throws.
    static MainLoop* Running();
    static MainLoop& Current();

    // Makes those tasks due that have waited for a later frame.
    void BeginFrame() { m_due.TakeAll(m_nextFrame); }
    // Resumes the tasks that wait for the fixed step.
    void RunFixedStep();
    void AdvanceGameTime(double seconds) { m_gameTime += seconds; }
    void Pass();

    // The scaled seconds since the start.
    double GameTime() const { return m_gameTime; }

    // Calls `isOver` in every pass, and again whenever tasks have gone on there, until it answers true; the tasks that it completes go on
    // in that pass.
    void Watch(std::function<bool()> isOver);

    void Continue(TaskFrame::Queue& waiting) { m_due.TakeAll(waiting); }

    // The only way in from a worker thread: makes the call in the next pass.
    void PostFromThread(std::function<void()> call);

private:
    friend struct Yield;
    friend struct NextFrame;
    friend struct FixedStep;

    // how many tasks may end one after the other in one pass; an endless chain of them doesn't hold up the frame
    static constexpr int k_longestChain = 64;

    void RunWatches();

    TaskFrame::Queue m_due;
    TaskFrame::Queue m_nextPass;
    TaskFrame::Queue m_nextFrame;
    TaskFrame::Queue m_fixedStep;
    double m_gameTime = 0;
    std::mutex m_lock;
    std::vector<std::function<void()>> m_posted;
    std::vector<std::function<bool()>> m_watches;
};

// `co_await Yield()` goes on in the main loop's next pass.
struct Yield {
    bool await_ready() const { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiting) {
        waiting.promise().WaitIn(MainLoop::Current().m_nextPass);
    }
    void await_resume() const {}
};

// `co_await NextFrame()` goes on in a later frame.
struct NextFrame {
    bool await_ready() const { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiting) {
        waiting.promise().WaitIn(MainLoop::Current().m_nextFrame);
    }
    void await_resume() const {}
};

// `co_await FixedStep()` goes on after the next fixed step, of which a frame has none, one or several.
struct FixedStep {
    bool await_ready() const { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiting) {
        waiting.promise().WaitIn(MainLoop::Current().m_fixedStep);
    }
    void await_resume() const {}
};

}  // namespace engine
