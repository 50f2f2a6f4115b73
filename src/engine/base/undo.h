#pragma once

#include <utility>

#include "engine/base/log.h"

namespace engine {

// Takes back a half-done change when the scope is left early. An error in taking it back is logged.
template <class Call>
class [[nodiscard]] Undo {
public:
    explicit Undo(Call call) : m_call(std::move(call)) {}
    Undo(const Undo&) = delete;
    Undo& operator=(const Undo&) = delete;
    ~Undo() {
        if (m_isArmed) Guarded("Undo", m_call);
    }

    void Dismiss() { m_isArmed = false; }

private:
    Call m_call;
    bool m_isArmed = true;
};

}  // namespace engine
