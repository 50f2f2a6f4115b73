#pragma once

#include <algorithm>
#include <vector>

namespace match3 {

template <class T>
class ICallbackListener {
public:
    virtual ~ICallbackListener() = default;
    virtual void ReceiveCallback(T value) = 0;
};

// Listeners that register once each. A listener that leaves during a call is still called in it, one that joins is not.
template <class T>
class CallbackList {
public:
    bool AddListener(ICallbackListener<T>& listener) {
        if (std::find(m_listeners.begin(), m_listeners.end(), &listener) != m_listeners.end()) return false;
        m_listeners.push_back(&listener);
        return true;
    }
    bool RemoveListener(ICallbackListener<T>& listener) {
        const auto found = std::find(m_listeners.begin(), m_listeners.end(), &listener);
        if (found == m_listeners.end()) return false;
        m_listeners.erase(found);
        return true;
    }

    void InvokeCallback(T value) {
        // The list is taken out and put back, so that it keeps its memory.
        std::vector<ICallbackListener<T>*> present = std::move(m_listenersForIteration);
        present.assign(m_listeners.begin(), m_listeners.end());
        for (ICallbackListener<T>* listener : present) listener->ReceiveCallback(value);
        m_listenersForIteration = std::move(present);
    }

private:
    std::vector<ICallbackListener<T>*> m_listeners;
    std::vector<ICallbackListener<T>*> m_listenersForIteration;
};

}  // namespace match3
