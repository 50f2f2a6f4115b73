#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "engine/base/intrusive_list.h"

namespace engine {

class TaskFrame;
struct OwnedTasks;

// What stays behind of an object when it has ended, so that others can tell. Those who hold the mark are counted.
class LifeMark {
public:
    bool IsAlive() const { return m_alive; }

private:
    friend class Living;
    friend class MarkHandle;
    friend class TaskFrame;

    std::uint32_t m_holders = 0;
    bool m_alive = true;
    IntrusiveQueue<TaskFrame, OwnedTasks> m_tasks;  // the object's unfinished tasks
};

class MarkHandle {
public:
    MarkHandle() = default;
    explicit MarkHandle(LifeMark* mark) : m_mark(mark) { Hold(); }
    MarkHandle(const MarkHandle& other) : m_mark(other.m_mark) { Hold(); }
    MarkHandle(MarkHandle&& other) noexcept : m_mark(std::exchange(other.m_mark, nullptr)) {}
    MarkHandle& operator=(MarkHandle other) noexcept {
        std::swap(m_mark, other.m_mark);
        return *this;
    }
    ~MarkHandle() {
        if (m_mark && --m_mark->m_holders == 0) delete m_mark;
    }

    bool IsAlive() const { return m_mark && m_mark->m_alive; }
    LifeMark* Get() const { return m_mark; }

private:
    void Hold() {
        if (m_mark) ++m_mark->m_holders;
    }

    LifeMark* m_mark = nullptr;
};

// Base of everything that others refer to, listen for, or run tasks on. When it is marked dead it hears no more
// events, its tasks end, and every Ref to it reads as absent; its memory may stay readable for longer.
class Living {
public:
    Living() = default;
    Living(const Living&) {}
    Living& operator=(const Living&) { return *this; }
    virtual ~Living() { MarkDead(); }

    bool IsAlive() const { return !m_dead; }

    void MarkDead();
    // Ends the object's tasks, but not the object: what they were to do is of no use any more. One that is running ends as soon as it
    // waits.
    void EndTasks();

    // The mark that others hold. An object that is asked after its end answers with a dead one.
    MarkHandle Mark() const;

private:
    mutable MarkHandle m_mark;
    bool m_dead = false;
};

}  // namespace engine
