#include "game/world/board/tile_behaviours.h"

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/base/main_loop.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/scene/scene_object.h"
#include "game/framework/world_scene_services.h"
#include "game/world/board/tile_view.h"
#include "game/world/camera/world_camera_service.h"
#include "rules/account/facets/board_keys.h"
#include "rules/account/game_account_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"

namespace world {

namespace {

const engine::Registered<AnimationBehaviour> s_animationBehaviour;
const engine::Registered<PredicatedAnimationBehaviour> s_predicatedAnimationBehaviour;
const engine::Registered<ColourShaderBehaviour> s_colourShaderBehaviour;
const engine::Registered<SetGameAccountBoolBehaviour> s_setGameAccountBoolBehaviour;
const engine::Registered<DeedCardBoardTuckBehaviour> s_deedCardBoardTuckBehaviour;
const engine::Registered<AddHouseBehaviour> s_addHouseBehaviour;
const engine::Registered<AddHotelBehaviour> s_addHotelBehaviour;

}  // namespace

void TypedTileBehaviour::Describe(engine::Fields& f) { f("Type", m_type); }

engine::Task<> AnimationBehaviour::Activate() {
    if (!m_animHandler) {
        if (!m_animation) m_animation = Object().Find<engine::ClipPlayer>().Get();
        if (m_clip) m_animation->AddClip(m_clip);
        m_animHandler.emplace(*m_animation);
    }
    const std::string state = m_animationName.empty() && m_clip ? m_clip->Name() : m_animationName;
    const engine::Task<> playing = m_animHandler->SetAnimationState(state).SetBlendTime(m_blendTime).PlayAsync();
    if (m_async) co_await playing;
}

void AnimationBehaviour::Describe(engine::Fields& f) {
    TypedTileBehaviour::Describe(f);
    f("Animation", m_animation)("Clip", m_clip)("Async", m_async)("BlendTime", m_blendTime)("AnimationName", m_animationName);
}

bool PredicatedAnimationBehaviour::PredicateMet() const {
    return m_prerequisites.CheckPrerequisites(m_services->prerequisitePackageProviderService->DefaultPackage());
}

engine::Task<> PredicatedAnimationBehaviour::Activate() {
    if (PredicateMet()) co_await AnimationBehaviour::Activate();
}

void PredicatedAnimationBehaviour::Describe(engine::Fields& f) {
    AnimationBehaviour::Describe(f);
    f("Prerequisites", m_prerequisites);
}

engine::Task<> ColourShaderBehaviour::Activate() {
    if (!m_renderer) m_renderer = Object().FindInChildren<engine::SpriteRenderer>().Get();
    const engine::Colour start = m_renderer->OwnMaterial().NamedColour(m_property);
    for (float elapsed = 0; elapsed < m_timeToColour; elapsed += GetEngine().Time().Delta()) {
        m_renderer->OwnMaterial().SetNamedColour(m_property, engine::Colour::Mix(start, m_targetColour, elapsed / m_timeToColour));
        co_await engine::NextFrame();
    }
    m_renderer->OwnMaterial().SetNamedColour(m_property, m_targetColour);
}

void ColourShaderBehaviour::Describe(engine::Fields& f) {
    TypedTileBehaviour::Describe(f);
    f("Renderer", m_renderer)("TargetColour", m_targetColour)("TimeToColour", m_timeToColour)("Property", m_property);
}

engine::Task<> SetGameAccountBoolBehaviour::Activate() {
    account::GameAccount& account = m_services->accountService->Account();
    account.Bools().Set(account::BoardKeys::InPlay(account, m_key), m_value);
    co_return;
}

void SetGameAccountBoolBehaviour::Describe(engine::Fields& f) {
    TypedTileBehaviour::Describe(f);
    f("Key", m_key)("Value", m_value);
}

const char* AnimatedToggleableViewTileBehaviour::TypeForBoardLevel(int level) {
    return level <= 0 ? "DeedCardBoardTuck" : level == 1 ? "AddHouse" : "AddHotel";
}

engine::Task<> AnimatedToggleableViewTileBehaviour::Activate() {
    if (m_viewMono->IsVisibleToCamera(m_services->cameraService->CameraComponent())) {
        co_await m_viewMono->PlayShowAnimation();
    } else {
        m_viewMono->SetVisibility(true);
    }
}

void AnimatedToggleableViewTileBehaviour::Describe(engine::Fields& f) { f("ViewMono", m_viewMono); }

}  // namespace world
