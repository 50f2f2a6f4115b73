#pragma once

#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "match3/core/basics/numbers.h"
#include "match3/dynamics/matching/match_color.h"

namespace match3 {

class IEntity;

// The objects of a view that show one colour.
struct ObjectiveColourObjectsPairing {
    MatchColorEnum matchColour = MatchColorEnum::Wildcard;
    std::vector<engine::Ref<engine::SceneObject>> colourObjects;

    void Describe(engine::Fields& f);
};

// Found in the view of a blocker that collects pieces itself: shows which ones, and where they fly to.
class IObjectiveColourEntityHandler {
public:
    virtual ~IObjectiveColourEntityHandler() = default;
    // Shows a colour. It hides nothing that was shown for another one.
    virtual void SetObjectiveColour(MatchColorEnum colour) = 0;
    virtual NumberVector2 ObjectiveTargetPosition() const = 0;  // in the scene
};

engine::Maybe<IObjectiveColourEntityHandler> ColourHandlerOf(const IEntity& entity);

class ObjectiveColourEntityHandler : public engine::Component, public IObjectiveColourEntityHandler {
public:
    void SetObjectiveColour(MatchColorEnum colour) override;
    NumberVector2 ObjectiveTargetPosition() const override;

    void Describe(engine::Fields& f) override;

private:
    std::vector<ObjectiveColourObjectsPairing> m_objectiveColourObjectsPairings;
    engine::Ref<engine::SceneObject> m_objectiveTarget;
};

}  // namespace match3
