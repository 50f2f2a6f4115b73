#include "match3/views/pieces/objective_views.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/core/objectives/objectives_progress.h"

namespace match3 {

static const engine::Registered<SingleObjectiveViewMono> s_objective;
static const engine::Registered<TestObjectiveViewMono> s_objectives;

namespace {

engine::Colour ColourOf(std::string_view context) {
    static const engine::OrderedMap<std::string, engine::Colour> s_colours = {{"Yellow", {1, 0.92156863f, 0.015686275f, 1}},
                                                                              {"Blue", {0, 0, 1, 1}},
                                                                              {"Green", {0, 1, 0, 1}},
                                                                              {"Red", {1, 0, 0, 1}},
                                                                              {"Purple", {0.5f, 0, 1, 1}}};
    const engine::Colour* const colour = s_colours.Find(context);
    return colour ? *colour : engine::Colour{0, 0, 0, 1};
}

}  // namespace

void SingleObjectiveViewMono::Describe(engine::Fields& f) {
    f("Quantity", m_quantity)("Image", m_image)("CompletedObject", m_completedObject);
}

void SingleObjectiveViewMono::Setup(const IObjectiveData& objective) { m_image->SetColour(ColourOf(objective.Context())); }
void SingleObjectiveViewMono::SetQuantity(std::string text) { m_quantity->SetText(std::move(text)); }

void SingleObjectiveViewMono::SetComplete(bool complete) {
    m_completedObject->SetActive(complete);
    m_quantity->Object().SetActive(!complete);
}

void TestObjectiveViewMono::Describe(engine::Fields& f) {
    f("ObjectiveViewPrefab", m_objectiveViewPrefab)("ObjectivesParent", m_objectivesParent);
}

void TestObjectiveViewMono::Setup(const MatchGameObjectivesData& objectives) {
    for (const IObjectiveData* objective : objectives.AllObjectives()) {
        engine::SceneObject& object = Object().GetStage().Create(*m_objectiveViewPrefab, m_objectivesParent.Get());
        auto& view = *object.Find<SingleObjectiveViewMono>();
        view.Setup(*objective);
        m_objectives.Set(objective->Context(), view);
    }
}

Maybe<SingleObjectiveViewMono> TestObjectiveViewMono::Find(std::string_view context) const {
    const auto* const found = m_objectives.Find(context);
    return found ? found->Get() : nullptr;
}

void TestObjectiveViewMono::UpdateObjective(std::string_view context, int quantity) {
    if (const auto view = Find(context)) view->SetQuantity(std::to_string(quantity));
}

void TestObjectiveViewMono::UpdateCompleteness(std::string_view context, bool complete) {
    if (const auto view = Find(context)) view->SetComplete(complete);
}

}  // namespace match3
