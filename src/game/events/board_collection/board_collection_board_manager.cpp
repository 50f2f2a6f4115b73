/*
 * Puts the tokens of a board collection event on the board's tiles and takes them away again.
 * Tiles are registered first, each with a behaviour that reports the player's entry. Update then
 * takes up an active event, has its tile indices generated when the event asks for them, and
 * clears up when it ends. The event's index assigner calls CreateTileAttachments whenever the
 * indices change. A collected token leaves the map at once, while the sequence controller and an
 * unawaited task finish its animation. The map therefore tells which tiles are occupied, not which
 * token objects still exist.
 */
#include "game/events/board_collection/board_collection_board_manager.h"

#include "engine/animation/clip_player.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/draw/camera.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/events/board_collection/board_collection_event.h"
#include "game/events/board_collection/board_collection_token_sequence_controller.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/world/camera/world_camera_service.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/particles/billboard.h"
#include "rules/board/framework/presenters.h"

namespace events {

namespace {

const engine::Registered<BoardCollectionEventTileAttachmentMono> s_boardCollectionTileAttachment;

// Sits on every registered tile, with or without a token; CollectAttachmentAtTile ignores a tile
// that has none.
class BoardCollectionEventAttachmentConsumeBehaviour : public board::ITileBehaviour {
public:
    BoardCollectionEventAttachmentConsumeBehaviour(BoardCollectionEventBoardManager& manager, int tileIndex)
        : m_tileAttachmentManager(manager), m_tileIndex(tileIndex) {}

