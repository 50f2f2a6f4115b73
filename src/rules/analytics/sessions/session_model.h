#pragma once

#include "kit/foundation/account/base_data.h"

namespace analytics {

// The player's runs of the game, as the account remembers them. Empty dates are not set.
class GameAccountSessionModel {
public:
    explicit GameAccountSessionModel(foundation::IBufferedDataProvider& account) : m_gameAccount(account) {}

    int SessionCount() const { return m_gameAccount.Ints().GetValueOrDefault("SessionCount"); }
    void SetSessionCount(int count) { m_gameAccount.Ints().Set("SessionCount", count); }
    // Whole seconds in which the present session had the player's attention.
    int SessionDuration() const { return m_gameAccount.Ints().GetValueOrDefault("SessionDuration"); }
    void SetSessionDuration(int seconds) { m_gameAccount.Ints().Set("SessionDuration", seconds); }
    int LastRetentionCheckDay() const { return m_gameAccount.Ints().GetValueOrDefault("LastRetentionCheckDay"); }
    void SetLastRetentionCheckDay(int day) { m_gameAccount.Ints().Set("LastRetentionCheckDay", day); }
    // The player's sampling value, from 1 to 100 once it is drawn: his events are sent where at least so many percent are asked for.
    float ProfileSamplingRate() const { return m_gameAccount.Floats().GetValueOrDefault("ProfileSamplingRate"); }
    void SetProfileSamplingRate(float rate) { m_gameAccount.Floats().Set("ProfileSamplingRate", rate); }
    engine::DateTime FirstStart() const { return m_gameAccount.Dates().GetValueOrDefault("FirstStart"); }
    void SetFirstStart(engine::DateTime time) { m_gameAccount.Dates().Set("FirstStart", time); }
    // Since when the game has had the player's attention; empty while it has not.
    engine::DateTime SessionStart() const { return m_gameAccount.Dates().GetValueOrDefault("SessionStart"); }
    void SetSessionStart(engine::DateTime time) { m_gameAccount.Dates().Set("SessionStart", time); }

    // Joins the sessions of two accounts: the greater or later of each value, and the other's sampling value if it has one.
    void Merge(const GameAccountSessionModel& other);

private:
    foundation::IBufferedDataProvider& m_gameAccount;
};

}  // namespace analytics
