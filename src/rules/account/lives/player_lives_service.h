#pragma once

#include "rules/account/game_account.h"
#include "rules/account/lives/lives_settings.h"
#include "rules/account/lives/player_lives.h"

namespace presentation {
class GameLocalisationService;
}

namespace match_scene {
struct MatchResultData;
}

namespace account {

class MatchGameManagerService;

// A level costs a life, unless it is won. Lives come back with time, up to a maximum; for a while there may be as many as one
// likes. So that ending the app saves nobody a life, a level begins with a promise of one, which is taken at the next start if
// the level has no other end.
class PlayerLivesService : public IPlayerLives, public framework::IService, public framework::IUpdateSubscriber, public engine::Living {
public:
    PlayerLivesService(GameAccountProvider& gameAccountService, MatchGameManagerService& matchGameManagerService,
                       const presentation::GameLocalisationService& localisationService, const framework::ITimeProvider& timeProvider,
                       const LivesSettingsProviderService& settingsProvider);

    int GetNumLives() const override;
    bool LivesFull() const override { return GetNumLives() >= Settings().MaxLives; }
    // Whether a level can be started.
    bool LivesRemaining() const { return GetNumLives() > 0 || IsInfiniteLivesActive(); }
    bool IsInfiniteLivesActive() const override;
    bool FreeLivesAvailable() const override { return false; }

    // What a refill costs, and how many lives it gives. The caller charges the player.
    int RefillCost() const { return Settings().RefillCost; }
    int GetNumberOfLivesToRefill() const { return std::max(Settings().MaxLives - GetNumLives(), 0); }
    void RefillLives();
    void AddLives(int amount);
    // Takes a life; false when there is none to spend.
    bool TryDeductLife(bool markLivesChanged = true);
    // Notes when lives last changed. The wait for the next life counts from then.
    void LogLastTimeLivesChanged(engine::DateTime time);

    // A level begins, and its life is promised. With `performSave` the account is saved on the device.
    void SetLifeDeductionPromise(bool performSave);
    bool IsLifeDeductionPromised() const;
    // The level is won, and the promise lapses; this happens by itself.
    void ResetLifeDeductionPromise(bool performSave);
    // The level is lost or given up, and the life is taken. With `useTimeStamp` the level was cut off in an earlier run: the next
    // life is counted from the level's start, and none is taken if lives were without end then.
    void ApplyLifeDeductionPromise(bool useTimeStamp);

    std::string GetTimeString() const override { return GetTimeString(IsInfiniteLivesActive()); }
    std::string GetTimeString(bool isInfiniteLives) const;
    // The time that is left of lives without end; "INF" when there is none.
    std::string GetInfiniteLivesTimeString() const;
    engine::TimeSpan GetTimeUntilNextLifeRegeneration() const;
    engine::TimeSpan GetTimeUntilLivesFull() const;

    void Update() override;

private:
    void OnActiveGameAccountChanged(GameAccount&) { ApplyLifeDeductionPromise(true); }
    void OnMatchResult(const match_scene::MatchResultData& data);
    void MarkLivesChanged(engine::DateTime timeOfChange);
    void ClaimRegeneratedLives(engine::DateTime now);

    const LivesSettings& Settings() const { return m_settingsProvider.GetSettings(); }
    engine::TimeSpan RefillTime() const { return engine::TimeSpan::Seconds(Settings().RefillTimeInSeconds); }
    GameAccount& Account() const;
    engine::DateTime RegenerationStart() const;

    GameAccountProvider& m_gameAccountService;
    const presentation::GameLocalisationService& m_localisationService;
    const framework::ITimeProvider& m_timeProvider;
    const LivesSettingsProviderService& m_settingsProvider;
};

}  // namespace account
