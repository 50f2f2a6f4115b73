#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <variant>

namespace engine {

class Routine;
class RoutineHandle;

// Asks the routine's stepper to wait for this long in scaled game time.
struct WaitSeconds {
    float seconds;
};

// Asks the routine's stepper to go on at the end of the frame, after the late phase.
struct EndOfFrame {};

// An operation cut into steps: its owner steps it once a frame, by hand or through a component's routine host.
// What a step yields tells a host how to wait: nothing = until the next frame; seconds; the end of a frame;
// another routine, which the host runs to its end first; or the handle of one that runs already. Whoever steps by hand may look at
// Current().
class Routine {
public:
    using Yielded = std::variant<std::monostate, WaitSeconds, EndOfFrame, std::shared_ptr<Routine>, std::shared_ptr<RoutineHandle>>;

    struct promise_type {
        Yielded current;
        std::exception_ptr error;

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }

        std::suspend_always yield_value(std::monostate) {
            current = {};
            return {};
        }
        std::suspend_always yield_value(WaitSeconds wait) {
            current = wait;
            return {};
        }
        std::suspend_always yield_value(EndOfFrame wait) {
            current = wait;
            return {};
        }
        std::suspend_always yield_value(Routine inner);
        std::suspend_always yield_value(std::shared_ptr<RoutineHandle> running) {
            current = std::move(running);
            return {};
        }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine() {
        if (m_handle) m_handle.destroy();
    }

    // Runs to the next yield. True while there is more to do; an error in the routine comes out here and ends it.
    bool Step() {
        if (IsFinished()) return false;
        m_handle.promise().current = {};
        m_handle.resume();
        if (auto error = std::exchange(m_handle.promise().error, nullptr)) std::rethrow_exception(error);
        return !m_handle.done();
    }

    bool IsFinished() const { return !m_handle || m_handle.done(); }
    const Yielded& Current() const { return m_handle.promise().current; }

private:
    explicit Routine(std::coroutine_handle<promise_type> handle) : m_handle(handle) {}

    std::coroutine_handle<promise_type> m_handle;
};

inline std::suspend_always Routine::promise_type::yield_value(Routine inner) {
    current = std::make_shared<Routine>(std::move(inner));
    return {};
}

// co_yield k_nextFrame;
inline constexpr std::monostate k_nextFrame;

// A routine that a host steps: tells whether it still runs, and can stop it.
class RoutineHandle {
public:
    bool IsRunning() const { return m_isRunning; }
    void Stop() { m_isRunning = false; }

private:
    bool m_isRunning = true;
};

}  // namespace engine
