#pragma once

#include <memory>
#include <string_view>

namespace engine {
class Material;
class SceneObject;
struct Colour;
}  // namespace engine

namespace foundation {

// Changes the look of an object together with everything below it.
class SceneObjectExtensions {
public:
    // The next four functions leave out what is switched off below the object.
    static void SetImageColourRecursive(engine::SceneObject& object, const engine::Colour& colour);
    // Colours images and texts.
    static void SetUIColourRecursive(engine::SceneObject& object, const engine::Colour& colour);
    static void SetMaterialRecursive(engine::SceneObject& object, const std::shared_ptr<engine::Material>& material);
    // Plays the clip of that name wherever there is one.
    static void PlayAnimationRecursive(engine::SceneObject& object, std::string_view clip);

    // The next three functions reach objects that are switched off, too. Particles that are hidden are gone for good.
    static void SetCollisionEnabledRecursive(engine::SceneObject& object, bool enabled);
    static void SetVisibleRecursive(engine::SceneObject& object, bool visible);
    // Switches whether new particles come; those that are there live on.
    static void SetParticlesEnabledRecursive(engine::SceneObject& object, bool enabled);
};

}  // namespace foundation
