#include "engine/base/job_thread.h"

#include <algorithm>
#include <utility>

namespace engine {

JobThread::~JobThread() {
    Post({}, k_last);
    m_thread.join();
}

JobThread::Ticket JobThread::Post(Job job, int priority) {
    const std::scoped_lock lock(m_lock);
    const auto before = std::find_if(m_jobs.rbegin(), m_jobs.rend(), [&](const Posted& other) { return other.priority >= priority; });
    m_jobs.insert(before.base(), {std::move(job), priority, ++m_lastPosted});
    m_posted.notify_one();
    return m_lastPosted;
}

void JobThread::WaitFor(Ticket ticket) {
    std::unique_lock lock(m_lock);
    m_done.wait(lock, [&] { return !IsOpen(ticket); });
}

bool JobThread::IsOpen(Ticket ticket) const {
    return ticket == m_current || std::any_of(m_jobs.begin(), m_jobs.end(), [&](const Posted& job) { return job.ticket == ticket; });
}

// Does the jobs until it comes to an empty one, which the destructor posts as the last.
void JobThread::Work() {
    std::unique_lock lock(m_lock);
    while (true) {
        m_posted.wait(lock, [this] { return !m_jobs.empty(); });
        Job job = std::move(m_jobs.front().job);
        m_current = m_jobs.front().ticket;
        m_jobs.pop_front();
        if (!job) return;
        lock.unlock();
        std::exchange(job, {})();
        lock.lock();
        m_current.reset();
        m_done.notify_all();
    }
}

}  // namespace engine
