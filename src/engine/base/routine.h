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
// What a step yields tells a host how to wait: nothing = until the next frame; seconds; the end of a frame; or the handle of a
// routine that runs already. Whoever steps by hand may look at Current(). Another routine that is yielded runs to its end first,
// whoever steps:
//     co_yield FVWorldBase::PresentSequence();
class Routine {
public:
    using Yielded = std::variant<std::monostate, WaitSeconds, EndOfFrame, std::shared_ptr<RoutineHandle>>;

    struct promise_type {
        Yielded current;
        std::unique_ptr<Routine> inner;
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
        std::suspend_always yield_value(std::shared_ptr<RoutineHandle> running) {
            current = std::move(running);
            return {};
        }

        // Waits for the inner routine, whose error comes out where it was yielded.
        struct InnerEnded : std::suspend_always {
            promise_type& promise;
            void await_resume() const {
                if (auto innerError = std::exchange(promise.error, nullptr)) std::rethrow_exception(innerError);
            }
        };
        InnerEnded yield_value(Routine routine) {
            inner = std::make_unique<Routine>(std::move(routine));
            return {{}, *this};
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

    // Runs to the next wait. True while there is more to do; an error in the routine comes out here and ends it. Before it goes on from an
    // inner routine it looks at the handle, and stays there when that has been stopped.
    bool Step(const RoutineHandle* handle = nullptr);

    bool IsFinished() const { return !m_handle || m_handle.done(); }
    const Yielded& Current() const {
        const promise_type& promise = m_handle.promise();
        return promise.inner ? promise.inner->Current() : promise.current;
    }

private:
    explicit Routine(std::coroutine_handle<promise_type> handle) : m_handle(handle) {}

    std::coroutine_handle<promise_type> m_handle;
};

// `co_yield k_nextFrame` waits for the next frame.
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
