#include "rules/analytics/sessions/session_model.h"

#include <algorithm>

namespace analytics {

void GameAccountSessionModel::Merge(const GameAccountSessionModel& other) {
    SetSessionCount(std::max(SessionCount(), other.SessionCount()));
    SetSessionDuration(std::max(SessionDuration(), other.SessionDuration()));
    SetLastRetentionCheckDay(std::max(LastRetentionCheckDay(), other.LastRetentionCheckDay()));
    if (other.ProfileSamplingRate() > 0) SetProfileSamplingRate(other.ProfileSamplingRate());
    SetFirstStart(std::max(FirstStart(), other.FirstStart()));
    SetSessionStart(std::max(SessionStart(), other.SessionStart()));
}

}  // namespace analytics
