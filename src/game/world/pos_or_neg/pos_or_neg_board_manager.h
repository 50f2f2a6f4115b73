#pragma once

#include "engine/base/ordered.h"
#include "game/world/board/tile_attachments.h"
#include "rules/board/framework/board_views.h"
#include "rules/board/runtime/tile_interactions.h"

namespace engine {
class ClipPlayer;
class Sprite;
class SpriteRenderer;
}  // namespace engine
namespace presentation {
class BillboardMono;
}

namespace world {

struct WorldSceneServices;

// The face of whoever has left something on a tile. Its default clip takes it away.
class PosOrNegSocialFeatureTileAttachmentMono : public BaseTileAttachmentMono {
public:
    engine::Ref<presentation::BillboardMono> Billboard;

    void SetAvatar(std::shared_ptr<engine::Sprite> sprite);
    // Plays a clip; an empty name is the default one.
    void PlayAnimation(std::string_view animationName) override;
    bool IsAnimationPlaying() const override;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SpriteRenderer> m_avatarImage;
    engine::Ref<engine::ClipPlayer> m_animator;
};

// Takes the face away when the player lands on its tile.
class PosOrNegSocialFeatureAttachmentConsumeBehaviour : public engine::Living, public board::ITileBehaviour {
public:
    static constexpr const char* k_behaviourName = "PosOrNegSocialFeatureAttachmentConsume";

    PosOrNegSocialFeatureAttachmentConsumeBehaviour(int tileIndex, PosOrNegSocialFeatureTileAttachmentMono& attachment,
                                                    ITileAttachmentManager& manager)
        : m_tileIndex(tileIndex), m_attachment(attachment), m_manager(manager) {}

    std::string Type() const override { return k_behaviourName; }
    engine::Task<> Activate() override;

private:
    const int m_tileIndex;
    const engine::Ref<PosOrNegSocialFeatureTileAttachmentMono> m_attachment;
    ITileAttachmentManager& m_manager;
};

// Puts up the faces of those who robbed or boosted a tile, when the board is built; a status that comes into force later shows with the
// next scene. The manager is no part of the system of attachments, and refuses its calls.
class PosOrNegSocialFeatureBoardManager : public ITileAttachmentManager, public board::ITileInitialiser {
public:
    static constexpr const char* k_attachmentPath = "EVENTS/SOCIALFEATURE/PosOrNegSocialFeatureTileAttachment.prefab";

    explicit PosOrNegSocialFeatureBoardManager(const WorldSceneServices& services) : m_services(services) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;
    bool HasAttachment(int tileIndex) const override { return m_activeTileAttachments.Contains(tileIndex); }
    void RemoveAttachmentFromTile(int tileIndex) override;

    void InitialiseAttachmentsAtTile(board::TilePresenter&, board::ITileView&, const board::ITileInfo&) override { Refuse(); }
    void ShowAttachmentAtTile(int) override { Refuse(); }
    void HideAttachmentAtTile(int) override { Refuse(); }
    void ShowAllAttachments() override { Refuse(); }
    void HideAllAttachments() override { Refuse(); }
    void Update() override {}
    void Release() override {}

private:
    engine::Maybe<PosOrNegSocialFeatureTileAttachmentMono> TryApplyAttachmentToBoardTile(const board::ITileInfo& tileInfo,
                                                                                         board::ITileView& tileView);
    static void Refuse();

    const WorldSceneServices& m_services;
    engine::OrderedMap<int, engine::Ref<PosOrNegSocialFeatureTileAttachmentMono>> m_activeTileAttachments;
};

}  // namespace world
