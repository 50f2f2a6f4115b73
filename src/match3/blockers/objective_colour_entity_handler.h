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
class ObjectiveColourEntityHandler : public engine::Component {
public:
    // Shows a colour. It hides nothing that was shown for another one.
    void SetObjectiveColour(MatchColorEnum colour);
    NumberVector2 ObjectiveTargetPosition() const;

    void Describe(engine::Fields& f) override;

private:
    std::vector<ObjectiveColourObjectsPairing> m_objectiveColourObjectsPairings;
    engine::Ref<engine::SceneObject> m_objectiveTarget;
};

engine::Maybe<ObjectiveColourEntityHandler> ColourHandlerOf(const IEntity& entity);

}  // namespace match3