    std::string Type() const override { return board::Behaviours::Entered; }
    engine::Task<> Activate() override {
        if (m_tileAttachmentManager) m_tileAttachmentManager->CollectAttachmentAtTile(m_tileIndex);
        return engine::CompletedTask();
    }

private:
    // A Ref that is tested before use, since the tile's presenter owns this behaviour and may
    // outlast the manager.
    const engine::Ref<BoardCollectionEventBoardManager> m_tileAttachmentManager;
    const int m_tileIndex;
};

}  // namespace

void BoardCollectionEventTileAttachmentMono::Describe(engine::Fields& f) {
    BaseTileAttachmentMono::Describe(f);
    f("Billboard", Billboard)("TokenSpawnPoint", TokenSpawnPoint)("Animation", m_animation);
    f("InAnimationName", InAnimationName)("CollectAnimationName", CollectAnimationName)("RemoveAnimationName", RemoveAnimationName);
    f("DelayBetweenCollectionAndStreamStartSeconds", DelayBetweenCollectionAndStreamStartSeconds);
}

float BoardCollectionEventTileAttachmentMono::GetClipLength(std::string_view animationName) const {
    const auto clip = m_animation->FindClip(animationName);
    return clip ? clip->Length() : 0;
}

// Projects the spawn point through the stage's main camera and keeps only x and y: a result of
// (320, 540, 12) becomes (320, 540, 0).
glm::vec3 BoardCollectionEventTileAttachmentMono::GetTokenSpawnPosition() const {
    return {glm::vec2(engine::Camera::Main(Object().GetStage())->WorldToScreen(TokenSpawnPoint->Position())), 0};
}

BoardCollectionEventBoardManager::BoardCollectionEventBoardManager(content::ContentAbstractionSystem& cas,
                                                                   const world::WorldCameraService& cameraService,
                                                                   const board::IPlayerTokenPositionProvider& playerTokenPositionProvider,
                                                                   const GameBrisaEventService& eventService,
                                                                   BoardCollectionEventTokenSequenceController& tokenSequenceController)
    : m_cas(cas),
      m_cameraService(cameraService),
      m_playerTokenPositionProvider(playerTokenPositionProvider),
      m_eventService(eventService),
      m_tokenSequenceController(tokenSequenceController) {}

void BoardCollectionEventBoardManager::InitialiseAttachmentsAtTile(board::TilePresenter& presenter, board::ITileView& view,
                                                                   const board::ITileInfo&) {
    // The view must also be an engine component, as the cast to a reference throws otherwise. Its
    // scene object becomes the parent of the tile's token.
    m_tiles.Set(presenter.Id(), dynamic_cast<engine::Component&>(view).Object());
    presenter.AddBehaviour(std::make_unique<BoardCollectionEventAttachmentConsumeBehaviour>(*this, presenter.Id()));
}

// The order matters: an ended event is cleared first, so that its successor can be taken up in the
// same update. The last step serves an event that is already held, for which SetEventIfRequired
// returns early.
void BoardCollectionEventBoardManager::Update() {
    RemoveEventIfRequired();
    SetEventIfRequired();
    GenerateTileIndicesIfRequired();
}

// Only lets go of the event and its callback; the tokens stay until RemoveEventIfRequired clears
// them. A second call finds no event and does nothing.
void BoardCollectionEventBoardManager::Release() {
    if (const auto event = std::exchange(m_boardCollectionEvent, {})) {
        event->TileIndexAssigner().OnTileIndicesUpdatedEvent.Remove(this, &BoardCollectionEventBoardManager::CreateTileAttachments);
    }
}

void BoardCollectionEventBoardManager::SetEventIfRequired() {
    // Without tiles there is nowhere to put tokens, so the event is taken up in a later update,
    // once tiles are registered.
    if (m_boardCollectionEvent || m_tiles.empty()) return;
    const auto event = m_eventService.GetEarliestEventByType<BoardCollectionEvent>();
    if (!event || event->StateCategory() != EventStateCategory::Active) return;
    m_boardCollectionEvent = *event;
    m_tokenSequenceController.SetEvent(*event);
    m_attachmentTemplate = LoadAttachmentTemplate();
    // The template must be loaded before this, because the callback creates tokens from it.
    event->TileIndexAssigner().OnTileIndicesUpdatedEvent.Add(this, &BoardCollectionEventBoardManager::CreateTileAttachments);
    GenerateTileIndicesIfRequired();
    // Needed even when no indices were generated just now, since the event may already have its
    // tiles. If the callback has created the tokens, HasAttachment keeps this call from adding
    // second ones.
    CreateTileAttachments();
}

void BoardCollectionEventBoardManager::GenerateTileIndicesIfRequired() {
    if (!m_boardCollectionEvent || !m_boardCollectionEvent->ShouldGenerateTileIndices()) return;
    m_boardCollectionEvent->TileIndexAssigner().GenerateActiveTileIndices(m_playerTokenPositionProvider);
    m_boardCollectionEvent->MarkTileIndicesGenerated();
}

// Removes the tokens once the event is no longer active. The event itself may have been released by then.
void BoardCollectionEventBoardManager::RemoveEventIfRequired() {
    // An empty reference goes on to the clean-up too, so the tokens of an event that was released
    // are still removed.
    if (m_boardCollectionEvent && m_boardCollectionEvent->StateCategory() == EventStateCategory::Active) return;
    Release();
    // Removed tokens live on for the length of their remove clip, so they are hidden first to
    // vanish at once.
    HideAllAttachments();
    while (!m_activeTileAttachments.empty()) RemoveAttachmentFromTile(m_activeTileAttachments.begin()->first);
}

// Needs m_boardCollectionEvent to be set. A variation "Winter" asks for
// BoardCollectionEventTileAttachment_Winter.prefab; if that can't be loaded, a warning is logged
// and the plain prefab is used.
std::shared_ptr<engine::Template> BoardCollectionEventBoardManager::LoadAttachmentTemplate() const {
    const std::string plain = "EVENTS/BOARDCOLLECTIONEVENT/BoardCollectionEventTileAttachment";
    if (const std::string& variation = m_boardCollectionEvent->Variation(); !variation.empty()) {
        const std::string path = plain + "_" + variation + ".prefab";
        if (m_cas.CanLoadResourceAsAsset(path)) return m_cas.LoadAsset<engine::Template>(path);
        foundation::LogUtils::WarningLog(path + " can't be loaded: the board's tokens have their plain look");
    }
    return m_cas.LoadAsset<engine::Template>(plain + ".prefab");
}

void BoardCollectionEventBoardManager::CreateTileAttachments() {
    if (!m_boardCollectionEvent) return;
    for (const auto& [index, tile] : m_tiles) {
        // Only fills gaps: tiles that have a token keep it, and tokens on tiles no longer chosen
        // aren't removed here.
        if (HasAttachment(index) || !m_boardCollectionEvent->TileIndexAssigner().ShouldTileIndexHaveAttachment(index)) continue;
        auto& attachment = *tile->GetStage().Create(*m_attachmentTemplate, tile.Get()).Find<BoardCollectionEventTileAttachmentMono>();
        attachment.Billboard->SetFocusTransform(m_cameraService.WorldCamera().CameraTransform());
        m_activeTileAttachments.Set(index, attachment);
        attachment.PlayAnimation(attachment.InAnimationName);
    }
}

// Frees the tile at once: it may be chosen again while its old token is still in the air.
void BoardCollectionEventBoardManager::CollectAttachmentAtTile(int tileIndex) {
    if (!HasAttachment(tileIndex)) return;
    const Attachment attachment = m_activeTileAttachments.At(tileIndex);
    m_activeTileAttachments.Remove(tileIndex);
    if (!attachment) return;
    // The position is asked for again on each call, so it follows the token while that exists.
    // Once the token is destroyed, the place it had at collection is used.
    const auto spawnPosition = [attachment, atFirst = attachment->GetTokenSpawnPosition()] {
        return attachment ? attachment->GetTokenSpawnPosition() : atFirst;
    };
    m_tokenSequenceController.HandleTokens(spawnPosition, tileIndex, attachment->DelayBetweenCollectionAndStreamStartSeconds);
    HandleAttachmentCollection(attachment);
}

// Isn't awaited by the collection. The waits add up: with a collect clip of 0.5 seconds and a
// remove clip of 0.3, the object is destroyed about 0.8 seconds after the collection.
engine::Task<> BoardCollectionEventBoardManager::HandleAttachmentCollection(Attachment attachment) {
    attachment->PlayAnimation(attachment->CollectAnimationName);
    co_await engine::GameSeconds(attachment->GetClipLength(attachment->CollectAnimationName));
    DestroyLater(attachment);
}

// The tile counts as free immediately, although the object remains until DestroyLater has finished
// waiting.
void BoardCollectionEventBoardManager::RemoveAttachmentFromTile(int tileIndex) {
    if (!HasAttachment(tileIndex)) return;
    DestroyLater(m_activeTileAttachments.At(tileIndex));
    m_activeTileAttachments.Remove(tileIndex);
}

// Takes the reference by value, because the map's entry is removed while this task waits. It is
// tested again after the wait, as the object may have been destroyed meanwhile, for instance with
// its tile.
engine::Task<> BoardCollectionEventBoardManager::DestroyLater(Attachment attachment) {
    if (attachment) co_await engine::GameSeconds(attachment->GetClipLength(attachment->RemoveAnimationName));
    if (attachment) attachment->Object().Destroy();
}

void BoardCollectionEventBoardManager::ShowAttachmentAtTile(int tileIndex) {
    // Two things can be missing: the tile's entry, or the object behind an entry that is still
    // there.
    if (const Attachment* const attachment = m_activeTileAttachments.Find(tileIndex); attachment && *attachment) (*attachment)->Show();
}

void BoardCollectionEventBoardManager::HideAttachmentAtTile(int tileIndex) {
    if (const Attachment* const attachment = m_activeTileAttachments.Find(tileIndex); attachment && *attachment) (*attachment)->Hide();
}

void BoardCollectionEventBoardManager::ShowAllAttachments() {
    for (const auto& [index, attachment] : m_activeTileAttachments) ShowAttachmentAtTile(index);
}

void BoardCollectionEventBoardManager::HideAllAttachments() {
    for (const auto& [index, attachment] : m_activeTileAttachments) HideAttachmentAtTile(index);
}

}  // namespace events
