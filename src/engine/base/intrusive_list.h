#pragma once

namespace engine {

// An object's place in a queue; it leaves by itself when destroyed. The tag tells an object's several places apart.
template <class Tag>
class QueueNode {
public:
    QueueNode() = default;
    QueueNode(const QueueNode&) = delete;
    QueueNode& operator=(const QueueNode&) = delete;
    ~QueueNode() { Leave(); }

    bool IsQueued() const { return m_next != this; }

    void Leave() {
        m_previous->m_next = m_next;
        m_next->m_previous = m_previous;
        m_next = m_previous = this;
    }

private:
    template <class T, class Tag2>
    friend class IntrusiveQueue;

    QueueNode* m_next = this;
    QueueNode* m_previous = this;
};

// A queue of objects that carry their own place in it: joining and leaving cost nothing, a destroyed member is gone.
template <class T, class Tag>
class IntrusiveQueue {
public:
    bool IsEmpty() const { return !m_head.IsQueued(); }

    void Add(T& item) {
        QueueNode<Tag>& node = item;
        node.Leave();
        node.m_previous = m_head.m_previous;
        node.m_next = &m_head;
        m_head.m_previous->m_next = &node;
        m_head.m_previous = &node;
    }

    // The first member, taken out of the queue; none when it is empty.
    T* Take() {
        if (IsEmpty()) return nullptr;
        QueueNode<Tag>* first = m_head.m_next;
        first->Leave();
        return static_cast<T*>(first);
    }

    // Moves all members of the other queue behind the present ones.
    void TakeAll(IntrusiveQueue& other) {
        while (T* item = other.Take()) Add(*item);
    }

private:
    QueueNode<Tag> m_head;
};

}  // namespace engine
