#include "rules/board/runtime/board_traversal.h"

#include "engine/base/main_loop.h"
#include "engine/base/waits.h"
#include "rules/board/data/board_settings.h"

namespace board {

engine::Task<> BoardTraversal::TraverseAsync(BoardPresenter& board, AvatarPresenter& avatar, int rolledValue) {
    m_abort = false;
    avatar.SetDestinationTileId(m_boardInfo.GetIndexOfOffsetTile(avatar.TileId(), rolledValue));
    co_await board.GetTile(avatar.TileId())->Trigger(Behaviours::ExitedFirstMove);
    co_await avatar.StartMoveAsync();
    if (m_abort) co_return;
    co_await WalkTiles(board, avatar, rolledValue);
    if (m_abort) co_return;
    co_await avatar.FinishMoveAsync();
}

engine::Task<> BoardTraversal::WalkTiles(BoardPresenter& board, AvatarPresenter& avatar, int rolledValue) {
    auto& view = dynamic_cast<IGameAvatarView&>(avatar.View());
    for (int step = 0; step < rolledValue; ++step) {
        TilePresenter& current = *board.GetTile(avatar.TileId());
        TilePresenter& target = board.GetNextTile(current);
        co_await PauseWait();
        if (step > 0) co_await TriggerAndHold(current, Behaviours::Passed);
        co_await TriggerAndHold(current, Behaviours::Exited);
        co_await TriggerAndHold(target, Behaviours::Entered);
        if (m_abort) co_return;

        HighlightCeremony(target);
        const float progress = rolledValue > 1 ? static_cast<float>(step) / static_cast<float>(rolledValue - 1) : 0;
        view.SetDurationRatio(m_boardTravelSettings.TravelCurve.Evaluate(progress));
        co_await MoveAvatarAsync(avatar, target);
        if (m_abort) co_return;
        avatar.SetTileId(target.Id());
    }
    co_await PauseWait();
    if (rolledValue > 0) co_await TriggerAndHold(*board.GetTile(avatar.TileId()), Behaviours::Stopped);
}

engine::Task<> BoardTraversal::TriggerAndHold(TilePresenter& tile, const char* behaviourType) {
    if (m_abort) co_return;
    co_await tile.Trigger(behaviourType);
    co_await PauseWait();
}

engine::Task<> BoardTraversal::PauseWait() {
    while (m_pauseState) co_await engine::NextFrame();
}

// Returns the view's own task: a coroutine around it would cost a frame for each hop.
engine::Task<> BoardTraversal::MoveAvatarAsync(AvatarPresenter& avatar, TilePresenter& targetTile) {
    return m_abort ? engine::CompletedTask() : avatar.MoveToAsync(targetTile.Position());
}

engine::Task<> BoardTraversal::HighlightCeremony(TilePresenter& tile) {
    co_await tile.Trigger(Behaviours::Highlight);
    co_await engine::GameSeconds(static_cast<float>(m_boardTravelSettings.TileHighlightStaggerDelayMs) / 1000);
    tile.Trigger(Behaviours::UnHighlight);
}

}  // namespace board
