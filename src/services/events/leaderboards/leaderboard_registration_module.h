#pragma once

#include <functional>

#include "kit/framework/time/pause.h"
#include "services/events/leaderboards/leaderboard_modules.h"

namespace events {

// Keeps trying to register the player on the leaderboard, with growing pauses, until the saved game says that he is registered.
class LeaderboardRegistrationModule : public EventModule {
public:
    LeaderboardRegistrationModule(Event& gameEvent, std::function<bool()> isEligible)
        : m_gameEvent(gameEvent), m_eligibleToRegisterMethod(std::move(isEligible)) {}

    // Begins the trying, for a player who is eligible. The next update sends the request.
    void AttemptLeaderboardRegistration() { m_isWanted |= m_eligibleToRegisterMethod(); }
    void UpdateLeaderboardRegistration();
    bool RegistrationComplete() const { return m_isWanted && IsRegisteredToLeaderboard(); }

protected:
    virtual TaskWrapperPtr CreateRegisterTask() = 0;
    virtual bool IsRegisteredToLeaderboard() const = 0;

private:
    Event& m_gameEvent;
    const std::function<bool()> m_eligibleToRegisterMethod;
    bool m_isWanted = false;
    TaskWrapperPtr m_registerTask;
    framework::PauseAfterFailures m_pauseAfterFailures;
};

class LeagueLeaderboardRegistrationModule : public LeaderboardRegistrationModule {
public:
    LeagueLeaderboardRegistrationModule(Event& gameEvent, std::function<bool()> isEligible, LeagueLeaderboardModule& leaderboardModule)
        : LeaderboardRegistrationModule(gameEvent, std::move(isEligible)), m_leaderboardModule(leaderboardModule) {}

private:
    TaskWrapperPtr CreateRegisterTask() override { return m_leaderboardModule.CreateRegistrationTask(); }
    bool IsRegisteredToLeaderboard() const override { return !m_leaderboardModule.TeamSavedData().LeaderboardUrl.empty(); }

    LeagueLeaderboardModule& m_leaderboardModule;
};

class RaceLeaderboardRegistrationModule : public LeaderboardRegistrationModule {
public:
    RaceLeaderboardRegistrationModule(Event& gameEvent, std::function<bool()> isEligible,
                                      CompetitiveRaceLeaderboardModule& leaderboardModule)
        : LeaderboardRegistrationModule(gameEvent, std::move(isEligible)), m_leaderboardModule(leaderboardModule) {}

private:
    TaskWrapperPtr CreateRegisterTask() override { return m_leaderboardModule.CreateFinalRegistrationTask(); }
    bool IsRegisteredToLeaderboard() const override {
        return m_leaderboardModule.RaceSavedData().State == SavedDataRaceLeaderboard::RegistrationState::FinalRegistration;
    }

    CompetitiveRaceLeaderboardModule& m_leaderboardModule;
};

}  // namespace events
