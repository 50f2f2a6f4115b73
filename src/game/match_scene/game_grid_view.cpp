/*
 * Builds the static pictures of a board's tiles and border. GameGridFactory creates the scene
 * objects from a prefab and hands its GridViewMono to a new GameGridView, whose constructor places
 * one picture and one mask for each edge segment. The view does no further work after that. It
 * keeps references to the settings and to the backing parent, so both must outlive it.
 */
#include "game/match_scene/game_grid_view.h"

#include <fmt/core.h>

#include "engine/animation/clip_player.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/core/basics/match_life.h"

namespace match_scene {

using engine::SceneObject;
using match3::BoardEdgeSegment;

static const engine::Registered<GameGridViewSettingsSO> s_gameGridViewSettings;
static const engine::Registered<GridViewMono> s_gridView;
static const engine::Registered<GridFrameMono> s_gridFrame;

// The base class describes its own fields first, and these are added to them.
void GameGridViewSettingsSO::Describe(engine::Fields& f) {
    GridViewSettings::Describe(f);
    f("GridLocationViewMaterial", gridLocationViewMaterial)("GridLocationMaskMaterial", gridLocationMaskMaterial);
    f("GridViewPrefab", gridViewPrefab);
    f("GridTileSortingLayer", gridTileSortingLayer)("GridTileSortingOrder", gridTileSortingOrder);
}

void GridViewMono::Describe(engine::Fields& f) { f("GridViewBackingParent", gridViewBackingParent); }

void GridFrameMono::Describe(engine::Fields& f) { f("Animation", m_animation); }

// The segments are worked out from the grid once, here, so a later change to the grid's shape
// would not alter the pictures.
GameGridView::GameGridView(const match3::IGrid& grid, GridViewMono& gridViewMono, const GameGridViewSettingsSO& settings)
    : m_gridBackingParent(*gridViewMono.gridViewBackingParent), m_gridViewSettings(settings) {
    for (const match3::PlacedBoardEdgeSegment& placed : match3::PlaceBoardEdgeSegments(grid, settings.segmentSettings)) {
        CreateGridLocationView(*placed.segment, placed.coordinates);
    }
}

void GameGridView::CreateGridLocationView(const BoardEdgeSegment& segment, match3::GridCoordinates position) {
    const int order = m_gridViewSettings.gridTileSortingOrder;
    std::string name =
        fmt::format("{}_{}", match3::ToText(match3::NumberVector2(position.x, position.y)), engine::EnumName(segment.segmentType));
    SceneObject& picture = CreatePicture(std::move(name), m_gridBackingParent, segment, m_gridViewSettings.gridLocationViewMaterial, order);
    // One cell is one unit in the parent's space, so the cell (3,2) lies at (3, 2, 0).
    picture.SetLocalPosition({position.x, position.y, 0});
    // A negative x scale mirrors the sprite. The mask is a child of the picture, so it takes over
    // both this and the position, and needs neither set again.
    if (segment.flipSpriteHorizontally) picture.SetLocalScale({-1, 1, 1});
    // With a sorting order of 5 the picture is drawn at 5 and its mask at 4, in the same layer.
    // The mask uses the same sprite, which makes its outline match.
    CreatePicture(k_gridViewMaskName, picture, segment, m_gridViewSettings.gridLocationMaskMaterial, order - 1);
}

// Shared by picture and mask, which differ only in name, parent, material and order. The material
// is set as a shared one, so a change to it would show in all pictures that use it.
SceneObject& GameGridView::CreatePicture(std::string name, SceneObject& parent, const BoardEdgeSegment& segment,
                                         const std::shared_ptr<engine::Material>& material, int order) {
    SceneObject& object = parent.GetStage().Create(std::move(name), &parent);
    auto& renderer = object.Add<engine::SpriteRenderer>();
    renderer.SetSprite(segment.segmentSprite);
    renderer.SetSharedMaterial(material);
    renderer.SetSortingLayer(m_gridViewSettings.gridTileSortingLayer);
    renderer.SetSortingOrder(order);
    return object;
}

engine::Maybe<match3::IGridView> GameGridFactory::CreateGridView(match3::IGrid& grid) {
    SceneObject& object = m_stage.Create(*m_settings.gridViewPrefab);
    // The prefab must contain a GridViewMono with its backing parent set, as both are dereferenced
    // without a fallback.
    return Match().New<GameGridView>(grid, *object.Find<GridViewMono>(), m_settings);
}

}  // namespace match_scene
