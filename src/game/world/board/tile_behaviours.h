#pragma once

#include <memory>
#include <optional>

#include "engine/base/colour.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/framework/conditions/prerequisite.h"
#include "kit/presentation/animation/animation_handler.h"
#include "rules/board/framework/board_views.h"

namespace engine {
class Clip;
class Renderer;
}  // namespace engine

namespace world {

class AnimatedToggleableTileViewMono;
struct WorldSceneServices;

// A behaviour whose template says on which occasion it runs.
class TypedTileBehaviour : public engine::Component, public board::ITileBehaviour {
public:
    std::string Type() const override { return m_type; }

    void Describe(engine::Fields& f) override;

private:
    std::string m_type;
};

// A behaviour that works with the scene's services. Its tile's initialiser hands them over.
class ServicedTileBehaviour {
public:
    void SetServices(const WorldSceneServices& services) { m_services = services; }

protected:
    ~ServicedTileBehaviour() = default;

    engine::Maybe<const WorldSceneServices> m_services;
};

// Plays a clip on a tile.
class AnimationBehaviour : public TypedTileBehaviour {
public:
    const std::shared_ptr<engine::Clip>& Clip() const { return m_clip; }
    // Has another clip of the same ClipPlayer played in place of the behaviour's own.
    void SetAnimationName(std::string name) { m_animationName = std::move(name); }

    engine::Task<> Activate() override;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_animation;  // without one in the template, that of the behaviour's own object
    engine::Shared<engine::Clip> m_clip;
    bool m_async = true;  // whether the token waits until the clip has ended
    float m_blendTime = 0;
    std::string m_animationName;
    std::optional<presentation::AnimationHandler> m_animHandler;
};

// Plays its clip only while its conditions hold.
class PredicatedAnimationBehaviour : public AnimationBehaviour, public ServicedTileBehaviour {
public:
    bool PredicateMet() const;

    engine::Task<> Activate() override;

    void Describe(engine::Fields& f) override;

private:
    framework::PrerequisiteCollection m_prerequisites;
};

// Fades a colour of a renderer's own material, from what it is now.
class ColourShaderBehaviour : public TypedTileBehaviour {
public:
    engine::Task<> Activate() override;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Renderer> m_renderer;  // the first sprite at or below the own object when the template names none
    engine::Colour m_targetColour;
    float m_timeToColour = 0.5f;
    std::string m_property = "_Color";
};

// Sets a flag about the board in play in the account, but doesn't save the account.
class SetGameAccountBoolBehaviour : public TypedTileBehaviour, public ServicedTileBehaviour {
public:
    engine::Task<> Activate() override;

    void Describe(engine::Fields& f) override;

private:
    std::string m_key;
    bool m_value = false;
};

// Shows what the player has just earned on a property; at once where the camera doesn't see it.
class AnimatedToggleableViewTileBehaviour : public engine::Component, public board::ITileBehaviour, public ServicedTileBehaviour {
public:
    // The behaviour for a deed that is won when the board has so many tiers completed.
    static const char* TypeForBoardLevel(int level);

    engine::Task<> Activate() override;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<AnimatedToggleableTileViewMono> m_viewMono;
};

class DeedCardBoardTuckBehaviour : public AnimatedToggleableViewTileBehaviour {
public:
    std::string Type() const override { return TypeForBoardLevel(0); }
};

class AddHouseBehaviour : public AnimatedToggleableViewTileBehaviour {
public:
    std::string Type() const override { return TypeForBoardLevel(1); }
};

class AddHotelBehaviour : public AnimatedToggleableViewTileBehaviour {
public:
    std::string Type() const override { return TypeForBoardLevel(2); }
};

}  // namespace world
