#include "game/world/board/tile_view.h"

#include <numeric>

#include "engine/animation/clip_player.h"
#include "engine/assets/asset_reader.h"
#include "engine/base/main_loop.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/draw/text/text_renderer.h"
#include "engine/scene/stage.h"
#include "game/world/board/tile_attachments.h"
#include "game/world/board/tile_behaviours.h"
#include "kit/foundation/scene/camera_utils.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/presentation/animation/animation_utils.h"

namespace world {

namespace {

const engine::Registered<TileView> s_tileView;
const engine::Registered<AnimatedToggleableTileViewMono> s_animatedToggleableTileViewMono;
const engine::Registered<PropertyTileView> s_propertyTileView;
const engine::Registered<UtilityTileView> s_utilityTileView;
const engine::Registered<JailTileView> s_jailTileView;

constexpr const char* k_landingPointName = "LandingPoint";

}  // namespace

void TileView::Initialise(int id) {
    m_id = id;
    m_behavioursByType.Clear();
    for (const auto& behaviour : m_behaviours) m_behavioursByType[behaviour->Type()].Add(behaviour.Get());
    if (!m_landingPoint) CreateLandingPoint();
}

void TileView::CreateLandingPoint() {
    const auto renderer = Object().Children().empty() ? nullptr : Object().Children()[0]->Find<engine::MeshRenderer>();
    if (!renderer || !renderer->GetMesh() || renderer->GetMesh()->vertices.empty()) return;
    foundation::SceneObjectUtils::RecursivelyRunActionRunOnHierarchy(Object(), [this](engine::SceneObject& object) {
        if (!m_landingPoint && object.Name() == k_landingPointName) m_landingPoint = object;
    });
    if (m_landingPoint) return;

    const auto& vertices = renderer->GetMesh()->vertices;
    const glm::vec3 middle = std::accumulate(vertices.begin(), vertices.end(), glm::vec3(0)) / static_cast<float>(vertices.size());
    m_landingPoint = Object().GetStage().Create(k_landingPointName, &Object());
    m_landingPoint->SetPosition(renderer->Object().ToWorld(middle));
}

std::optional<int> TileView::NextId() const { return m_nextTile ? std::optional(m_nextTile->Id()) : std::nullopt; }

std::optional<int> TileView::PreviousId() const { return m_previousTile ? std::optional(m_previousTile->Id()) : std::nullopt; }

glm::vec3 TileView::Position() const { return m_landingPoint->Position(); }

void TileView::Describe(engine::Fields& f) {
    f("Behaviours", m_behaviours)("NextTile", m_nextTile)("PreviousTile", m_previousTile)("LandingPoint", m_landingPoint);
    f("TileText", m_tileText)("LocalisedKey", m_localisedKey)("TileHolder", m_tileHolder)("ResetView", &TileView::ResetView);
}

void AnimatedToggleableTileViewMono::SetVisibility(bool isVisible) { m_meshRenderer->SetEnabled(isVisible); }

bool AnimatedToggleableTileViewMono::IsVisibleToCamera(const engine::Camera& camera) const {
    return foundation::CameraUtils::CanSeeRenderer(camera, *m_meshRenderer);
}

engine::Task<> AnimatedToggleableTileViewMono::PlayShowAnimation() {
    m_animation->Play();
    while (m_animation->IsPlaying()) co_await engine::NextFrame();
}

void AnimatedToggleableTileViewMono::Describe(engine::Fields& f) { f("MeshRenderer", m_meshRenderer)("Animation", m_animation); }

void AnimatedToggleableTileViewMono::Check(engine::AssetReader& reader) {
    if (!m_meshRenderer || !m_animation) reader.AddProblem("an ornament needs its mesh and its animation");
}

void PropertyTileView::SetOwnedPropertyViewVisibility(bool hasPropertyAtCurrentLevel, int propertyGroupLevel) {
    const int level = propertyGroupLevel + (hasPropertyAtCurrentLevel ? 1 : 0);
    m_duplicateTileView->SetVisibility(level >= 1);
    m_houseTileView->SetVisibility(level >= 2);
    m_hotelTileView->SetVisibility(level >= 3);
}

std::string PropertyTileView::BuildHouseCollectionBehaviourAnimationName(int index) { return "House" + std::to_string(index) + "_Appear"; }

void PropertyTileView::SetHouseCollectionTileBehaviourAnimationName(std::string name) {
    m_houseCollectionAnimationBehaviour->SetAnimationName(std::move(name));
}

void PropertyTileView::SetHouseChildObjectsActive(int index) {
    if (index < 1 || index > m_houseChildAnimationClips.Count()) return;
    const auto& clip = m_houseChildAnimationClips[static_cast<std::size_t>(index - 1)];
    m_houseAnimationRoot->Sample(clip, clip->Length());
}

void PropertyTileView::Describe(engine::Fields& f) {
    TileView::Describe(f);
    f("DuplicateTileView", m_duplicateTileView)("HouseTileView", m_houseTileView)("HotelTileView", m_hotelTileView);
    f("HouseChildAnimationClips", m_houseChildAnimationClips)("HouseAnimationRoot", m_houseAnimationRoot);
    f("HouseCollectionAnimationBehaviour", m_houseCollectionAnimationBehaviour);
    f("SetHouseCollectionTileBehaviourAnimationName", &PropertyTileView::SetHouseCollectionTileBehaviourAnimationName);
    f("SetHouseChildObjectsActive", &PropertyTileView::SetHouseChildObjectsActive);
}

void UtilityTileView::SetPouchVisibility(bool visible) { m_rewardPackPouchAttachment->Object().SetActive(visible); }

void UtilityTileView::Describe(engine::Fields& f) {
    TileView::Describe(f);
    f("RewardPackPouchAttachment", m_rewardPackPouchAttachment);
}

void JailTileView::InitialiseJailVisibility(bool visible) {
    if (visible) presentation::AnimationUtils::SkipCurrentClip(*m_jailAnimator);
}

void JailTileView::Describe(engine::Fields& f) {
    TileView::Describe(f);
    f("JailAnimator", m_jailAnimator);
}

}  // namespace world
