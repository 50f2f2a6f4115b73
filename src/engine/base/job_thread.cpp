#include "engine/base/job_thread.h"

#include <future>
#include <utility>

namespace engine {

JobThread::~JobThread() {
    Post({});
    m_thread.join();
}

JobThread::Ticket JobThread::Post(Job job) {
    const std::scoped_lock lock(m_lock);
    m_jobs.push_back(std::move(job));
    m_posted.notify_one();
    return ++m_lastPosted;
}

void JobThread::WaitFor(Ticket ticket) {
    std::unique_lock lock(m_lock);
    m_done.wait(lock, [&] { return m_lastDone >= ticket; });
}

void JobThread::Run(const Job& job) {
    std::packaged_task<void()> task(job);
    WaitFor(Post(std::ref(task)));
    task.get_future().get();
}

// An empty job is the last.
void JobThread::Work() {
    std::unique_lock lock(m_lock);
    while (true) {
        m_posted.wait(lock, [this] { return !m_jobs.empty(); });
        Job job = std::move(m_jobs.front());
        m_jobs.pop_front();
        if (!job) return;
        lock.unlock();
        std::exchange(job, {})();
        lock.lock();
        ++m_lastDone;
        m_done.notify_all();
    }
}

}  // namespace engine
