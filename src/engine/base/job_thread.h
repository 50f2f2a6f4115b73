#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// A thread that does jobs in their order. Such a one owns what it reads, and doesn't throw.
class JobThread {
public:
    using Job = std::function<void()>;
    using Ticket = std::uint64_t;

    JobThread() : m_thread([this] { Work(); }) {}
    // The end waits for the jobs that are left.
    ~JobThread();

    Ticket Post(Job job);
    void WaitFor(Ticket ticket);
    // Returns when it is done, and throws what it has thrown.
    void Run(const Job& job);

private:
    void Work();

    std::mutex m_lock;
    std::condition_variable m_posted, m_done;
    std::deque<Job> m_jobs;
    Ticket m_lastPosted = 0, m_lastDone = 0;
    std::thread m_thread;
};

}  // namespace engine
