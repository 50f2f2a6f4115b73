#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "match3/core/grid/board_edges.h"
#include "match3/core/grid/grid_factory.h"
#include "match3/views/bridge/entity_view.h"

namespace engine {
class ClipPlayer;
class Material;
class Stage;
class Template;
}  // namespace engine

namespace match_scene {

// How the game draws its boards: the pieces of tiles and border, and where they lie in the drawing order.
class GameGridViewSettingsSO : public match3::GridViewSettings {
public:
    engine::Shared<engine::Material> gridLocationViewMaterial;
    engine::Shared<engine::Material> gridLocationMaskMaterial;
    engine::Shared<engine::Template> gridViewPrefab;  // with a GridViewMono
    int gridTileSortingLayer = 0;
    int gridTileSortingOrder = 0;

    void Describe(engine::Fields& f) override;
};

// The board's places in the scene.
class GridViewMono : public engine::Component {
public:
    engine::Ref<engine::SceneObject> gridViewBackingParent;  // holds the pictures of the tiles and the border

    void Describe(engine::Fields& f) override;
};

// A frame round the board that its clips move.
class GridFrameMono : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_animation;
};

// What lies under the pieces. Each picture has a twin just below it that marks the board's area, so that pieces can be cut
// off at its edge.
class GameGridView : public match3::IGridView {
public:
    GameGridView(const match3::IGrid& grid, GridViewMono& gridViewMono, const GameGridViewSettingsSO& settings);

private:
    static constexpr const char* k_gridViewMaskName = "GridViewMask";

    void CreateGridLocationView(const match3::BoardEdgeSegment& segment, match3::GridCoordinates position);
    engine::SceneObject& CreatePicture(std::string name, engine::SceneObject& parent, const match3::BoardEdgeSegment& segment,
                                       const std::shared_ptr<engine::Material>& material, int order);

    engine::SceneObject& m_gridBackingParent;
    const GameGridViewSettingsSO& m_gridViewSettings;
};

// Makes the views of the boards, which the puzzle engine leaves to the game.
class GameGridFactory : public match3::GridFactory {
public:
    GameGridFactory(match3::MatchLife& match, match3::IEntityFactory& entityFactory, engine::Stage& stage,
                    const GameGridViewSettingsSO& settings)
        : GridFactory(match, entityFactory), m_stage(stage), m_settings(settings) {}

    engine::Maybe<match3::IGridView> CreateGridView(match3::IGrid& grid) override;

private:
    engine::Stage& m_stage;
    const GameGridViewSettingsSO& m_settings;
};

}  // namespace match_scene
