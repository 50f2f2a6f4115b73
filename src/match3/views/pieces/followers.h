#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class ParticleSystem;
class Template;
}  // namespace engine

namespace match3 {

// Stays where another object is, as long as that one is there and active.
class FollowTargetConstraint : public engine::Component, public engine::IUpdated {
public:
    engine::Ref<engine::SceneObject> Target;
    bool EndVFXEarly = false;

    bool HasValidTarget() const;
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;
};

// Makes an effect that follows a part of a view.
class SpawnFollowConstrainedObject : public engine::Component {
public:
    void EndEffectWithoutDestroying();
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    engine::Ref<engine::SceneObject> m_locator;
    engine::Shared<engine::Template> m_spawnedObject;  // the effect's template, whose object has a FollowTargetConstraint
    engine::Ref<FollowTargetConstraint> m_spawnedObjectInstance;
};

// Lets an effect run out when what it follows has gone.
class StopWithInvalidTarget : public engine::Component, public engine::IUpdated {
public:
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<FollowTargetConstraint> m_constraint;
    engine::Ref<engine::ParticleSystem> m_vfx;
    bool m_stopped = false;
};

}  // namespace match3
