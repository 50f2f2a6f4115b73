#include "engine/base/life.h"

#include <algorithm>

namespace engine {

void* Life::Allocate(std::size_t size, std::size_t alignment) {
    void* place = m_next;
    if (!m_next || !std::align(alignment, size, place, m_left)) {
        const std::size_t block = std::max(k_blockSize, size + alignment);
        m_blocks.push_back(std::make_unique_for_overwrite<std::byte[]>(block));
        place = m_blocks.back().get();
        m_left = block;
        std::align(alignment, size, place, m_left);
    }
    m_next = static_cast<std::byte*>(place) + size;
    m_left -= size;
    m_bytesUsed += size;
    return place;
}

void Life::MarkDead() {
    for (auto made = m_made.rbegin(); made != m_made.rend(); ++made) {
        if (made->living) made->living->MarkDead();
    }
}

void Life::End() {
    MarkDead();
    while (!m_made.empty()) {
        const Made last = m_made.back();
        m_made.pop_back();
        last.destroy(last.object);
    }
    m_blocks.clear();
    m_next = nullptr;
    m_left = m_bytesUsed = 0;
}

}  // namespace engine
