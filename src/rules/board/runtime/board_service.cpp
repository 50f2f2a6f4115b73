#include "rules/board/runtime/board_service.h"

#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"
#include "rules/board/actions/board_action_service.h"
#include "rules/board/data/board_settings.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/events/end_of_content_event.h"

namespace board {

// The objects that are built anew for each board.
struct BoardService::Pieces {
    Pieces(const IBoardInfo& info, int tokenPosition, const engine::List<DieParts>& dice, const BoardViews& views,
           const BoardServiceParts& parts)
        : info(info),
          estateAgent(parts.gameAccountService, info, parts.boardSettingsProviderService, parts.random),
          tiles(parts.tileInitialiser.Init(info, views.boardView), views.boardView),
          avatar(views.avatarView, std::make_unique<board::AvatarModel>(), parts.tileInteractionListenerService, parts.gameAccountService),
          diceRoller(parts.boardActionService, views.diceRollerView, dice, parts.random),
          traversal(*views.boardTravelSettings, info),
          controller(tiles, avatar, diceRoller, traversal) {
        const TilePresenter& tile = *tiles.GetTile(tokenPosition);
        avatar.SetTileId(tokenPosition);
        views.avatarView.SetPositionAndDirection(tile.Position(), tiles.GetDirection(tile));
    }

