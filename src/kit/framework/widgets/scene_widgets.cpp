/*
 * Small scene components that switch objects by conditions, raise events by name, colour a group
 * of renderers and activate objects once at the start. Each Describe method names the fields that
 * the engine's data can fill, and for the events also the method it can call.
 */
#include "kit/framework/widgets/scene_widgets.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/renderer.h"
#include "engine/scene/scene_object.h"
#include "kit/framework/conditions/prerequisite.h"

namespace framework {

namespace {

const engine::Registered<NamedEventAnimationTrigger> s_namedEvents;
const engine::Registered<RendererColourGroup> s_colourGroup;
const engine::Registered<InitialisationPreloader> s_preloader;

// The squared distance between two colours below which a change isn't worth a new material value.
constexpr float k_visibleDifference = 9.99999944e-11f;

}  // namespace

void ConditionalUI::Refresh(const PrerequisitePackage& prerequisitesPackage) {
    // With a targetState of false the target shows just while the prerequisites are not met. They
    // are used without a null check, which is why Describe marks them as required.
    target->SetActive(prerequisites->CheckPrerequisites(prerequisitesPackage) == targetState);
}

void ConditionalUI::Describe(engine::Fields& f) {
    f("Target", target)("TargetState", targetState)("Prerequisites", prerequisites, engine::FieldStyle::Required);
}

void NamedEventAnimationTrigger::TriggerEventWithName(const std::string& name) {
    if (const auto event = TryGetEvent(name)) event->Raise();
}

void NamedEventAnimationTrigger::Describe(engine::Fields& f) {
    f("Events", m_events)("TriggerEventWithName", &NamedEventAnimationTrigger::TriggerEventWithName);
}

void RendererColourGroup::SetColor(const engine::Colour& color) {
    const glm::vec4 difference(color.r - m_color.r, color.g - m_color.g, color.b - m_color.b, color.a - m_color.a);
    // A change of 0.000005 in one channel has a square of 2.5e-11 and is skipped. m_color then
    // keeps the last applied colour, so the small steps of a slow fade add up until they pass the
    // threshold.
    if (glm::dot(difference, difference) < k_visibleDifference) return;
    m_color = color;
    Apply();
}

void RendererColourGroup::Apply() {
    for (const auto& renderer : m_renderers) {
        if (renderer && renderer->SharedMaterial()) renderer->SharedMaterial()->SetColour(m_color);
    }
}

void RendererColourGroup::Describe(engine::Fields& f) { f("Color", m_color)("Renderers", m_renderers); }

void InitialisationPreloader::Describe(engine::Fields& f) { f("Objects", m_objects); }

void InitialisationPreloader::OnStarted() {
    for (const auto& object : m_objects) {
        if (!object) continue;
        // Each object goes through one activation now instead of at its first use. The order
        // matters: every object ends up inactive, even one that was active before.
        object->SetActive(true);
        object->SetActive(false);
    }
}

}  // namespace framework
