/*
 * Drives a state machine in passes. A pass enters the current state if that is still due, updates
 * it and follows transitions until a result is 0 or a new state yields. An update requested during
 * a run can only queue another pass. An exception ends the run and leaves no current state, so
 * later updates do nothing until the machine is started again.
 */
#include "match3/core/entities/entity_fsm.h"

#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity.h"

namespace match3 {

void ReportMachineRunsAlready() { foundation::LogUtils::ErrorLog("Trying to start EntityFSM that is already running"); }

std::string EntityFSMBase::DebugString() const {
    const char* const name = StateName();
    return name ? name : "<no state>";
}

bool EntityFSMBase::Update(bool queueAdditionalUpdate) {
    if (m_isUpdating) {
        // Or-ing keeps a request that was already made when a later nested call passes false.
        m_isAdditionalUpdateQueued |= queueAdditionalUpdate;
        return false;
    }
    m_isUpdating = true;
    auto level = GridActivityLevelEnum::None;
    auto flags = GridActivityFlags::None;
    try {
        do {
            m_isAdditionalUpdateQueued = false;
            if (StateName()) RunPass(level, flags);
        } while (m_isAdditionalUpdateQueued);
    } catch (...) {
        engine::LogCurrentError("EntityFSMBase::Update");
        ParkOnError();
    }
    m_isUpdating = false;
    if (level != GridActivityLevelEnum::None || flags != GridActivityFlags::None) Entity().ReportActivity(level, flags);
    return true;
}

void EntityFSMBase::RunPass(GridActivityLevelEnum& level, GridActivityFlags& flags) {
    // Read before any transition, so a state reached during this pass counts only if another pass
    // begins in it.
    level = std::max(level, ActivityLevel());
    flags |= ActivityFlags();
    if (!m_isStateEntered) {
        EnterState();
        m_isStateEntered = true;
    }
    int result = UpdateState();
    while (result != 0) {
        if (!TryPerformTransition(result)) {
            foundation::LogUtils::ErrorLog(fmt::format("Invalid transition {} from state {}", result, DebugString()));
        }
        // Asks the state just reached, not the one left. With YieldBeforeEntry, its entry hook is
        // still due and runs at the start of the next pass.
        if (Yields()) break;
        result = UpdateState();
    }
    if (AutoUpdate()) m_module.ScheduleUpdateNextFrame();
}

void EntityFSMBase::ParkOnError() {
    const char* const state = StateName();
    foundation::LogUtils::ErrorLog(fmt::format("Park On Error: {} {}", Entity().ToText(), state ? state : "null state"), true);
    ClearState();
}

}  // namespace match3
