/*
 * Runs queued jobs on one background thread that starts with the first job. Start queues a job and
 * wakes the thread, Run takes the jobs by priority, and the caller polls the job it was given.
 */
#include "kit/content/bundles/worker.h"

#include <algorithm>

namespace content {

Worker::~Worker() {
    {
        std::lock_guard hold(m_lock);
        m_isEnding = true;
    }
    m_hasWork.notify_one();
    if (m_thread.joinable()) m_thread.join();
}

std::shared_ptr<Worker::Job> Worker::Start(std::function<void()> call, int priority) {
    auto job = std::make_shared<Job>();
    job->m_call = std::move(call);
    job->m_priority = priority;
    {
        std::lock_guard hold(m_lock);
        m_waiting.push_back(job);
    }
    if (!m_thread.joinable()) m_thread = std::thread(&Worker::Run, this);
    m_hasWork.notify_one();
    return job;
}

void Worker::Run() {
    while (const auto job = TakeNext()) {
        try {
            job->m_call();
        } catch (...) {
            // Kept for Check to rethrow on the caller's thread; an exception leaving Run would end
            // the program.
            job->m_error = std::current_exception();
        }
        // Set last, so whoever sees the job done can read its error.
        job->m_isDone = true;
    }
}

std::shared_ptr<Worker::Job> Worker::TakeNext() {
    std::unique_lock hold(m_lock);
    m_hasWork.wait(hold, [this] { return m_isEnding || !m_waiting.empty(); });
    // Jobs still waiting at the end are dropped and don't become done.
    if (m_isEnding) return nullptr;
    // Of equals the one that has waited longest.
    const auto next =
        std::max_element(m_waiting.begin(), m_waiting.end(), [](const auto& a, const auto& b) { return a->m_priority < b->m_priority; });
    std::shared_ptr<Job> job = std::move(*next);
    m_waiting.erase(next);
    return job;
}

}  // namespace content
