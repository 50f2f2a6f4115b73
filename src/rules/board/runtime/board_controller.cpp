#include "rules/board/runtime/board_controller.h"

#include "engine/base/waits.h"

namespace board {

static constexpr float k_teleportEntrySeconds = 1.2f;
static constexpr float k_jailEntrySeconds = 1.8f;

engine::Task<> BoardController::TeleportAvatarAsync(TilePresenter& targetTile, OnTeleportedDelegate onTeleported) {
    const engine::Task<> entryDelay = TileEntryDelay(targetTile, k_teleportEntrySeconds);
    co_await Teleport(targetTile, std::move(onTeleported));
    co_await entryDelay;
}

engine::Task<> BoardController::SendAvatarToJailAsync(TilePresenter& targetTile, OnTeleportedDelegate onEnteredJail) {
    const engine::Task<> entryDelay = TileEntryDelay(targetTile, k_jailEntrySeconds);
    co_await Teleport(targetTile, [&] { return EnterJail(targetTile, onEnteredJail, entryDelay); });
}

engine::Task<> BoardController::EnterJail(TilePresenter& jail, OnTeleportedDelegate onEnteredJail, engine::Task<> entryDelay) {
    if (onEnteredJail) co_await onEnteredJail();
    jail.Trigger(Behaviours::JailEnter);
    co_await entryDelay;
}

engine::Task<> BoardController::Teleport(TilePresenter& targetTile, OnTeleportedDelegate onTeleported) {
    m_boardPresenter.GetTile(m_gameAvatarPresenter.TileId())->Trigger(Behaviours::Exited);
    co_await m_gameAvatarPresenter.TeleportAvatarAsync(targetTile, m_boardPresenter.GetDirection(targetTile), std::move(onTeleported));
    co_await targetTile.Trigger(Behaviours::Stopped);
}

engine::Task<> BoardController::TileEntryDelay(TilePresenter& targetTile, float seconds) {
    co_await engine::GameSeconds(seconds);
    targetTile.Trigger(Behaviours::Entered);
}

}  // namespace board
