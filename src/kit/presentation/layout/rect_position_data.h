#pragma once

#include <glm/vec2.hpp>
#include <optional>

namespace engine {
class Fields;
class SceneObject;
}  // namespace engine

namespace presentation {

// One or both numbers of a point.
struct OptionalVector2 {
    std::optional<float> x;
    std::optional<float> y;

    // Returns the given point with x and y replaced by those that are set here.
    glm::vec2 ApplyTo(glm::vec2 vector) const { return {x.value_or(vector.x), y.value_or(vector.y)}; }
    void Describe(engine::Fields& f);
};

// What to change of a widget's placement: a tab that grows when it is chosen. All else stays.
struct RectPositionData {
    OptionalVector2 minAnchor, maxAnchor, anchoredPosition;
    OptionalVector2 anchorOffsetMin, anchorOffsetMax;  // the distances of the widget's corners from its anchors
    OptionalVector2 sizeDelta;

    // Sets the parts one after the other, in this order.
    void Apply(engine::SceneObject& widget) const;
    // Sets a placement that lies a share of the way from the one to the other.
    static void Apply(const RectPositionData& from, const RectPositionData& to, engine::SceneObject& widget, float progress);
    void Describe(engine::Fields& f);
};

}  // namespace presentation
