#pragma once

#include "engine/scene/component.h"

namespace engine {

// Cuts everything below its object: by the object's rectangle, or by the shape of the object's own graphic.
class Mask : public Component {
public:
    bool UsesShape() const { return m_usesShape; }
    void SetUsesShape(bool uses) { m_usesShape = uses; }
    // Whether the graphic that gives the shape is seen itself.
    bool ShowsGraphic() const { return m_showsGraphic; }
    void SetShowsGraphic(bool shows) { m_showsGraphic = shows; }

    void Describe(Fields& f) override;

private:
    bool m_usesShape = false;
    bool m_showsGraphic = true;
};

}  // namespace engine
