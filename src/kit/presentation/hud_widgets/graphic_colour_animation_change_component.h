#pragma once

#include "engine/base/colour.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Graphic;
}

namespace presentation {

// Lets a clip colour a graphic that stands outside of what it moves.
class GraphicColourAnimationChangeComponent : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnFieldsAnimated() override;

private:
    engine::Ref<engine::Graphic> m_graphic;
    engine::Colour m_colour;
};

}  // namespace presentation
