/*
 * Finds components throughout an object's tree and changes each in place. Colours, materials and
 * clips go through ForEachActive, which filters by active state; the switches loop over everything
 * found, so that switching back on also reaches inactive objects.
 */
#include "kit/foundation/scene/scene_object_extensions.h"

#include "engine/animation/clip_player.h"
#include "engine/draw/image.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/text/label.h"
#include "engine/input/collider.h"
#include "engine/scene/scene_object.h"

namespace foundation {

using engine::SceneObject;

namespace {

// Calls the action on all such components below the object that aren't switched off. The object's own ones count even while it is
// switched off itself.
template <class T, class Action>
void ForEachActive(SceneObject& object, Action action) {
    for (T* component : object.FindAllInChildren<T>()) {
        // When the object itself is off, nothing below it is active in the hierarchy, so only its
        // own components are changed.
        if (&component->Object() == &object || component->Object().IsActiveInHierarchy()) action(*component);
    }
}

}  // namespace

void SceneObjectExtensions::SetImageColourRecursive(SceneObject& object, const engine::Colour& colour) {
    ForEachActive<engine::Image>(object, [&](engine::Image& image) { image.SetColour(colour); });
}

void SceneObjectExtensions::SetUIColourRecursive(SceneObject& object, const engine::Colour& colour) {
    // Images and labels are separate component types, so each needs its own search; both use the
    // same filter.
    SetImageColourRecursive(object, colour);
    ForEachActive<engine::Label>(object, [&](engine::Label& label) { label.SetColour(colour); });
}

void SceneObjectExtensions::SetMaterialRecursive(SceneObject& object, const std::shared_ptr<engine::Material>& material) {
    ForEachActive<engine::Renderer>(object, [&](engine::Renderer& renderer) { renderer.SetSharedMaterial(material); });
}

void SceneObjectExtensions::PlayAnimationRecursive(SceneObject& object, std::string_view clip) {
    ForEachActive<engine::ClipPlayer>(object, [&](engine::ClipPlayer& player) { player.Play(clip); });
}

void SceneObjectExtensions::SetCollisionEnabledRecursive(SceneObject& object, bool enabled) {
    // Switches the components and leaves the active state of their objects alone.
    for (engine::Collider* collider : object.FindAllInChildren<engine::Collider>()) collider->SetEnabled(enabled);
}

void SceneObjectExtensions::SetVisibleRecursive(SceneObject& object, bool visible) {
    // Only the renderers are switched, so the objects stay as active as they were.
    for (engine::Renderer* renderer : object.FindAllInChildren<engine::Renderer>()) renderer->SetEnabled(visible);
}

void SceneObjectExtensions::SetParticlesEnabledRecursive(SceneObject& object, bool enabled) {
    // Changes the emission setting instead of stopping the system.
    for (engine::ParticleSystem* system : object.FindAllInChildren<engine::ParticleSystem>()) system->Settings().emission.enabled = enabled;
}

}  // namespace foundation
