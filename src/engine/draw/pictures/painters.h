#pragma once

#include <array>
#include <future>

#include "engine/base/job_thread.h"
#include "engine/draw/pictures/pixels.h"

namespace engine {

// They draw pictures while the game goes on; only the graphics thread waits for them.
class Painters {
public:
    std::shared_future<Pixels> Paint(std::function<Pixels()> draw) {
        const auto work = std::make_shared<std::packaged_task<Pixels()>>(std::move(draw));
        m_threads[m_next++ % m_threads.size()].Post([work] { (*work)(); });
        return work->get_future().share();
    }

private:
    std::array<JobThread, 3> m_threads;
    std::size_t m_next = 0;
};

}  // namespace engine
