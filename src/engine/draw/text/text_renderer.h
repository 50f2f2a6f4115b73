#pragma once

#include <string>

#include "engine/draw/pictures/shape.h"
#include "engine/draw/renderer.h"

namespace engine {

class Font;

// Text in the world, centred on its object in the plane of x and y. All such texts share their letters, which are drawn
// once, whatever the distance. Knows a Label's tags; the material gives outline and shadow.
class TextRenderer : public Renderer {
public:
    const std::string& Text() const { return m_text; }
    virtual void SetText(std::string text);
    const Colour& GetColour() const { return m_colour; }
    void SetColour(const Colour& colour);

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, const Camera& camera) override;
    void WaitOutOfView(const Camera& camera) override;

    void Describe(Fields& f) override;

protected:
    void OnFieldsAnimated() override { m_isChanged = true; }

private:
    void Build();

    std::string m_text;
    Shared<Font> m_font;
    // The sizes are in units of the world. The letters shrink down to the least size until the text fits; never when that is 0.
    float m_fontSize = 0.2f;
    float m_minFontSize = 0;
    glm::vec2 m_size{1};
    Colour m_colour;

    bool m_isChanged = true;
    Shape m_shape;
    std::uint32_t m_atlasVersion = 0;
};

}  // namespace engine
