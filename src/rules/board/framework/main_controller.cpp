#include "rules/board/framework/main_controller.h"

namespace board {

TilePresenter& ForwardTraversal::FindDestinationTilePresenter(const BoardPresenter& board, const AvatarPresenter& avatar, int rolledValue) {
    TilePresenter* tile = &*board.GetTile(avatar.TileId());
    for (int step = 0; step < rolledValue; ++step) tile = &board.GetNextTile(*tile);
    return *tile;
}

engine::Task<> ForwardTraversal::TraverseAsync(BoardPresenter& board, AvatarPresenter& avatar, int rolledValue) {
    avatar.SetDestinationTileId(FindDestinationTilePresenter(board, avatar, rolledValue).Id());
    engine::Maybe<TilePresenter> target;
    for (int step = 0; step < rolledValue; ++step) {
        if (std::exchange(m_abort, false)) co_return;
        if (target) co_await target->Trigger(Behaviours::Passed);
        TilePresenter& current = *board.GetTile(avatar.TileId());
        co_await current.Trigger(Behaviours::Exited);
        target = board.GetNextTile(current);
        co_await target->Trigger(Behaviours::Entered);
        co_await MoveAvatarAsync(avatar, *target);
        avatar.SetTileId(target->Id());
    }
    if (target) co_await target->Trigger(Behaviours::Stopped);
}

engine::Task<> ForwardTraversal::MoveAvatarAsync(AvatarPresenter& avatar, TilePresenter& targetTile) {
    co_await avatar.StartMoveAsync();
    co_await avatar.MoveToAsync(targetTile.Position());
    co_await avatar.FinishMoveAsync();
}

}  // namespace board
