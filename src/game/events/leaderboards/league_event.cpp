#include "game/events/leaderboards/league_event.h"

#include "services/events/leaderboards/leaderboard_registration_module.h"
#include "services/events/leaderboards/leaderboard_update_module.h"
#include "services/events/own_moment.h"

namespace events {

void LeagueEvent::AddLeagueModules() {
    m_leaderboardRewardsModule = AddModule<LeaderboardRewardsModule>(Rewards());
    auto& league = AddModule<LeagueLeaderboardModule>(*this, m_leaderboardsService, GetObjectiveType());
    m_leagueLeaderboardModule = league;
    m_registrationModule = AddModule<LeagueLeaderboardRegistrationModule>(*this, [this] { return HasProgressInEvent(); }, league);
    m_leaderboardUpdateModule = AddModule<LeaderboardUpdateModule>(k_updateInterval, *this, league, [this] { return GetTotalProgress(); });
    m_leaderboardUpdateModule->OnRankUpdated.Add(this, &LeagueEvent::OnModuleRankUpdated);
}

void LeagueEvent::OnDataUpdated() {
    if (m_leaderboardRewardsModule) m_leaderboardRewardsModule->Initialise();
}

const LeaderboardScores& LeagueEvent::LeaderboardScores() const { return m_leaderboardUpdateModule->LeaderboardScores(); }

int LeagueEvent::GetRankInLeaderboard() const {
    const auto& own = m_leaderboardUpdateModule->LocalPlayerScoreInLeaderboard();
    return own ? own->rank : 0;
}

bool LeagueEvent::IsRegisteredToLeaderboardAndHasScores() const {
    return m_registrationModule->RegistrationComplete() && !LeaderboardScores().empty();
}

RewardPtr LeagueEvent::RewardOfRank() const {
    const auto& rewards = m_leaderboardRewardsModule->LeaderboardRewards();
    const bool isPaid = std::ranges::any_of(rewards, [](const auto& entry) { return entry.second->IsClaimed(); });
    return isPaid ? nullptr : LeaderboardEvent::RewardOfRank();
}

void LeagueEvent::ClaimRankReward(Reward& shown) {
    shown.Claim();
    if (const RewardPtr setSince = RewardOfRank()) setSince->Claim();
}

void LeagueEvent::UpdateScores(EventService::Scores& scores) const {
    if (HasProgressInEvent()) EnterScore(scores);
}

bool LeagueEvent::HasUnclaimedReward() const {
    const RewardPtr reward = RewardOfRank();
    return reward && reward->IsClaimable();
}

void LeagueEvent::AttemptLeaderboardRegistration() { m_registrationModule->AttemptLeaderboardRegistration(); }

void LeagueEvent::SyncLocalScore() { m_leaderboardUpdateModule->UpdateLocalPlayerScoreWithLocalScoreIfRequired(GetTotalProgress()); }

void LeagueEvent::UpdateLeaderboard() {
    if (!m_registrationModule->RegistrationComplete()) return m_registrationModule->UpdateLeaderboardRegistration();
    RememberRegisteredId(GmIdFirstRegisteredWith());
    if (m_leaderboardUpdateModule->CanUpdateLeaderboard()) m_leaderboardUpdateModule->UpdateLeaderboardAsync(GmIdFirstRegisteredWith());
}

std::optional<int> LeagueEvent::FinalRank() const {
    if (!m_leaderboardUpdateModule->IsLeaderboardUpToDateForEndTime()) return std::nullopt;
    // The player's entry is looked for among the event's scores, as the backend doesn't mark it if he has become another player
    // since.
    const auto& scores = LeaderboardScores();
    const auto own = std::ranges::find_if(scores, &LeaderboardScore::IsCurrentPlayer);
    return own == scores.end() ? std::nullopt : std::optional(own->scoreModel.rank);
}

bool LeagueEvent::IsOverForPlayer() const {
    return m_game.gameData.IsAccountAvailable() && IsDefaultEventEnded() && IsEventTerminated() &&
           (!HasTakenPart() || Inbox().IsConsumed(Notification::BuiltInTypes::EventEnding));
}

bool LeagueEvent::CanEnterEndedState() {
    if (!IsDefaultEventEnded()) return false;
    if (!HasProgressInEvent() || !m_registrationModule->RegistrationComplete()) return true;
    // The event waits one more update, in which the goals of the final rank are completed.
    if (m_leaderboardUpdateModule->IsLeaderboardUpToDateForEndTime())
        return !std::exchange(m_isFirstEventEndedCheckAfterLeaderboardDownloaded, false);
    if (HasOwnMomentCome(*this)) m_leaderboardUpdateModule->ForceUpdate(GmIdFirstRegisteredWith());
    return false;
}

void LeagueEvent::AddEndingNotification() {
    if (HasTakenPart()) Inbox().AddNotification({Notification::BuiltInTypes::EventEnding, Notification::BuiltInTypes::EventEnding});
}

}  // namespace events
