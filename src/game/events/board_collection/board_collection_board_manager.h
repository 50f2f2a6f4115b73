#pragma once

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/base/task.h"
#include "game/world/board/tile_attachments.h"

namespace board {
class IPlayerTokenPositionProvider;
}

namespace content {
class ContentAbstractionSystem;
}

namespace engine {
class ClipPlayer;
class Template;
}  // namespace engine

namespace presentation {
class BillboardMono;
}

namespace world {
class WorldCameraService;
}

namespace events {

class BoardCollectionEvent;
class BoardCollectionEventTokenSequenceController;
class GameBrisaEventService;

// A token that stands on a tile and faces the camera.
class BoardCollectionEventTileAttachmentMono : public world::BaseTileAttachmentMono {
public:
    engine::Ref<presentation::BillboardMono> Billboard;
    engine::Ref<engine::SceneObject> TokenSpawnPoint;
    // The token's states, which have the names of their clips.
    std::string InAnimationName, CollectAnimationName, RemoveAnimationName;
    float DelayBetweenCollectionAndStreamStartSeconds = 0;

    // The clip's length in seconds; 0 when there is none.
    float GetClipLength(std::string_view animationName) const;
    // Where the token is on the screen.
    glm::vec3 GetTokenSpawnPosition() const;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_animation;
};

// Keeps tokens on the tiles that the active board collection has chosen, and has them collected when the player enters one.
class BoardCollectionEventBoardManager : public engine::Living, public world::ITileAttachmentManager {
public:
    BoardCollectionEventBoardManager(content::ContentAbstractionSystem& cas, const world::WorldCameraService& cameraService,
                                     const board::IPlayerTokenPositionProvider& playerTokenPositionProvider,
                                     const GameBrisaEventService& eventService,
                                     BoardCollectionEventTokenSequenceController& tokenSequenceController);

    void InitialiseAttachmentsAtTile(board::TilePresenter& presenter, board::ITileView& view, const board::ITileInfo& info) override;
    void Update() override;
    void Release() override;

    bool HasAttachment(int tileIndex) const override { return m_activeTileAttachments.Contains(tileIndex); }
    // Collects a tile's token. The player's figure doesn't wait for it.
    void CollectAttachmentAtTile(int tileIndex);
    void RemoveAttachmentFromTile(int tileIndex) override;

    void ShowAttachmentAtTile(int tileIndex) override;
    void HideAttachmentAtTile(int tileIndex) override;
    void ShowAllAttachments() override;
    void HideAllAttachments() override;

private:
    using Attachment = engine::Ref<BoardCollectionEventTileAttachmentMono>;

    void SetEventIfRequired();
    void GenerateTileIndicesIfRequired();
    void RemoveEventIfRequired();
    std::shared_ptr<engine::Template> LoadAttachmentTemplate() const;
    void CreateTileAttachments();
    engine::Task<> HandleAttachmentCollection(Attachment attachment);
    engine::Task<> DestroyLater(Attachment attachment);

    content::ContentAbstractionSystem& m_cas;
    const world::WorldCameraService& m_cameraService;
    const board::IPlayerTokenPositionProvider& m_playerTokenPositionProvider;
    const GameBrisaEventService& m_eventService;
    BoardCollectionEventTokenSequenceController& m_tokenSequenceController;

    engine::OrderedMap<int, engine::Ref<engine::SceneObject>> m_tiles;
    engine::OrderedMap<int, Attachment> m_activeTileAttachments;
    engine::Ref<BoardCollectionEvent> m_boardCollectionEvent;
    engine::Shared<engine::Template> m_attachmentTemplate;
};

}  // namespace events