    const IBoardInfo& info;
    board::PropertyEstateAgent estateAgent;
    board::BoardPresenter tiles;
    board::PlayerAvatarPresenter avatar;
    BiasableDiceRoller diceRoller;
    BoardTraversal traversal;
    BoardController controller;
};

BoardService::BoardService(BoardViews views, const BoardServiceParts& parts)
    : m_views(std::move(views)),
      m_parts(parts),
      m_rollActionPurchaseHandler(parts.gameAccountService, m_diceContextProvider, parts.currentBoardInfoProvider),
      m_infiniteBoardParticipationTracker(parts.eventService, parts.gameAccountService) {
    m_infiniteBoardParticipationTracker.Init(*this);
}

BoardService::~BoardService() = default;

BoardController& BoardService::MainController() const { return Built().controller; }
BoardTraversal& BoardService::BoardTraversalStrategy() const { return Built().traversal; }
BoardPresenter& BoardService::BoardPresenter() const { return Built().tiles; }
BiasableDiceRoller& BoardService::DiceRoller() const { return Built().diceRoller; }
PlayerAvatarPresenter& BoardService::PlayerAvatarPresenter() const { return Built().avatar; }
const PropertyEstateAgent& BoardService::PropertyEstateAgent() const { return Built().estateAgent; }

void BoardService::Initialise() {
    if (Ready()) return;
    account::GameAccount& account = m_parts.gameAccountService.Account();
    MoveOnToNewBoards();
    m_infiniteBoardParticipationTracker.RefreshParticipationState();
    const auto info = CurrentBoardInfo();
    if (!info) {
        foundation::LogUtils::ErrorLog(fmt::format("Was unable to load board info for board index `{}`", account.Board().GetBoardIndex()));
    }

    // A saved game from elsewhere may name a tile that this board lacks. The position is corrected in the account, as the biasing
    // reads it there.
    const int saved = account.PlayerToken().GetPlayerTokenPosition(*info);
    const int position = info->GetIndexOfOffsetTile(saved, 0);
    if (position != saved) account.PlayerToken().RecordPlayerTokenPosition(*info, position);

    // On the end-of-content board nothing is biased, so that everybody has the same chances in the league.
    m_parts.boardActionService.GameBiasingLevel = info->IsContextEndOfContent() ? BiasingLevelEnum::Disabled : BiasingLevelEnum::Full;

    m_views.boardView.Initialise();
    const auto& dice = m_diceContextProvider.UseEndOfContentDiceContext() ? m_views.endOfContentDiceSet : m_views.genericDiceSet;
    m_pieces = std::make_unique<Pieces>(*info, position, dice, m_views, m_parts);

    m_watchedAccount = m_parts.gameAccountService.ActiveAccount();
    account.Board().OnBoardIndexChangedEvent.Add(this, &BoardService::OnAccountBoardIndexChanged);

    SetBoardServiceOfEvents(this);
    for (IBoardServiceUser* user : FeaturesThatUseTheBoard()) {
        if (user->BoardService().Get() == this) continue;
        user->SetBoardService(this);
        user->OnBoardServiceInitialised();
    }
    OnCompletionStateChangedEvent();
}

// If the player had completed every board and new ones have arrived, moves him on to the next. The end-of-content board, on which
// he is by now, stays as he has built it, as a season may go on there. The data of the last city is cleared, because the next one
// uses the same keys for its deeds.
void BoardService::MoveOnToNewBoards() {
    if (!m_parts.gameAccountService.Account().Board().GetBoardsCompleted() || IsOnLastBoard()) return;
    const board::CurrentBoardInfoProvider& boards = m_parts.currentBoardInfoProvider;
    if (const auto completed = boards.RegularBoardInfo()) SetBoardIndexAndStartNewBoardSave(boards.NextBoardIndex(), *completed);
}

void BoardService::Update() {
    SetBoardServiceOfEvents(this);
    if (m_parts.tileAttachmentSystem) m_parts.tileAttachmentSystem->Update();
}

void BoardService::Release() {
    m_infiniteBoardParticipationTracker.Release();
    if (const auto account = m_watchedAccount.lock()) {
        account->Board().OnBoardIndexChangedEvent.Remove(this, &BoardService::OnAccountBoardIndexChanged);
    }
    if (Ready()) MainController().AbortMoveAvatar();
    if (m_parts.gameAccountService.ActiveAccount()) m_parts.gameAccountService.Account().SettleExchange();
    if (m_parts.tileAttachmentSystem) m_parts.tileAttachmentSystem->Release();
    SetBoardServiceOfEvents(nullptr);
    for (IBoardServiceUser* user : FeaturesThatUseTheBoard()) {
        if (!user->BoardService()) continue;
        user->OnBoardServiceUnset();
        user->SetBoardService(nullptr);
    }
}

void BoardService::SetBoardServiceOfEvents(engine::Maybe<BoardService> service) {
    for (events::IEvent* event : m_parts.eventService.GetAllEvents()) {
        if (auto* const user = dynamic_cast<IBoardServiceUser*>(event)) user->SetBoardService(service);
    }
}

engine::List<IBoardServiceUser*> BoardService::FeaturesThatUseTheBoard() const {
    engine::List<IBoardServiceUser*> users;
    for (config::IGameFeature* feature : m_parts.gameFeatureRegistryService.GameFeatures()) {
        auto* const provider = dynamic_cast<IBoardServiceUserProvider*>(feature);
        auto* const user = provider ? provider->GetBoardServiceUser().Get() : dynamic_cast<IBoardServiceUser*>(feature);
        if (user) users.Add(user);
    }
    return users;
}

void BoardService::OnAccountBoardIndexChanged(int boardIndex) {
    OnCompletionStateChangedEvent();
    OnBoardIndexChangedEvent(boardIndex);
}

bool BoardService::IsCurrentBoardShown() const {
    const auto current = CurrentBoardInfo();
    return !current || current.Get() == &Built().info;  // a board whose data isn't there can't take the shown one's place
}

int BoardService::GetPlayerTokenPositionOnCurrentBoard() const {
    return m_parts.gameAccountService.Account().PlayerToken().GetPlayerTokenPosition(*CurrentBoardInfo());
}

void BoardService::OnBoardTokenChanged(const std::string&) {
    if (!Ready()) return;
    UpdateAvatarBoardToken();
    PlayerAvatarPresenter().PlayAsyncAnim("Avatar_FTUEBoardLand");
}

void BoardService::AddTileActionBlockers(const engine::List<const ITileActionBlocker*>& blockers) {
    m_tileActionBlockers.insert(m_tileActionBlockers.end(), blockers.begin(), blockers.end());
}

bool BoardService::IsBlockingTileActions() const {
    return std::ranges::any_of(m_tileActionBlockers, &ITileActionBlocker::ShouldBlockTileAction);
}

bool BoardService::IsOnLastBoard() const {
    return m_parts.currentBoardInfoProvider.CurrentBoardIndex() >= m_parts.boardInfoService.BoardCount() - 1;
}

bool BoardService::IsBoardContentCompleted() const {
    const auto info = IsOnLastBoard() ? CurrentBoardInfo() : nullptr;
    if (!info) return false;
    return info->IsContextEndOfContent() || m_parts.gameAccountService.Account().PropertyPortfolio().PropertiesUntilCompletion(*info) <= 0;
}

bool BoardService::IsCompletionDue() const {
    const auto info = CurrentBoardInfo();
    return info && m_parts.gameAccountService.Account().PropertyPortfolio().HasBoardAtCurrentLevel(*info) &&
           (info->IsContextEndOfContent() || !AreAllBoardsDone());
}

bool BoardService::AreAllBoardsDone() const { return m_parts.gameAccountService.Account().Board().GetBoardsCompleted() && IsOnLastBoard(); }

bool BoardService::TryLeaveCompletedBoard() {
    // ends the exchange first: the last deed and the board's prize belong to the player already
    m_parts.gameAccountService.Account().SettleExchange();
    const IBoardInfo& completed = *CurrentBoardInfo();
    const int index = m_parts.currentBoardInfoProvider.CurrentBoardIndex();
    if (completed.IsContextEndOfContent()) {
        SetBoardIndexAndStartNewBoardSave(index, completed);
    } else if (IsOnLastBoard()) {
        NotifyBoardsContentCompleted();
        return false;
    } else {
        SetBoardIndexAndStartNewBoardSave(index + 1, completed);
    }
    return true;
}

void BoardService::NotifyBoardsContentCompleted() {
    OnCompletionStateChangedEvent();
    account::GameAccount& account = m_parts.gameAccountService.Account();
    account.PrepareForSave();
    account.Board().SetBoardsCompleted(true);
    m_infiniteBoardParticipationTracker.RefreshParticipationState();
    account.SaveEverywhere();
}

void BoardService::SetBoardIndexAndStartNewBoardSave(int boardIndex, const IBoardInfo& boardInfo) {
    account::GameAccount& account = m_parts.gameAccountService.Account();
    account.PrepareForSave();
    account.PropertyPortfolio().ClearAllData(boardInfo);
    account.BuildingPortfolio().ClearAll();
    account.PlayerToken().RecordPlayerTokenPosition(boardInfo, 0);
    // If the player begins a new city, he no longer counts as having completed all boards. Beginning the end-of-content board anew
    // doesn't change that.
    const bool isCityNew = boardIndex != account.Board().GetBoardIndex() || !boardInfo.IsContextEndOfContent();
    if (isCityNew && account.Board().GetBoardsCompleted()) {
        account.Board().SetBoardsCompleted(false);
        account.Board().SetEndOfContentBoardActive(false);
    }
    account.Board().ResetDataForNewBoard(boardIndex, boardInfo);
    m_infiniteBoardParticipationTracker.RefreshParticipationState();
    account.SaveEverywhere();
}

}  // namespace board
