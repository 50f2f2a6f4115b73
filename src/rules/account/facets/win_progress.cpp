#include "rules/account/facets/win_progress.h"

#include "kit/foundation/account/base_data.h"

namespace account {

namespace {

constexpr const char* k_tierKey = "WSP_Tier";
constexpr const char* k_keyForHeroModeScore = "HeroModeScore";
constexpr const char* k_keyForHeroModeRewardTier = "HeroModeRewardTier";

}  // namespace

int WinStreakProgress::GetTier() const { return m_gameAccount.Ints().GetValueOrDefault(k_tierKey); }

void WinStreakProgress::SetTier(int tier) {
    m_gameAccount.Ints().Set(k_tierKey, tier);
    TierChangedEvent(tier);
}

float HeroModeProgress::GetScore() const { return m_gameAccount.Floats().GetValueOrDefault(k_keyForHeroModeScore); }
void HeroModeProgress::SetScore(float score) { m_gameAccount.Floats().Set(k_keyForHeroModeScore, score); }
int HeroModeProgress::GetRewardTier() const { return m_gameAccount.Ints().GetValueOrDefault(k_keyForHeroModeRewardTier); }
void HeroModeProgress::SetRewardTier(int tier) { m_gameAccount.Ints().Set(k_keyForHeroModeRewardTier, tier); }

}  // namespace account
