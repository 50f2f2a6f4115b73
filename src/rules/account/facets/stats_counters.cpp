#include "rules/account/facets/stats_counters.h"

#include "engine/base/enum_names.h"
#include "engine/base/numbers.h"
#include "kit/foundation/account/base_data.h"
#include "rules/account/facets/board_keys.h"

namespace account {

template <class TEnum>
GameAccountStatsCounterBase<TEnum>::GameAccountStatsCounterBase(foundation::IBufferedDataProvider& account, std::string_view keyPrefix,
                                                                StatAcronyms acronyms)
    : m_gameAccount(account) {
    for (const TEnum stat : engine::EnumValues<TEnum>()) {
        const auto found = std::find_if(acronyms.begin(), acronyms.end(), [&](const auto& entry) { return entry.first == stat; });
        m_cachedKeys.push_back(std::string(keyPrefix) + (found == acronyms.end() ? engine::EnumName(stat) : std::string(found->second)));
    }
}

template <class TEnum>
int GameAccountStatsCounterBase<TEnum>::GetStat(TEnum stat) const {
    return m_gameAccount.Ints().GetValueOrDefault(KeyOf(stat));
}

template <class TEnum>
void GameAccountStatsCounterBase<TEnum>::SetStat(TEnum stat, int value) {
    IncrementStat(stat, engine::SaturatedSum(value, -std::int64_t{GetStat(stat)}));
}

template <class TEnum>
void GameAccountStatsCounterBase<TEnum>::IncrementStat(TEnum stat, int amount) {
    if (amount == 0) return;
    const int quantity = engine::SaturatedSum(GetStat(stat), amount);
    m_gameAccount.Ints().Set(KeyOf(stat), quantity);
    AnyStatChangedEvent.Raise(stat, quantity, amount);
    if (const auto* listeners = m_statChangedDelegates.Find(stat)) listeners->Raise(stat, quantity, amount);
}

template class GameAccountStatsCounterBase<GameStatsEnum>;
template class GameAccountStatsCounterBase<CurrentMatchGameLevelStatsEnum>;
template class GameAccountStatsCounterBase<CurrentActiveBoardStatsEnum>;

GameAccountStatsCounter::GameAccountStatsCounter(foundation::IBufferedDataProvider& account, std::string_view keyPrefix)
    : GameAccountStatsCounterBase(account, keyPrefix,
                                  {{GameStatsEnum::TotalLifetimeDiceRolls, "TL_DRLLED"},
                                   {GameStatsEnum::NumConsecutiveMatchesWon, "NCMW"},
                                   {GameStatsEnum::NumConsecutiveMatchesLost, "NCML"}}) {}

void GameAccountRelativeStatsCounter::ResetAllStatBases() {
    for (const GameStatsEnum stat : engine::EnumValues<GameStatsEnum>()) ResetStatBase(stat);
}

CurrentMatchGameLevelStatsCounter::CurrentMatchGameLevelStatsCounter(foundation::IBufferedDataProvider& account)
    : GameAccountStatsCounterBase(account, "Curr_",
                                  {{CurrentMatchGameLevelStatsEnum::NumPlayOnsPurchased, "NPOP"},
                                   {CurrentMatchGameLevelStatsEnum::NumLevelAttempts, "NLA"},
                                   {CurrentMatchGameLevelStatsEnum::BoostsUsed, "USEDBOOSTS"},
                                   {CurrentMatchGameLevelStatsEnum::DamageSingleBoostsUsed, "DSUSED"},
                                   {CurrentMatchGameLevelStatsEnum::DamageRowBoostsUsed, "DRUSED"},
                                   {CurrentMatchGameLevelStatsEnum::DamageColumnBoostsUsed, "DCUSED"},
                                   {CurrentMatchGameLevelStatsEnum::ShuffleBoostsUsed, "SUSED"},
                                   {CurrentMatchGameLevelStatsEnum::CurrencyUsed, "CURUSED"}}) {}

CurrentActiveBoardStatsCounter::CurrentActiveBoardStatsCounter(foundation::IBufferedDataProvider& account)
    : GameAccountStatsCounterBase(account, "CurrB_",
                                  {{CurrentActiveBoardStatsEnum::DeedCollectionDuplicateCountBoard, "DCDCB"},
                                   {CurrentActiveBoardStatsEnum::DeedCollectionDuplicateCountTier, "DCDCT"},
                                   {CurrentActiveBoardStatsEnum::DiceRolled, "DRLLED"},
                                   {CurrentActiveBoardStatsEnum::DoublesRolled, "DBLRLLED"},
                                   {CurrentActiveBoardStatsEnum::DiceRollsTierCount, "DRLLEDTC"},
                                   {CurrentActiveBoardStatsEnum::DoublesTolledTierCount, "DBLRLLEDTC"},
                                   {CurrentActiveBoardStatsEnum::LevelsWon, "LVlW"},
                                   {CurrentActiveBoardStatsEnum::CoinsAdded, "CADD"}}) {}

std::string CurrentActiveBoardStatsCounter::KeyOf(CurrentActiveBoardStatsEnum stat) const {
    return BoardKeys::InPlay(m_gameAccount, GameAccountStatsCounterBase::KeyOf(stat));
}

void CurrentActiveBoardStatsCounter::ResetAll() {
    for (const auto stat : engine::EnumValues<CurrentActiveBoardStatsEnum>()) {
        if (stat <= CurrentActiveBoardStatsEnum::CoinsAdded) SetStat(stat, 0);
    }
}

void CurrentActiveBoardStatsCounter::ResetForTier() {
    for (const auto stat : {CurrentActiveBoardStatsEnum::DeedCollectionDuplicateCountTier, CurrentActiveBoardStatsEnum::DiceRollsTierCount,
                            CurrentActiveBoardStatsEnum::DoublesTolledTierCount}) {
        SetStat(stat, 0);
    }
}

}  // namespace account
