#pragma once

#include <atomic>
#include <condition_variable>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace content {

// Waits for the device's storage in place of the main thread: one thread does the jobs, the most urgent one first.
class Worker {
public:
    class Job {
    public:
        bool IsDone() const { return m_isDone; }
        // Throws the error that ended the job.
        void Check() const {
            if (m_error) std::rethrow_exception(m_error);
        }

    private:
        friend class Worker;

        std::function<void()> m_call;
        int m_priority = 0;
        std::exception_ptr m_error;
        std::atomic<bool> m_isDone = false;
    };

    Worker() = default;
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;
    ~Worker();

    // The call must not touch what the main thread uses.
    std::shared_ptr<Job> Start(std::function<void()> call, int priority);

private:
    void Run();
    std::shared_ptr<Job> TakeNext();

    std::mutex m_lock;
    std::condition_variable m_hasWork;
    std::vector<std::shared_ptr<Job>> m_waiting;
    bool m_isEnding = false;
    std::thread m_thread;  // from the first job on
};

}  // namespace content
