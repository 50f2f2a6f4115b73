#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace account {

// Small numbers that the game keeps about a player's way of playing, one for each member of the enumeration. Listeners hear
// the statistic, its new value and the change; those of all statistics come first.
template <class TEnum>
class GameAccountStatsCounterBase : public engine::Living {
public:
    using StatModifiedDelegate = engine::Listener<TEnum, int, int>;

    int GetStat(TEnum stat) const;
    void SetStat(TEnum stat, int value);
    void IncrementStat(TEnum stat, int amount = 1);

    void AddStatListenerDelegate(const StatModifiedDelegate& listener) { AnyStatChangedEvent.Add(listener); }
    void RemoveStatListenerDelegate(const StatModifiedDelegate& listener) { AnyStatChangedEvent.Remove(listener); }
    void AddStatListenerDelegate(TEnum stat, const StatModifiedDelegate& listener) { m_statChangedDelegates[stat].Add(listener); }
    void RemoveStatListenerDelegate(TEnum stat, const StatModifiedDelegate& listener) { m_statChangedDelegates[stat].Remove(listener); }

protected:
    using StatAcronyms = std::initializer_list<std::pair<TEnum, std::string_view>>;

    // Statistics without an acronym are kept under their whole name.
    GameAccountStatsCounterBase(foundation::IBufferedDataProvider& account, std::string_view keyPrefix, StatAcronyms acronyms);

    virtual std::string KeyOf(TEnum stat) const { return m_cachedKeys.at(static_cast<std::size_t>(stat)); }

    foundation::IBufferedDataProvider& m_gameAccount;

private:
    using Listeners = engine::Listeners<TEnum, int, int>;

    std::vector<std::string> m_cachedKeys;
    Listeners AnyStatChangedEvent;
    engine::OrderedMap<TEnum, Listeners> m_statChangedDelegates;
};

enum class GameStatsEnum { TotalLifetimeDiceRolls, NumConsecutiveMatchesWon, NumConsecutiveMatchesLost };

// Counts over the player's whole time with the game.
class GameAccountStatsCounter : public GameAccountStatsCounterBase<GameStatsEnum> {
public:
    explicit GameAccountStatsCounter(foundation::IBufferedDataProvider& account, std::string_view keyPrefix = "Stat_");
};

// Counts the same statistics from a moment of one's own, the last reset, under a name of one's own.
class GameAccountRelativeStatsCounter {
public:
    GameAccountRelativeStatsCounter(foundation::IBufferedDataProvider& account, const std::string& name, GameAccountStatsCounter& counter)
        : m_counter(counter), m_statBases(account, name + "_StatBase_") {}

    int GetStat(GameStatsEnum stat) const { return m_counter.GetStat(stat) - GetStatBase(stat); }
    // These two change the player's statistics themselves, not only this count.
    void SetStat(GameStatsEnum stat, int value) { m_counter.SetStat(stat, value + GetStatBase(stat)); }
    void IncrementStat(GameStatsEnum stat, int amount = 1) { m_counter.IncrementStat(stat, amount); }

    int GetStatBase(GameStatsEnum stat) const { return m_statBases.GetStat(stat); }
    void ResetStatBase(GameStatsEnum stat) { m_statBases.SetStat(stat, m_counter.GetStat(stat)); }
    void ResetAllStatBases();

private:
    GameAccountStatsCounter& m_counter;
    GameAccountStatsCounter m_statBases;
};

enum class CurrentMatchGameLevelStatsEnum {
    None,
    NumPlayOnsPurchased,
    NumLevelAttempts,  // attempts at this level since the last win, with the present attempt
    BoostsUsed,
    DamageSingleBoostsUsed,
    DamageRowBoostsUsed,
    DamageColumnBoostsUsed,
    ShuffleBoostsUsed,
    CurrencyUsed,
    PreGameBoostLineBombsUsed,
    PreGameBoostAreaBombUsed,
    PreGameBoostColourBombUsed
};

// Counts within the level that is being played.
class CurrentMatchGameLevelStatsCounter : public GameAccountStatsCounterBase<CurrentMatchGameLevelStatsEnum> {
public:
    explicit CurrentMatchGameLevelStatsCounter(foundation::IBufferedDataProvider& account);
};

enum class CurrentActiveBoardStatsEnum {
    DeedCollectionDuplicateCountBoard,
    DeedCollectionDuplicateCountTier,
    DiceRolled,
    DoublesRolled,
    DiceRollsTierCount,
    DoublesTolledTierCount,
    LevelsWon,
    CoinsAdded,
    TileTypeVisitationCadenceCounter,
    ActionCardShardsRewarded
};

// Counts within the board that the player is on.
class CurrentActiveBoardStatsCounter : public GameAccountStatsCounterBase<CurrentActiveBoardStatsEnum> {
public:
    explicit CurrentActiveBoardStatsCounter(foundation::IBufferedDataProvider& account);

    // Begins anew on a new board; two counts that biasing follows from board to board stay.
    void ResetAll();
    // Begins anew in the next tier of the same board.
    void ResetForTier();

protected:
    std::string KeyOf(CurrentActiveBoardStatsEnum stat) const override;
};

}  // namespace account
