#pragma once

#include "game/events/leaderboards/leaderboard_event.h"

namespace events {

class LeaderboardUpdateModule;
class LeagueLeaderboardModule;
class LeagueLeaderboardRegistrationModule;

// Base of the events that are one long contest: the first points put the player into a league, and his rank at the end decides
// his reward. Such an event stays active after its time until it has the final ranks.
class LeagueEvent : public LeaderboardEvent {
public:
    using LeaderboardEvent::LeaderboardEvent;

    const events::LeaderboardScores& LeaderboardScores() const override;
    const ILeaderboardRewardProvider& RankRewards() const override { return *m_leaderboardRewardsModule; }
    // The player's rank; 0 when he isn't on the leaderboard.
    int GetRankInLeaderboard() const override;
    bool IsRegisteredToLeaderboardAndHasScores() const;
    // Whether the player has taken part; only then is he told how it ended.
    virtual bool HasTakenPart() const { return HasProgressInEvent(); }
    // The reward for the player's rank; none when he has been paid for a place already: the final ranks may still change afterwards.
    RewardPtr RewardOfRank() const override;
    // Marks the reward that the player was shown for his place as claimed, and with it the one that the studio has set there since.
    void ClaimRankReward(Reward& shown);
    // A player without points has no score to send.
    void UpdateScores(EventService::Scores& scores) const override;
    void DebugForceLocalLeaderboardSync() { SyncLocalScore(); }

    int GetClaimableRewards() const { return static_cast<int>(std::ranges::count_if(Rewards(), &Reward::IsClaimable)); }
    bool HasUnclaimedReward() const;

    // The event terminates when the player has seen how it ended.
    bool HasPendingEndNotification() const { return Inbox().HasPendingNotificationsOfType(Notification::BuiltInTypes::EventEnding); }
    void ConsumeEventEndedNotification() { Inbox().ConsumeAllNotificationsOfType(Notification::BuiltInTypes::EventEnding); }

protected:
    virtual std::string& GmIdFirstRegisteredWith() const = 0;
    // Whether the player would gain nothing if the event were lengthened. In a league there is always a place to win, until the
    // next league has begun.
    bool HasReachedAll() const override { return UniqueEventChecker::HasMadeWay(*this); }

    void AddLeagueModules();
    // Makes the table of rewards anew.
    void OnDataUpdated() override;

    void AttemptLeaderboardRegistration();
    // Shows the player's points on the leaderboard before the backend has them.
    void SyncLocalScore();
    void UpdateLeaderboard();
    // The player's rank at the end; none before that, and while the backend hasn't told.
    std::optional<int> FinalRank() const;

    // Whether the event, after its end, has nothing left for the player: he took no part, or has seen how it ended.
    bool IsOverForPlayer() const;
    bool CanEnterEndedState();
    void AddEndingNotification();
    bool IsEventTerminated() const { return !HasPendingEndNotification() && !HasUnclaimedReward(); }

private:
    void OnModuleRankUpdated(int rank) { OnRankUpdated(rank); }

    engine::Maybe<LeaderboardRewardsModule> m_leaderboardRewardsModule;
    engine::Maybe<LeagueLeaderboardModule> m_leagueLeaderboardModule;
    engine::Maybe<LeagueLeaderboardRegistrationModule> m_registrationModule;
    engine::Maybe<LeaderboardUpdateModule> m_leaderboardUpdateModule;
    bool m_isFirstEventEndedCheckAfterLeaderboardDownloaded = true;
};

}  // namespace events
