/*
 * Runs a routine to its next wait, letting the routines nested in it finish first.
 */
#include "engine/base/routine.h"

namespace engine {

bool Routine::Step(const RoutineHandle* handle) {
    while (!IsFinished()) {
        promise_type& promise = m_handle.promise();
        if (promise.inner) {
            try {
                if (promise.inner->Step(handle)) return true;
            } catch (...) {
                // Kept for InnerEnded::await_resume, which rethrows it inside the outer routine at
                // its co_yield, where it can be caught.
                promise.error = std::current_exception();
            }
            promise.inner = nullptr;
            if (handle && !handle->IsRunning()) return true;
        }
        promise.current = {};
        m_handle.resume();
        if (promise.inner) continue;
        if (auto error = std::exchange(promise.error, nullptr)) std::rethrow_exception(error);
        return !m_handle.done();
    }
    return false;
}

}  // namespace engine
