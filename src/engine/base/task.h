#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>

#include "engine/base/intrusive_list.h"
#include "engine/base/living.h"
#include "engine/base/log.h"

namespace engine {

// Ends a task without a result and without a fault.
class Cancelled : public Error {
public:
    using Error::Error;
};

// What awaiters get when the object that the task works for has ended.
class Ended : public Cancelled {
public:
    Ended() : Cancelled("The object that this task belongs to has ended") {}
};

struct WaitingTasks;

// The suspended part of a task. It belongs to the object it works for, and waits in one queue at a time.
class TaskFrame : public QueueNode<OwnedTasks>, public QueueNode<WaitingTasks> {
public:
    using Queue = IntrusiveQueue<TaskFrame, WaitingTasks>;

    TaskFrame(const Living& owner, std::coroutine_handle<> handle);

    void Resume();

    // Waits in the queue until somebody takes it out and resumes it.
    void WaitIn(Queue& queue);

    // Drops the rest of the task, at once or, while it runs, as soon as it waits.
    void End();

private:
    std::coroutine_handle<> m_handle;
    MarkHandle m_owner;
    bool m_running = true;
};

enum class TaskStatus { Running, Done, Failed, Cancelled };

// What a task leaves to whoever holds its handle.
class TaskOutcome {
public:
    TaskOutcome() = default;
    TaskOutcome(const TaskOutcome&) = delete;
    TaskOutcome& operator=(const TaskOutcome&) = delete;
    ~TaskOutcome();

    TaskStatus Status() const { return m_status; }
    TaskFrame::Queue& Waiters() { return m_waiters; }

    void Fail(std::exception_ptr error);

    // Throws the task's error, or one that says that it still runs.
    void ThrowUnlessDone();

protected:
    void Finish(TaskStatus status);

private:
    TaskStatus m_status = TaskStatus::Running;
    bool m_isErrorSeen = false;
    std::exception_ptr m_error;
    TaskFrame::Queue m_waiters;
};

template <class T>
class TaskResult : public TaskOutcome {
public:
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    void Set(Value value) {
        m_value.emplace(std::move(value));
        Finish(TaskStatus::Done);
    }

    T Get() {
        ThrowUnlessDone();
        if constexpr (std::is_void_v<T>) {
            return;
        } else if constexpr (std::copy_constructible<T>) {
            return *m_value;
        } else {
            return std::move(*m_value);
        }
    }

private:
    std::optional<Value> m_value;
};

template <class T>
struct TaskAwaiter {
    std::shared_ptr<TaskResult<T>> result;

    bool await_ready() const { return result->Status() != TaskStatus::Running; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiting) {
        waiting.promise().WaitIn(result->Waiters());
    }
    T await_resume() { return result->Get(); }
};

// A shared handle to the result of an operation that goes on over several frames. The operation starts at once,
// runs on inline when what it awaits is done, and ends with the object it works for. Only member functions of a
// Living are tasks.
template <class T = void>
class Task {
public:
    class Promise;

    explicit Task(std::shared_ptr<TaskResult<T>> result) : m_result(std::move(result)) {}

    TaskStatus Status() const { return m_result->Status(); }
    bool IsCompleted() const { return Status() != TaskStatus::Running; }

    // The task's value; throws the task's error if it failed.
    T Result() const { return m_result->Get(); }

    // The part of the result that doesn't depend on the value's type.
    std::shared_ptr<TaskOutcome> Outcome() const { return m_result; }

    auto operator co_await() const { return TaskAwaiter<T>{m_result}; }

private:
    std::shared_ptr<TaskResult<T>> m_result;
};

namespace detail {

template <class T>
class PromiseBase : public TaskFrame {
public:
    using TaskFrame::TaskFrame;
    ~PromiseBase() {
        if (m_result->Status() == TaskStatus::Running) m_result->Fail(std::make_exception_ptr(Ended()));
    }

    Task<T> get_return_object() { return Task<T>(m_result); }
    std::suspend_never initial_suspend() { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void unhandled_exception() { m_result->Fail(std::current_exception()); }

protected:
    std::shared_ptr<TaskResult<T>> m_result = std::make_shared<TaskResult<T>>();
};

// A task outlives the call that started it, so its arguments come by value, or by plain reference to what lives longer.
template <class Arg>
constexpr bool k_isTaskArgument = !std::is_rvalue_reference_v<Arg> && !std::is_const_v<std::remove_reference_t<Arg>> &&
                                  !std::same_as<std::remove_cvref_t<Arg>, std::string_view>;

}  // namespace detail

template <class T>
class Task<T>::Promise : public detail::PromiseBase<T> {
public:
    template <class Owner, class... Args>
    explicit Promise(Owner& owner, Args&&...) : detail::PromiseBase<T>(owner, std::coroutine_handle<Promise>::from_promise(*this)) {}

    void return_value(T value) { this->m_result->Set(std::move(value)); }
};

template <>
class Task<void>::Promise : public detail::PromiseBase<void> {
public:
    template <class Owner, class... Args>
    explicit Promise(Owner& owner, Args&&...) : PromiseBase(owner, std::coroutine_handle<Promise>::from_promise(*this)) {}

    void return_void() { m_result->Set({}); }
};

// A task whose result comes from elsewhere: a timer, a download, a person. Its awaiters go on in the main loop's pass,
// never inside the call that sets the result.
template <class T = void>
class TaskSource {
public:
    Task<T> GetTask() const { return Task<T>(m_result); }
    bool IsCompleted() const { return m_result->Status() != TaskStatus::Running; }

    void SetResult(typename TaskResult<T>::Value value = {}) { m_result->Set(std::move(value)); }
    void SetError(std::exception_ptr error) { m_result->Fail(std::move(error)); }
    void SetCancelled() { SetError(std::make_exception_ptr(Cancelled("Cancelled"))); }

private:
    std::shared_ptr<TaskResult<T>> m_result = std::make_shared<TaskResult<T>>();
};

}  // namespace engine

template <class T, class Owner, class... Args>
struct std::coroutine_traits<engine::Task<T>, Owner, Args...> {
    static_assert(std::is_lvalue_reference_v<Owner> && std::derived_from<std::remove_cvref_t<Owner>, engine::Living>,
                  "Only a member function of a Living is a task");
    static_assert((engine::detail::k_isTaskArgument<Args> && ...),
                  "A task's arguments come by value, or by plain reference to what outlives it");
    using promise_type = typename engine::Task<T>::Promise;
};
