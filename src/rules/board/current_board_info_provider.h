#pragma once

#include "engine/base/ref.h"
#include "kit/foundation/account/account_service.h"

namespace account {
class GameAccount;
class IEndOfContentStateProvider;
}  // namespace account

namespace board {

class IBoardInfo;
class IBoardInfoService;

// Knows which board is in play. Whatever differs between boards, decks of cards too, goes by its answer.
class CurrentBoardInfoProvider {
public:
    static constexpr const char* k_endOfContentBoardStem = "ENDOFCONTENT";

    CurrentBoardInfoProvider(foundation::AccountService<account::GameAccount>& gameAccountService, IBoardInfoService& boardInfoService,
                             const account::IEndOfContentStateProvider& endOfContentService)
        : m_gameAccountService(gameAccountService), m_boardInfoService(boardInfoService), m_endOfContentService(endOfContentService) {}

    // Whether the player is on the board for those who have completed all others, or have won all levels and take part in the event that
    // follows.
    bool IsEndOfContentBoardInPlay() const;
    bool IsPlayerParticipatingInEndOfContent() const;
    bool HasPlayerLevelsLeft() const;
    // The board in play; none when its data isn't there.
    engine::Maybe<const IBoardInfo> CurrentBoardInfo() const;
    // The board of the account's index, also while the end-of-content board is in play.
    engine::Maybe<const IBoardInfo> RegularBoardInfo() const;

    // The board's place among the others; the last one has no next, though it has an index.
    int CurrentBoardIndex() const;
    int NextBoardIndex() const { return CurrentBoardIndex() + 1; }

private:
    foundation::AccountService<account::GameAccount>& m_gameAccountService;
    IBoardInfoService& m_boardInfoService;
    const account::IEndOfContentStateProvider& m_endOfContentService;
};

}  // namespace board
