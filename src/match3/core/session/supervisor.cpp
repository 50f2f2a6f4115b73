/*
 * Runs a list of checks against the session and logs a warning for those that fail. Check first
 * asks CheckRequirements whether the board is in the wanted state, and just an OK leads on to
 * DerivedCheck. Between calls a check remembers whether its requirement was met, so it must be
 * asked in unsettled frames too, or it misses that the board moved.
 */
#include "match3/core/session/supervisor.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/basics/class_name.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/session/session.h"

namespace match3 {

using Requirement = MatchGameSupervisorCheckRequirementEnum;
using Result = MatchGameSupervisorCheckResultEnum;

std::string MatchGameSupervisorCheckBase::Name() const { return ClassName(*this); }

MatchGameSupervisorCheckResult MatchGameSupervisorCheckBase::Check(IMatchGameSession& session) {
    const Result result = CheckRequirements(session);
    if (result != Result::OK) return {result, {}};
    return DerivedCheck(session);
}

Result MatchGameSupervisorCheckBase::CheckRequirements(const IMatchGameSession& session) {
    const Requirement settled = GridSettledRequirement();
    // For No the comparison turns round: an unsettled board gives false == false, so the
    // requirement is met.
    const bool isMet = settled == Requirement::DontCare || session.GridHasSettled() == (settled == Requirement::Yes);
    // Stored even when unmet, which arms the check again. Unsettled, settled, settled, unsettled,
    // settled gives NotReady, OK, AlreadyChecked, NotReady, OK by default.
    const bool wasMet = std::exchange(m_requirementsMet, isMet);
    if (!isMet) return Result::NotReady;
    return wasMet && ValidateOncePerRequirementsMet() ? Result::AlreadyChecked : Result::OK;
}

MatchGameSupervisorCheckResult MGSCMultipleEntitiesOnSameLocation::DerivedCheck(IMatchGameSession& session) {
    MatchGameSupervisorCheckResult result{Result::OK, {}};
    session.Grid().ForEachLocation([&](const IGridLocation& location) {
        const auto count = std::count_if(location.AllUnits().begin(), location.AllUnits().end(),
                                         [this](const IEntityUnit* unit) { return m_filter(unit->Entity()); });
        if (count <= m_maxPerLocation) return;
        result.result = Result::Failure;
        // One line per crowded cell, so a single warning names them all.
        result.AppendMessage(fmt::format("location {} has {} entities that pass the filter. Max per location is {}",
                                         location.Coordinates().ToText(), count, m_maxPerLocation));
    });
    return result;
}

void MatchGameSupervisor::Update(IMatchGameSession& session) {
    for (MatchGameSupervisorCheckBase* check : m_checks) {
        const MatchGameSupervisorCheckResult found = check->Check(session);
        if (found.result != Result::Failure) continue;
        foundation::LogUtils::WarningLog(
            fmt::format("Supervisor check {} got result {}. Message: {}", check->Name(), engine::EnumName(found.result), found.message));
    }
}

}  // namespace match3
