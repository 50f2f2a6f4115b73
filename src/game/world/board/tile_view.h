#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "rules/board/framework/board_views.h"

namespace engine {
class Camera;
class Clip;
class ClipPlayer;
class MeshRenderer;
class TextRenderer;
}  // namespace engine

namespace world {

class AnimationBehaviour;
class RewardPackTileAttachmentMono;

// One tile of the board in the scene.
class TileView : public engine::Component, public board::ITileView {
public:
    void Initialise(int id) override;
    void SetNextTile(TileView& tile) { m_nextTile = tile; }
    void SetPreviousTile(TileView& tile) { m_previousTile = tile; }
    // Shows the tile as it is before anything is owned.
    virtual void ResetView() {}

    int Id() const override { return m_id; }
    std::optional<int> NextId() const override;
    std::optional<int> PreviousId() const override;
    glm::vec3 Position() const override;
    board::TileBehaviours& Behaviours() override { return m_behavioursByType; }

    engine::Maybe<engine::TextRenderer> TileText() const { return m_tileText.Get(); }
    // The key of the tile's name, where that is the same on every board.
    const std::string& LocalisedKey() const { return m_localisedKey; }
    // The part of the tile that its clips move.
    engine::SceneObject& TileHolder() const { return *m_tileHolder; }

    void Describe(engine::Fields& f) override;

private:
    // Makes the landing point for a template that names none: a child of that name, or else the middle of the first child's mesh.
    void CreateLandingPoint();

    int m_id = 0;
    engine::List<engine::Ref<board::ITileBehaviour>> m_behaviours;
    board::TileBehaviours m_behavioursByType;
    engine::Ref<TileView> m_nextTile;
    engine::Ref<TileView> m_previousTile;
    engine::Ref<engine::SceneObject> m_landingPoint;
    engine::Ref<engine::TextRenderer> m_tileText;
    std::string m_localisedKey;
    engine::Ref<engine::SceneObject> m_tileHolder;
};

// A mesh that a tile shows once it has been earned.
class AnimatedToggleableTileViewMono : public engine::Component {
public:
    void SetVisibility(bool isVisible);
    bool IsVisibleToCamera(const engine::Camera& camera) const;
    // Plays the clip, which leaves the mesh visible.
    engine::Task<> PlayShowAnimation();

    void Describe(engine::Fields& f) override;
    void Check(engine::AssetReader& reader) override;

private:
    engine::Ref<engine::MeshRenderer> m_meshRenderer;
    engine::Ref<engine::ClipPlayer> m_animation;
};

// A property shows what the player has there: a deed tucked under it, then a house, then a hotel.
class PropertyTileView : public TileView {
public:
    void SetOwnedPropertyViewVisibility(bool hasPropertyAtCurrentLevel, int propertyGroupLevel);
    void ResetView() override { SetOwnedPropertyViewVisibility(false, 0); }

    // The next three functions are for templates whose tiles collect several houses. Houses count from 1.
    static std::string BuildHouseCollectionBehaviourAnimationName(int index);
    void SetHouseCollectionTileBehaviourAnimationName(std::string name);
    void SetHouseChildObjectsActive(int index);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<AnimatedToggleableTileViewMono> m_duplicateTileView;  // the deed
    engine::Ref<AnimatedToggleableTileViewMono> m_houseTileView;
    engine::Ref<AnimatedToggleableTileViewMono> m_hotelTileView;
    engine::List<std::shared_ptr<engine::Clip>> m_houseChildAnimationClips;
    engine::Ref<engine::ClipPlayer> m_houseAnimationRoot;
    engine::Ref<AnimationBehaviour> m_houseCollectionAnimationBehaviour;
};

// The tile of a utility, on which a pouch may stand.
class UtilityTileView : public TileView {
public:
    RewardPackTileAttachmentMono& RewardPackPouchAttachment() const { return *m_rewardPackPouchAttachment; }
    void SetPouchVisibility(bool visible);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<RewardPackTileAttachmentMono> m_rewardPackPouchAttachment;
};

// The jail, where bars rise round a token that was sent here.
class JailTileView : public TileView {
public:
    // Shows or hides the bars without an animation, as the player has left them.
    void InitialiseJailVisibility(bool visible);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_jailAnimator;
};

}  // namespace world
