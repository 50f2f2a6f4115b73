#pragma once

#include "engine/draw/image.h"
#include "engine/scene/scene_object.h"

namespace engine {

// One opening of a soft mask, in its object's rectangle. Each point there has a value, from 0 in the middle to 1 in the corners.
// Points below the range are open, those above it closed, and within it the picture fades.
class MaskingShape : public Component {
public:
    glm::vec2 SoftnessRange() const { return m_softnessRange; }
    void SetSoftnessRange(glm::vec2 lowAndHigh) { m_softnessRange = lowAndHigh; }

    void Describe(Fields& f) override;

private:
    glm::vec2 m_softnessRange{0};
};

// A picture that is seen only through the masking shapes below another object.
class SoftMaskedImage : public Image {
public:
    void SetShapes(SceneObject& parent) { m_shapes = parent; }
    // Whether the shapes count; otherwise the whole picture shows.
    void SetMasking(bool isMasking);

    void Draw(DrawList& list, float alpha, float pixelsPerUnit, float usualPixelsPerUnit) override;
    void Describe(Fields& f) override;

protected:
    void Build(Shape& shape, const Rect& rect, float pixelsPerUnit) override;

private:
    struct Opening {
        Rect area;
        glm::vec2 range;

        float AlphaAt(glm::vec2 point) const;
        friend bool operator==(const Opening&, const Opening&) = default;
    };

    std::vector<Opening> FindOpenings() const;

    Ref<SceneObject> m_shapes;
    bool m_isMasking = true;
    std::vector<Opening> m_openings;
};

}  // namespace engine
