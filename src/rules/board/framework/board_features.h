#pragma once

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "services/inventory/items.h"

// Where the game's other features meet the board.
namespace board {

class BoardService;

// A feature or a live event that works on the board while its scene is there.
class IBoardServiceUser {
public:
    virtual ~IBoardServiceUser() = default;

    engine::Maybe<board::BoardService> BoardService() const { return m_boardService; }
    void SetBoardService(engine::Maybe<board::BoardService> boardService) { m_boardService = boardService; }
    // Features are told when they get the board, and before it is taken away; live events aren't.
    virtual void OnBoardServiceInitialised() {}
    virtual void OnBoardServiceUnset() {}

private:
    engine::Maybe<board::BoardService> m_boardService;
};

// A feature that has a part of its own for the work on the board.
class IBoardServiceUserProvider {
public:
    virtual ~IBoardServiceUserProvider() = default;
    virtual engine::Maybe<IBoardServiceUser> GetBoardServiceUser() = 0;
};

// A feature that has something to show before a tile does its part.
class ITileActionBlocker {
public:
    virtual ~ITileActionBlocker() = default;
    virtual bool ShouldBlockTileAction() const = 0;
};

// What stands on tiles for a while: pouches, an event's tokens.
class ITileAttachmentSystem {
public:
    virtual ~ITileAttachmentSystem() = default;
    virtual void Update() = 0;
    virtual void Release() = 0;
};

class IBoardContentCompletionStateProvider {
public:
    virtual ~IBoardContentCompletionStateProvider() = default;
    // Raised when IsBoardContentCompleted may answer otherwise than before.
    engine::Listeners<> OnCompletionStateChangedEvent;
    // Whether the player has completed the last board there is.
    virtual bool IsBoardContentCompleted() const = 0;
};

class IPlayerTokenPositionProvider {
public:
    virtual ~IPlayerTokenPositionProvider() = default;
    // The tile on which the player's token last stopped.
    virtual int GetPlayerTokenPositionOnCurrentBoard() const = 0;
};

// The feature that puts other players' tokens on the board.
class IBoardOpponents {
public:
    virtual ~IBoardOpponents() = default;
    virtual bool IsActive() const = 0;
    // Whether the next roll has one die more.
    virtual bool ExtraDieAvailable() const = 0;
    virtual void SetExtraDieAvailable(bool isAvailable) = 0;
    virtual bool CanPlayerOvertakeOpponent() const = 0;
    virtual engine::List<int> OpponentTileIndices() const = 0;
};

// The feature in which other players leave something on tiles.
class ISocialTileRewards {
public:
    virtual ~ISocialTileRewards() = default;
    // What the tile pays at present; none when the board's own rewards count.
    virtual std::optional<engine::List<inventory::ItemPtr>> TryGetRewards(int tileIndex) const = 0;
};

// How many dice the next roll has.
class NumDiceProviderService : public engine::Living {
public:
    explicit NumDiceProviderService(engine::Maybe<const IBoardOpponents> opponents) : m_opponents(opponents) {}

    int GetNumDice() const { return m_opponents && m_opponents->ExtraDieAvailable() ? 3 : 2; }

private:
    const engine::Maybe<const IBoardOpponents> m_opponents;
};

}  // namespace board
