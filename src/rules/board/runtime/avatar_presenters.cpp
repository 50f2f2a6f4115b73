#include "rules/board/runtime/avatar_presenters.h"

#include "rules/account/game_account.h"
#include "rules/board/runtime/tile_interactions.h"

namespace board {

engine::Task<> GameAvatarPresenter::TeleportAvatarAsync(TilePresenter& targetTile, glm::vec3 targetDirection,
                                                        OnTeleportedDelegate onTeleported) {
    SetDestinationTileId(targetTile.Id());
    const glm::vec3 position = targetTile.Position();
    co_await PlayAsyncAnim("Avatar_Vanish");
    m_derivedView.SetPositionAndDirection(position, targetDirection);
    if (onTeleported) co_await onTeleported();
    co_await PlayAsyncAnim("Avatar_Appear");
    SetTileId(targetTile.Id());
}

PlayerAvatarPresenter::PlayerAvatarPresenter(IGameAvatarView& view, std::unique_ptr<AvatarModel> model,
                                             TileInteractionListenerService& tileInteractionListenerService,
                                             account::GameAccountProvider& gameAccountService)
    : GameAvatarPresenter(view, std::move(model)), m_gameAccountService(gameAccountService) {
    UpdateBoardToken();
    tileInteractionListenerService.TileInteractionEvent.Add(this, &PlayerAvatarPresenter::OnTileInteracted);
}

void PlayerAvatarPresenter::UpdateBoardToken() {
    const auto token = m_gameAccountService.Account().PlayerToken().TryGetTokenEnum();
    token ? SetBoardToken(*token) : ClearBoardToken();
}

void PlayerAvatarPresenter::OnTileInteracted(const ITileInfo& info, const std::string& behaviourType) {
    if (behaviourType != Behaviours::Stopped) return;
    m_gameAccountService.Account().PlayerToken().RecordPlayerTokenPosition(info.Board(), info.IndexOnBoard());
}

OpponentAvatarPresenter::OpponentAvatarPresenter(IGameAvatarView& view, std::shared_ptr<OpponentAvatarModel> model)
    : GameAvatarPresenter(view, std::move(model)) {
    SetBoardToken(account::BoardTokenEnum::Car);
}

}  // namespace board
