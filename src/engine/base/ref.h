#pragma once

#include <concepts>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/base/living.h"
#include "engine/base/log.h"

namespace engine {

[[noreturn]] void ThrowAbsent(const char* what);

// Refers to something that may be absent but outlives the holder. Using an absent one throws.
template <class T>
class Maybe {
public:
    Maybe() = default;
    Maybe(std::nullptr_t) {}
    Maybe(T* target) : m_target(target) {}
    Maybe(T& target) : m_target(&target) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Maybe(const Maybe<U>& other) : m_target(other.Get()) {}

    explicit operator bool() const { return m_target != nullptr; }
    T* Get() const { return m_target; }

    T& operator*() const {
        if (!m_target) ThrowAbsent(__PRETTY_FUNCTION__);
        return *m_target;
    }
    T* operator->() const { return &**this; }

    friend bool operator==(const Maybe& a, const Maybe& b) { return a.m_target == b.m_target; }

private:
    T* m_target = nullptr;
};

// A shared pointer to something that may be absent, such as an asset that data can leave out. Using an absent one throws.
template <class T>
class Shared : public std::shared_ptr<T> {
public:
    using Pointer = std::shared_ptr<T>;
    using Pointer::Pointer;
    Shared() = default;
    Shared(Pointer pointer) : Pointer(std::move(pointer)) {}

    T& operator*() const {
        if (!this->get()) ThrowAbsent(__PRETTY_FUNCTION__);
        return *this->get();
    }
    T* operator->() const { return &**this; }
};

// Refers to something that may be destroyed before the holder; it then reads as absent.
// T may be an interface, as long as the object behind it is a Living.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : m_target(target) {
        if (target) m_mark = AsLiving(target).Mark();
    }
    Ref(T& target) : Ref(&target) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : m_mark(other.m_mark), m_target(other.m_target) {}

    explicit operator bool() const { return Get() != nullptr; }
    T* Get() const { return m_mark.IsAlive() ? m_target : nullptr; }

    T& operator*() const {
        T* target = Get();
        if (!target) ThrowAbsent(__PRETTY_FUNCTION__);
        return *target;
    }
    T* operator->() const { return &**this; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    template <class U>
    friend class Ref;

    static const Living& AsLiving(const T* target) {
        if constexpr (std::derived_from<T, Living>) {
            return *target;
        } else {
            return dynamic_cast<const Living&>(*target);
        }
    }

    MarkHandle m_mark;
    T* m_target = nullptr;
};

}  // namespace engine
