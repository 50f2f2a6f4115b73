#pragma once

#include <algorithm>
#include <array>
#include <cstring>
#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/living.h"
#include "engine/base/log.h"

namespace engine {

namespace detail {

template <class M>
struct MemberClassOf;
template <class F, class C>
struct MemberClassOf<F C::*> {
    using type = C;
};

}  // namespace detail

// One registered callback: an object and one of its member functions. Equal means same object and same function.
template <class... Args>
class Listener {
public:
    template <class C, class M>
        requires std::is_member_function_pointer_v<M>
    Listener(C* object, M method) : m_mark(static_cast<const Living*>(object)->Mark()) {
        using Target = typename detail::MemberClassOf<M>::type;
        static_assert(sizeof(M) <= sizeof(Method));
        m_object = static_cast<Target*>(object);
        std::memcpy(m_method.data(), &method, sizeof(M));
        m_call = [](void* target, const Method& stored, Args... args) {
            M function;
            std::memcpy(&function, stored.data(), sizeof(M));
            (static_cast<Target*>(target)->*function)(static_cast<Args>(args)...);
        };
    }

    bool IsAlive() const { return m_mark.IsAlive(); }

    void operator()(Args... args) const {
        if (IsAlive()) m_call(m_object, m_method, static_cast<Args>(args)...);
    }

    friend bool operator==(const Listener& a, const Listener& b) {
        return a.m_object == b.m_object && a.m_method == b.m_method && a.m_call == b.m_call;
    }

private:
    using Method = std::array<char, 2 * sizeof(void*)>;

    void* m_object;
    MarkHandle m_mark;
    Method m_method{};
    void (*m_call)(void*, const Method&, Args...);
};

// A listener that may be absent: who is told how a single request ended.
template <class... Args>
class Callback {
public:
    Callback() = default;
    template <class C, class M>
    Callback(C* object, M method) : m_listener(std::in_place, object, method) {}

    void operator()(Args... args) const {
        if (m_listener) (*m_listener)(static_cast<Args>(args)...);
    }

private:
    std::optional<Listener<Args...>> m_listener;
};

// A multicast event. Listeners run in the order added; one added twice runs twice; removing takes the last equal
// one. The set is taken when a raise begins. A dead receiver is not called. Copying takes the listeners of the
// moment. An error thrown by a listener ends the raise and reaches the raiser.
template <class... Args>
class Listeners {
public:
    template <class C, class M>
    void Add(C* object, M method) {
        Add(Listener<Args...>(object, method));
    }

    template <class C, class M>
    void Remove(C* object, M method) {
        Remove(Listener<Args...>(object, method));
    }

    void Add(const Listener<Args...>& listener) {
        List& list = Own();
        if (list.size() == list.capacity()) std::erase_if(list, [](const auto& present) { return !present.IsAlive(); });
        list.push_back(listener);
    }

    void Remove(const Listener<Args...>& listener) {
        if (!m_list) return;
        const auto last = std::find(m_list->rbegin(), m_list->rend(), listener);
        if (last == m_list->rend()) return;
        const auto place = m_list->rend() - last - 1;
        List& list = Own();
        list.erase(list.begin() + place);
    }

    void Clear() { m_list = nullptr; }

    bool IsEmpty() const {
        return !m_list || std::none_of(m_list->begin(), m_list->end(), [](const auto& listener) { return listener.IsAlive(); });
    }

    void Raise(Args... args) const {
        if (!m_list) return;
        const std::shared_ptr<List> present = m_list;
        for (const auto& listener : *present) listener(args...);
    }
    void operator()(Args... args) const { Raise(args...); }

    // Calls the listeners from the engine into the game: a listener's error is logged, and the next one is called.
    void RaiseEach(std::string_view where, Args... args) const {
        if (!m_list) return;
        const std::shared_ptr<List> present = m_list;
        for (const auto& listener : *present) {
            Guarded(where, [&] { listener(args...); });
        }
    }

private:
    using List = std::vector<Listener<Args...>>;

    // The list for changing: a copy while a raise walks it or another event shares it.
    List& Own() {
        if (!m_list) {
            m_list = std::make_shared<List>();
        } else if (m_list.use_count() > 1) {
            m_list = std::make_shared<List>(*m_list);
        }
        return *m_list;
    }

    std::shared_ptr<List> m_list;
};

}  // namespace engine
