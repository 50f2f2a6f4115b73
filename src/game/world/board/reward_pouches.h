#pragma once

#include "engine/base/ordered.h"
#include "engine/ui/pointer_handlers.h"
#include "game/world/board/tile_attachments.h"
#include "kit/framework/flow/flow_input.h"

namespace account {
class ShardSystemService;
}

namespace board {
class TileInteractionListenerService;
}

namespace world {

class BoardView;

// A thing of the world that can be tapped; it stands beside a collider. Only the idle board listens to it.
class SceneObjectFlowButton : public framework::FlowInput, public engine::IPressHandler {
public:
    void OnPointerClick(const engine::PointerEvent&) override { OnPressed(); }

protected:
    virtual void OnPressed() = 0;
    // Sends the message to the flow state whose view has taken this button in. Without such a view it is dropped.
    void SendMessage(std::shared_ptr<const framework::IFlowMessage> message) const;
};

class RewardPouchTappedFlowMessage : public framework::IFlowMessage {
public:
    explicit RewardPouchTappedFlowMessage(RewardPackTileAttachmentMono& attachmentMono) : AttachmentMono(attachmentMono) {}

    const engine::Ref<RewardPackTileAttachmentMono> AttachmentMono;

    std::string AsString() const override { return "RewardPouchTappedFlowMessage"; }
};

class RewardPouchFlowButton : public SceneObjectFlowButton {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnPressed() override { SendMessage(std::make_shared<RewardPouchTappedFlowMessage>(*m_attachmentMono)); }

private:
    engine::Ref<RewardPackTileAttachmentMono> m_attachmentMono;
};

// While there are shards to win, a pouch stands on each utility. It goes when the token reaches it, and is back when the token is
// some tiles further.
class RewardPackTileAttachmentManager : public engine::Living, public ITileAttachmentManager {
public:
    RewardPackTileAttachmentManager(const board::BoardService& boardService, const BoardView& boardView,
                                    board::TileInteractionListenerService& tileInteractionListenerService,
                                    const account::ShardSystemService& shardSystemService);

    void InitialiseAttachmentsAtTile(board::TilePresenter& presenter, board::ITileView& view, const board::ITileInfo& info) override;
    // Whether a pouch belongs on the tile: on a utility's, also while there are no shards.
    bool HasAttachment(int tileIndex) const override;
    // A utility's pouch is never removed: calling this is an error.
    void RemoveAttachmentFromTile(int tileIndex) override;
    void ShowAttachmentAtTile(int tileIndex) override;
    void HideAttachmentAtTile(int tileIndex) override;
    // Shows all pouches but those that the token has just reached.
    void ShowAllAttachments() override;
    void HideAllAttachments() override;
    void Update() override;
    void Release() override;

private:
    void OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType);
    // Shows or hides one pouch. True when it hid it.
    bool UpdateAttachmentVisibilityBasedOnDistance(int playerTileIndex, int pouchTileIndex);

    const board::BoardService& m_boardService;
    const BoardView& m_boardView;
    board::TileInteractionListenerService& m_tileInteractionListenerService;
    const account::ShardSystemService& m_shardSystemService;
    engine::OrderedMap<int, engine::Ref<BaseTileAttachmentMono>> m_rewardPackTileAttachments;
    std::optional<int> m_lastUtilityTileInteractedIndex;
};

}  // namespace world
