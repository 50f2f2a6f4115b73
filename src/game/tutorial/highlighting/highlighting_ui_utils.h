#pragma once

#include <string_view>

#include "engine/scene/scene_object.h"

namespace tutorial {

struct HighlightingUIUtils {
    // A copy of the template below the parent; none when there is no such template.
    static engine::Maybe<engine::SceneObject> LoadAndInstantiate(std::string_view path, engine::SceneObject& parent);
    template <class T>
    static engine::Maybe<T> LoadAssetAndGetComponent(std::string_view path, engine::SceneObject& parent) {
        const auto object = LoadAndInstantiate(path, parent);
        return object ? object->Find<T>() : nullptr;
    }

    // Scales a widget until it is as wide as the other. One without an area is an error.
    static void ScaleUIObjectToMatchAnotherUniform(engine::SceneObject& rect, const engine::SceneObject& other);

    // The position is in units from the parent's lower left corner.
    static void PlaceAt(engine::SceneObject& rect, glm::vec2 position);
    // The position is in shares of the parent. The widget stays inside it.
    static void SetPivotAndAnchors(engine::SceneObject& rect, glm::vec2 position);
    // Lets the widget fill that part of the parent, in shares of it.
    static void Span(engine::SceneObject& rect, glm::vec2 min, glm::vec2 max);
};

}  // namespace tutorial
