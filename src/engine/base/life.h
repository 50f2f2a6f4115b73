#pragma once

#include <concepts>
#include <cstddef>
#include <deque>
#include <memory>
#include <new>
#include <utility>
#include <vector>

#include "engine/base/living.h"

namespace engine {

// One of the three spans that most things live for: the app, a scene, a match. It makes what belongs to it and
// destroys it all, last made first, when it ends. Single objects are never freed earlier, so whoever still
// refers to a removed one may go on reading it.
class Life {
public:
    Life() = default;
    Life(const Life&) = delete;
    Life& operator=(const Life&) = delete;
    ~Life() { End(); }

    // Completes the constructor, then calls the object's OnCreated(), where virtual functions work.
    template <class T, class... Args>
    T& New(Args&&... args) {
        T* made = ::new (Allocate(sizeof(T), alignof(T))) T(std::forward<Args>(args)...);
        Living* living = nullptr;
        if constexpr (std::derived_from<T, Living>) living = made;
        m_made.push_back({made, living, [](void* object) { static_cast<T*>(object)->~T(); }});
        if constexpr (requires { made->OnCreated(); }) made->OnCreated();
        return *made;
    }

    // Marks everything dead: it hears no more events, its tasks end and its Refs read as absent; it stays readable until the end.
    void MarkDead();
    // Marks everything dead, then destroys it, last made first.
    void End();

    std::size_t BytesUsed() const { return m_bytesUsed; }

private:
    struct Made {
        void* object;
        Living* living;
        void (*destroy)(void*);
    };

    void* Allocate(std::size_t size, std::size_t alignment);

    static constexpr std::size_t k_blockSize = 64 * 1024;

    std::vector<std::unique_ptr<std::byte[]>> m_blocks;
    std::byte* m_next = nullptr;
    std::size_t m_left = 0;
    std::size_t m_bytesUsed = 0;
    std::deque<Made> m_made;  // grows without moving what it holds, so no frame pays for all that went before
};

}  // namespace engine
