#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <memory>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "match3/dynamics/matching/match_color.h"

namespace engine {
class Template;
}

namespace match3 {

class IEntity;

// A component of a combined special's view, from which the views of the two merged ones hang.
class IAttachingSpecialComboHandler {
public:
    virtual ~IAttachingSpecialComboHandler() = default;
    virtual void AttachActiveMergingEntity(IEntity& entity) = 0;
    virtual void AttachPassiveMergingEntity(IEntity& entity) = 0;
    virtual void DetachActiveMergingEntity(IEntity& entity) = 0;
    virtual void DetachPassiveMergingEntity(IEntity& entity) = 0;
};

class AttachingSpecialComboHandlerViewMono : public engine::Component, public IAttachingSpecialComboHandler {
public:
    void AttachActiveMergingEntity(IEntity& entity) override { m_active.Attach(entity); }
    void AttachPassiveMergingEntity(IEntity& entity) override { m_passive.Attach(entity); }
    void DetachActiveMergingEntity(IEntity& entity) override { m_active.Detach(entity); }
    void DetachPassiveMergingEntity(IEntity& entity) override { m_passive.Detach(entity); }

    void Describe(engine::Fields& f) override;

private:
    struct Place {
        engine::Ref<engine::SceneObject> mergingEntityParent;
        engine::Ref<engine::SceneObject> originalParent;
        // tells a view at the scene's root, which has no parent, from one whose parent wasn't noted
        bool isOriginalParentKnown = false;

        void Attach(IEntity& entity);
        void Detach(IEntity& entity);
    };

    Place m_active;
    Place m_passive;
};

// A component of a colour bomb's view that reaches out to the pieces that the bomb takes.
class ITargetEntityHandler {
public:
    virtual ~ITargetEntityHandler() = default;
    virtual void SetTargetColour(MatchColorEnum colour) = 0;
    virtual void HandleTargetEntity(IEntity& target, std::function<void()> onEntityTargeted) = 0;
    virtual void KillTargets() = 0;
};

// Reaches the pieces at once, for views without a picture.
class InstantTargetEntityHandler : public engine::Living, public ITargetEntityHandler {
public:
    void SetTargetColour(MatchColorEnum) override {}
    void HandleTargetEntity(IEntity&, std::function<void()> onEntityTargeted) override { onEntityTargeted(); }
    void KillTargets() override {}
};

// A beam that flies to a piece and stays on it, also while the piece still falls.
class ColourBombTargetBeamMono : public engine::Component, public engine::IUpdated {
public:
    void Init(float speed, std::function<void()> onBeamReachedTarget, IEntity& target);
    bool HasArrived() const { return !m_onBeamReachedTarget; }
    void OnUpdate() override;
    void Describe(engine::Fields&) override {}

private:
    void Aim();

    engine::Ref<IEntity> m_target;
    glm::vec3 m_targetPosition{0};
    float m_speed = 0;                            // units a second
    std::function<void()> m_onBeamReachedTarget;  // none before the start and after the arrival
};

struct ColourBeamPair {
    MatchColorEnum matchColour = MatchColorEnum::Wildcard;
    engine::Shared<engine::Template> beamPrefab;

    void Describe(engine::Fields& f);
};

class ColourBombTargetHandlerViewMono : public engine::Component, public ITargetEntityHandler {
public:
    void SetTargetColour(MatchColorEnum colour) override { m_beamVFX = GetBeamPrefab(colour); }
    void HandleTargetEntity(IEntity& target, std::function<void()> onEntityTargeted) override;
    void KillTargets() override;

    void Describe(engine::Fields& f) override;

protected:
    void OnDestroyed() override { KillTargets(); }

private:
    std::shared_ptr<engine::Template> GetBeamPrefab(MatchColorEnum colour) const;

    engine::Shared<engine::Template> m_vfxFallback;  // for colours without a beam of their own
    engine::Ref<engine::SceneObject> m_vfxSourceLocator;
    float m_speed = 10;
    std::vector<ColourBeamPair> m_colourBeamPairs;
    engine::Shared<engine::Template> m_beamVFX;
    std::vector<engine::Ref<engine::SceneObject>> m_beamObjects;
};

}  // namespace match3
