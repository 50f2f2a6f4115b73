#pragma once

#include <glm/vec4.hpp>

#include "engine/scene/component.h"
#include "engine/scene/rect.h"

namespace engine {

// Cuts everything below its object: by the object's rectangle, or by the shape of the object's own graphic.
class Mask : public Component {
public:
    bool UsesShape() const { return m_usesShape; }
    void SetUsesShape(bool uses) { m_usesShape = uses; }
    // Whether the graphic that gives the shape is seen itself.
    bool ShowsGraphic() const { return m_showsGraphic; }
    void SetShowsGraphic(bool shows) { m_showsGraphic = shows; }

    // Makes a rectangle that cuts smaller, at the left, bottom, right and top.
    const glm::vec4& GetPadding() const { return m_padding; }
    void SetPadding(const glm::vec4& padding) { m_padding = padding; }
    // The rectangle that cuts, in the space of the object.
    Rect Window() const;

    void Describe(Fields& f) override;

private:
    glm::vec4 m_padding{0};
    bool m_usesShape = false;
    bool m_showsGraphic = true;
};

}  // namespace engine
