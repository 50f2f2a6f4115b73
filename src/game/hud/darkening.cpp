/*
 * Connects bids for the darkening canvas with the arbitrator that the scene's HUD service holds,
 * and writes the winning setting to the canvas. The modifier component passes contestants on and
 * keeps its own list of them, so that it can withdraw them when it is disabled. The arbitrator is
 * looked up again on each call, so the component stores no pointer to it.
 */
#include "game/hud/darkening.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/hud/world_hud.h"
#include "kit/framework/roots/scene_mono.h"

namespace hud {

namespace {

const engine::Registered<DarkeningCanvasPriorityArbitrationContestant> s_darkeningContestant;
const engine::Registered<SharedDarkeningCanvasPriorityModifier> s_darkeningModifier;

engine::Maybe<SharedDarkeningArbitrationController> DarkeningOfScene() {
    const auto scene = framework::SceneMono::Instance();
    const auto hud = scene ? scene->GetServiceManager().GetService<WorldHUDService>() : nullptr;
    return hud ? &hud->DarkeningSortPriorityArbitrator() : nullptr;
}

}  // namespace

void DarkeningCanvasModification::Describe(engine::Fields& f) { f("RenderMode", RenderMode)("SortOrder", SortOrder); }

void DarkeningCanvasPriorityArbitrationContestant::Describe(engine::Fields& f) { f("Bid", m_bid)("Value", m_value); }

void SharedDarkeningArbitrationController::OnValueChanged(const DarkeningCanvasModification& value) {
    if (m_canvas) {
        m_canvas->SetSpace(value.RenderMode);
        m_canvas->SetSortOrder(value.SortOrder);
    }
    SortedListArbitrator::OnValueChanged(value);
}

void SharedDarkeningCanvasPriorityModifier::Describe(engine::Fields& f) {
    f("AddContestant", &SharedDarkeningCanvasPriorityModifier::AddContestant);
    f("RemoveContestant", &SharedDarkeningCanvasPriorityModifier::RemoveContestant);
}

void SharedDarkeningCanvasPriorityModifier::AddContestant(std::shared_ptr<DarkeningCanvasPriorityArbitrationContestant> contestant) {
    const auto darkening = DarkeningOfScene();
    // Without a HUD the contestant isn't recorded either: the list holds only bids that were
    // handed to an arbitrator.
    if (!darkening) return;
    // This has to come before the move on the next line, after which the pointer can't be relied
    // on.
    m_activePackages.Add(contestant);
    darkening->AddContestant(std::move(contestant));
}

void SharedDarkeningCanvasPriorityModifier::RemoveContestant(std::shared_ptr<DarkeningCanvasPriorityArbitrationContestant> contestant) {
    // The entry goes even when there is no HUD any more, since the loop in OnDisabled ends only
    // once the list is empty.
    m_activePackages.Remove(contestant);
    if (const auto darkening = DarkeningOfScene()) darkening->RemoveContestant(contestant);
}

void SharedDarkeningCanvasPriorityModifier::OnDisabled() {
    while (!m_activePackages.empty()) RemoveContestant(m_activePackages.back());
}

}  // namespace hud
