#pragma once

#include "game/events/core/level_event.h"
#include "rules/account/game_account_provider.h"

namespace account {
enum class InventoryTypeEnum;
}

namespace match_scene {
enum class LevelDifficultyEnum;
struct MatchResultData;
}  // namespace match_scene

namespace events {

// A minigame's tokens, as its rules see them.
class IEventCurrencyHandler {
public:
    virtual ~IEventCurrencyHandler() = default;
    virtual int GetEventCurrency() const = 0;
    virtual void DeductEventCurrency(int amount) = 0;
};

// Moves tokens between a minigame's event and the inventory, where they wait while no event can use them.
class GameInventoryEventCurrencyHandler {
public:
    GameInventoryEventCurrencyHandler(account::GameAccountProvider& gameAccountService, std::string eventCollectionId,
                                      account::InventoryTypeEnum inventoryType)
        : m_gameAccountService(gameAccountService), m_eventCollectionId(std::move(eventCollectionId)), m_inventoryTypeEnum(inventoryType) {}

    // Move the tokens from the inventory to the event, and back. Neither does anything without an account.
    void ConsumeEventCurrencyFromGameInventory(IEvent& event) const;
    void ReturnEventCurrencyToGameInventory(IEventCurrencyHandler& event) const;

private:
    account::GameAccountProvider& m_gameAccountService;
    std::string m_eventCollectionId;
    account::InventoryTypeEnum m_inventoryTypeEnum;
};

// How many tokens a won level pays, by its difficulty.
struct LevelCurrencyPayload {
    int LevelCurrencyOnWinNormal = 0;
    int LevelCurrencyOnWinHard = 0;
    int LevelCurrencyOnWinSuperHard = 0;

    void Describe(engine::Fields& f);
};

// The covers that a minigame's player pays to take away.
struct CoverGridData {
    int Width = 0;
    int Height = 0;

    int TotalCovers() const { return Width * Height; }
    // Throws a DataError for a grid that no screen could show.
    void Validate() const;
    void Describe(engine::Fields& f);
};

// Base of the minigames: won levels pay tokens, and the player spends them on a screen of the event's own. When its time is up he
// has a last chance to do so.
class TokenEvent : public LevelEvent, public IEventMedallionCeremonyHandler, public IEventCurrencyHandler, public IExtraSaveDataReset {
public:
    static constexpr const char* k_lastChancePending = "last-chance";

    int GetEventCurrency() const override;
    // Gives the player tokens, or takes them, down to 0.
    void UpdateCurrency(int change);
    void DeductEventCurrency(int amount) override { UpdateCurrency(-amount); }
    void InvokeOnCurrencyChanged() { OnEventCurrencyChanged(); }
    engine::Listeners<> OnEventCurrencyChanged;  // not raised for tokens that come as a reward

    bool PaysForWins() const { return StateCategory() == EventStateCategory::Active && !HasCompleted() && !IsDefaultEventEnded(); }
    // The tokens that a level with this result pays.
    int TokensFor(const match_scene::MatchResultData& result) const;
    // Whether the player has ever taken a cover away.
    virtual bool HasPlayed() const = 0;
    // What a player reads who is about to give a level up.
    virtual std::string LoseLabel() const = 0;

    // The number of tokens that the player hasn't seen arrive at the medallion.
    int GetTotalPendingProgress() const;
    bool HasPendingProgress() const override { return GetTotalPendingProgress() > 0; }
    int GetTotalRawUnmodifiedPendingProgress() const override;
    void TryConsumeProgressChangeMessage() override;
    // Whether tokens go to this event. Those that come before it has begun for the player wait in the inventory, because the event
    // gives its first tokens only to a player who has none.
    bool IsCollecting() const override { return IsOn(); }
    std::string GetObjectiveType() const override { return m_tokenId; }
    std::string RewardContext() const override { return GetName(); }

    // Whether the player still has his last chance to spend tokens. The event's end waits for it.
    bool HasLastChanceNotification() const { return Inbox().HasPendingNotificationsOfType(k_lastChancePending); }
    void MarkLastChanceHandled() { Inbox().ConsumeAllNotificationsOfType(k_lastChancePending); }
    // Begins the last chance; false when there is none, or it has begun already.
    bool TryBeginLastChance() { return HasLastChanceNotification() && !std::exchange(IsLastChanceInProgress, true); }
    // Ends the last chance. Call it when the player leaves its screen, not sooner: the phone may end the app while he spends his
    // tokens.
    void EndLastChance();
    bool IsLastChanceInProgress = false;
    // Set while the player spends his tokens: neither a completed dig nor a last chance ends before this screen is closed.
    bool IsMainPopupOpen = false;
    engine::Listeners<> OnEventTerminated;

protected:
    TokenEvent(std::string eventName, std::string tokenId, EventService& eventService, const LevelEventServices& game,
               WorldSceneEventStateBuilder introduction);

    virtual const LevelCurrencyPayload& LevelCurrency() const = 0;
    void OnDataUpdated() override;
    // Adds a formula for goals. A goal with it is reached at so many steps as its parameter says.
    void AddStepRule(const std::string& formula, std::string parameter, std::function<int()> completedSteps);
    void RemoveStepRule(std::string_view formula);

    bool CanStartEvent() const;
    // Whether the event takes the tokens that wait in the inventory. After its end time it doesn't, even if it goes on because the
    // clock is uncertain.
    bool TakesWaitingTokens() const { return IsCollecting() && UtcNow() <= EndTime(); }
    // Gives up the last chance when the time of the next event has come. Until then it waits, over any number of levels.
    void MakeWay() {
        if (!IsMainPopupOpen && UniqueEventChecker::IsTimeForNext(*this)) MarkLastChanceHandled();
    }
    void AddLastChanceNotification() { Inbox().AddNotification(NotificationBuilder(k_lastChancePending, k_lastChancePending)); }
    bool CanTerminate() const {
        return IsDefaultEventEnded() && (HasCompleted() || !HasLastChanceNotification()) && !IsLastChanceInProgress;
    }
    // Whether the event was over before this start, and the player has no tokens to spend.
    bool HasNothingLeft() const { return m_game.gameData.IsAccountAvailable() && IsDefaultEventEnded() && GetEventCurrency() == 0; }

private:
    int GetCurrencyForLevelDifficulty(match_scene::LevelDifficultyEnum difficulty) const;
    void OnMatchResult(const match_scene::MatchResultData& result);

    const std::string m_tokenId;
};

}  // namespace events
