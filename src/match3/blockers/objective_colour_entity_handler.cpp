/*
 * Lights up the objects of a view that belong to a colour and tells where collected pieces should
 * fly. Blockers reach it through ColourHandlerOf, which looks in the entity's main view.
 */
#include "match3/blockers/objective_colour_entity_handler.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<ObjectiveColourEntityHandler> s_handler;

// Empty both when the entity has no main view and when that view has no handler, so callers must
// test the result.
Maybe<ObjectiveColourEntityHandler> ColourHandlerOf(const IEntity& entity) {
    const Maybe<IEntityView> view = TryGetMainView(entity);
    return view ? view->TryGet<ObjectiveColourEntityHandler>() : Maybe<ObjectiveColourEntityHandler>();
}

void ObjectiveColourObjectsPairing::Describe(engine::Fields& f) {
    f("MatchColour", matchColour, engine::FieldStyle::ByName)("ColourObjects", colourObjects);
}

void ObjectiveColourEntityHandler::Describe(engine::Fields& f) {
    f("ObjectiveColourObjectsPairings", m_objectiveColourObjectsPairings)("ObjectiveTarget", m_objectiveTarget);
}

// The loop goes on after a match, so several pairings may share a colour. A colour without a
// pairing changes nothing.
void ObjectiveColourEntityHandler::SetObjectiveColour(MatchColorEnum colour) {
    for (const ObjectiveColourObjectsPairing& pairing : m_objectiveColourObjectsPairings) {
        if (pairing.matchColour != colour) continue;
        for (const engine::Ref<engine::SceneObject>& object : pairing.colourObjects) object->SetActive(true);
    }
}

NumberVector2 ObjectiveColourEntityHandler::ObjectiveTargetPosition() const { return m_objectiveTarget->Position(); }

}  // namespace match3
