/*
 * Shows a pouch on utility tiles and keeps it hidden while the player's token is on the tile or
 * just beyond it. InitialiseAttachmentsAtTile fills a map from tile index to pouch, which the
 * other methods look things up in. After that, tile interactions drive the changes: reaching a
 * utility tile hides its pouch, and each later tile checks whether the token is far enough away to
 * show it again. The manager listens from its construction until Release, which has to be called
 * before it goes away.
 */
#include "game/world/board/reward_pouches.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/world/board/board_view.h"
#include "game/world/board/tile_view.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_view.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/board_settings.h"

namespace world {

static const engine::Registered<RewardPouchFlowButton> s_rewardPouchFlowButton;

void SceneObjectFlowButton::SendMessage(std::shared_ptr<const framework::IFlowMessage> message) const {
    // Without a parent view there is no flow state to reach, and the message is dropped.
    if (const auto view = ParentView()) view->SendMessageToParentFlowState(std::move(message));
}

void RewardPouchFlowButton::Describe(engine::Fields& f) {
    SceneObjectFlowButton::Describe(f);
    f("AttachmentMono", m_attachmentMono);
}

RewardPackTileAttachmentManager::RewardPackTileAttachmentManager(const board::BoardService& boardService, const BoardView& boardView,
                                                                 board::TileInteractionListenerService& tileInteractionListenerService,
                                                                 const account::ShardSystemService& shardSystemService)
    : m_boardService(boardService),
      m_boardView(boardView),
      m_tileInteractionListenerService(tileInteractionListenerService),
      m_shardSystemService(shardSystemService) {
    m_tileInteractionListenerService.TileInteractionEvent.Add(this, &RewardPackTileAttachmentManager::OnTileInteracted);
}

void RewardPackTileAttachmentManager::Release() {
    m_tileInteractionListenerService.TileInteractionEvent.Remove(this, &RewardPackTileAttachmentManager::OnTileInteracted);
}

void RewardPackTileAttachmentManager::InitialiseAttachmentsAtTile(board::TilePresenter&, board::ITileView& view,
                                                                  const board::ITileInfo& info) {
    const auto* const utility = dynamic_cast<UtilityTileView*>(&view);
    // While the shard system is inactive no pouch is stored, so showing, hiding and updating find
    // nothing to do.
    if (!utility || !m_shardSystemService.Active()) return;
    const int index = info.IndexOnBoard();
    m_rewardPackTileAttachments.Set(index, utility->RewardPackPouchAttachment());
    const bool isHidden = UpdateAttachmentVisibilityBasedOnDistance(m_boardService.GetPlayerTokenPositionOnCurrentBoard(), index);
    // The token may already stand near a pouch when the board is set up. Remembering that tile
    // lets OnTileInteracted bring the pouch back as the token moves on. The first one found is
    // kept.
    if (isHidden && !m_lastUtilityTileInteractedIndex) m_lastUtilityTileInteractedIndex = index;
}

// Asks what kind of tile it is, not whether a pouch was stored. A movement of 0 means the tile
// itself, and an index off the board gives false.
bool RewardPackTileAttachmentManager::HasAttachment(int tileIndex) const {
    return dynamic_cast<UtilityTileView*>(m_boardView.TryGetTile(tileIndex, 0).Get()) != nullptr;
}

void RewardPackTileAttachmentManager::RemoveAttachmentFromTile(int) {
    foundation::LogUtils::ErrorLog("Reward Pack Tile Attachments can't be removed from tiles");
}

void RewardPackTileAttachmentManager::ShowAttachmentAtTile(int tileIndex) {
    if (const auto* pouch = m_rewardPackTileAttachments.Find(tileIndex)) (*pouch)->Show();
}

void RewardPackTileAttachmentManager::HideAttachmentAtTile(int tileIndex) {
    if (const auto* pouch = m_rewardPackTileAttachments.Find(tileIndex)) (*pouch)->Hide();
}

void RewardPackTileAttachmentManager::ShowAllAttachments() {
    const auto tile = m_boardService.TryGetCurrentTileForAvatar<board::ITileInfo>();
    // With -1 for no tile, the distance to every pouch is negative, so all of them count as far
    // away and are shown.
    const int playerTileIndex = tile ? tile->IndexOnBoard() : -1;
    for (const auto& [index, pouch] : m_rewardPackTileAttachments) {
        // Goes through the distance check rather than calling Show, so pouches just behind the
        // token stay hidden.
        if (pouch->Hidden() && index != playerTileIndex) UpdateAttachmentVisibilityBasedOnDistance(playerTileIndex, index);
    }
}

void RewardPackTileAttachmentManager::HideAllAttachments() {
    for (const auto& [index, pouch] : m_rewardPackTileAttachments) pouch->Hide();
}

void RewardPackTileAttachmentManager::Update() {
    for (const auto& [index, pouch] : m_rewardPackTileAttachments) {
        // Starts the idle clip again whenever nothing else plays, which lets any other animation
        // of the pouch finish first.
        if (!pouch->Hidden() && !pouch->IsAnimationPlaying()) pouch->PlayAnimation("Idle");
    }
}

void RewardPackTileAttachmentManager::OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType) {
    // Other behaviours don't tell of the token's movement and leave the pouches as they are.
    if (behaviourType != board::Behaviours::Passed && behaviourType != board::Behaviours::Stopped) return;
    if (tile.Type() == board::TileTypeEnum::Utility) {
        m_lastUtilityTileInteractedIndex = tile.IndexOnBoard();
        HideAttachmentAtTile(tile.IndexOnBoard());
    } else if (m_lastUtilityTileInteractedIndex) {
        // Only the last utility tile reached is checked here, as the token moves away from it.
        UpdateAttachmentVisibilityBasedOnDistance(tile.IndexOnBoard(), *m_lastUtilityTileInteractedIndex);
    }
}

bool RewardPackTileAttachmentManager::UpdateAttachmentVisibilityBasedOnDistance(int playerTileIndex, int pouchTileIndex) {
    // Counts tiles past the pouch, without going round the board. If the setting is 3 and the
    // pouch is on 12, it is hidden for a token on 12, 13 or 14 and shown from 15 on. A token on 11
    // gives -1, and the pouch is shown. A token on 2 with a pouch on 28 gives -26, which is shown
    // as well.
    const int beyond = playerTileIndex - pouchTileIndex;
    const bool isNear = beyond >= 0 && beyond < m_boardService.BoardSettingsProviderService().GetSettings().ShardPouchAppearMinDistance;
    if (isNear) {
        HideAttachmentAtTile(pouchTileIndex);
    } else {
        ShowAttachmentAtTile(pouchTileIndex);
    }
    return isNear;
}

}  // namespace world
