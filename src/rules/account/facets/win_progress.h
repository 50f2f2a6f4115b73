#pragma once

#include "engine/base/listeners.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace account {

// How far the player's win streak has come; 0 without one.
class WinStreakProgress : public engine::Living {
public:
    explicit WinStreakProgress(foundation::IBufferedDataProvider& account) : m_gameAccount(account) {}

    engine::Listeners<int> TierChangedEvent;

    int GetTier() const;
    void SetTier(int tier);

private:
    foundation::IBufferedDataProvider& m_gameAccount;
};

// What the finales of won levels have brought the player.
class HeroModeProgress {
public:
    explicit HeroModeProgress(foundation::IBufferedDataProvider& account) : m_gameAccount(account) {}

    float GetScore() const;
    void SetScore(float score);
    int GetRewardTier() const;
    void SetRewardTier(int tier);

private:
    foundation::IBufferedDataProvider& m_gameAccount;
};

}  // namespace account
