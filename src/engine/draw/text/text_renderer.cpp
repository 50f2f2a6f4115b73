/*
 * Shows a text as a flat shape of quads in the scene. Setters only mark it as changed; the shape
 * is rebuilt when it is next drawn or waits out of view, and also when the atlas version differs
 * from the one it was built with. Building lays the text out at a fixed letter size, shrinks it if
 * allowed, and adds shadow, outline, letters and pictures in that order.
 */
#include "engine/draw/text/text_renderer.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/font.h"
#include "engine/draw/text/text_layout.h"
#include "engine/draw/text/text_painter.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

const Registered<TextRenderer> s_textRenderer;

// Every text is laid out and drawn at this size, in pixels, and then scaled.
constexpr float k_worldLetterSize = 56;
constexpr float k_worldShrinkStep = 0.92f;

}  // namespace

void TextRenderer::SetText(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    m_isChanged = true;
}

// The colour is written into the quads, so a new one needs a rebuild.
void TextRenderer::SetColour(const Colour& colour) {
    m_colour = colour;
    m_isChanged = true;
}

// The box reaches 0.6 of the size each way from the centre, not 0.5: a width of 10 gives -6 to 6.
Bounds TextRenderer::WorldBounds() const {
    return Bounds{glm::vec3(-m_size, 0) * 0.6f, glm::vec3(m_size, 0) * 0.6f}.Moved(Object().WorldMatrix());
}

void TextRenderer::Build() {
    const Font& font = m_font ? *m_font : GetDrawing().GetText().UsualFont();
    const auto layOut = [&](float unit) {
        return std::make_unique<TextLayout>(GetDrawing(), TextStyle{.text = m_text,
                                                                    .family = font.Family(),
                                                                    .weight = font.Weight(),
                                                                    .size = k_worldLetterSize,
                                                                    .room = m_size / unit,
                                                                    .horizontal = HorizontalAlignment::Centre,
                                                                    .vertical = VerticalAlignment::Middle,
                                                                    .keepsWordsWhole = true,
                                                                    .lineSpacing = -0.2f,
                                                                    .spriteFolder = font.SpriteFolder()});
    };
    // How much of the object's space one layout pixel takes. Font size 7 gives 0.125, so a room 10
    // wide is 80 pixels in the layout. The lower limit keeps the division by it valid.
    float unit = std::max(m_fontSize, 1e-3f) / k_worldLetterSize;
    auto layout = layOut(unit);
    // A smaller unit makes the room larger in layout pixels, so lines are broken afresh at each
    // step: sizes 10, 9.2, 8.464 and so on. A minimum of 0 turns shrinking off.
    while (m_minFontSize > 0 && unit * k_worldLetterSize > m_minFontSize && glm::any(glm::greaterThan(layout->Size() * unit, m_size))) {
        unit *= k_worldShrinkStep;
        layout = layOut(unit);
    }

    // The layout counts from its upper left corner, the shape from its centre: a size of 10 by 2
    // puts the corner at (-5, 1).
    const glm::vec2 corner = m_size * glm::vec2(-0.5f, 0.5f);
    const auto add = [&](const Rect& area, const AtlasPicture& picture, const Colour& colour) {
        m_shape.AddQuad({corner + area.min * unit, corner + area.max * unit}, picture, {{0, 0}, {1, 1}}, PackColour(colour));
    };
    const Material* material = SharedMaterial().get();
    // The material's widths are fractions of the letter size. Without a material only plain
    // letters and pictures are built.
    const float emboldening = material ? material->Emboldening() * k_worldLetterSize : 0;
    const auto addLetters = [&](float outline, glm::vec2 shift, std::optional<Colour> colour) {
        for (const TextLayout::Glyph& glyph : layout->Glyphs()) {
            // Emboldening is added in every pass, so the outline keeps its visible width: with
            // outline 3 and emboldening 1 the passes use 4 and 1.
            const GlyphPicture& drawn = GetDrawing().GetText().Get(glyph.font, glyph.number, layout->LetterScale(),
                                                                   outline + (glyph.canBeFat ? emboldening : 0), PictureUse::InPerspective);
            const glm::vec2 low = glyph.pen + shift + drawn.offset;
            // A colour given for the pass wins over the glyph's own, and that over the label's,
            // whose alpha is left to Draw.
            add({low, low + glm::vec2(drawn.picture.whole)}, drawn.picture,
                colour.value_or(glyph.colour.value_or(Colour{m_colour.r, m_colour.g, m_colour.b})));
        }
    };
    m_shape.Clear();
    if (material) {
        const float outline = material->OutlineWidth() * k_worldLetterSize;
        if (material->ShadowColour().a > 0) addLetters(outline, material->ShadowOffset() * k_worldLetterSize, material->ShadowColour());
        if (outline > 0) addLetters(outline, {0, 0}, material->OutlineColour());
    }
    addLetters(0, {0, 0}, {});
    for (const TextLayout::Picture& picture : layout->Pictures()) add(picture.area, picture.sprite->AsAuthored(), {});
}

void TextRenderer::WaitOutOfView(const Camera&) {
    Atlas& atlas = GetDrawing().GetAtlas();
    if (m_isChanged || m_atlasVersion != atlas.Version()) {
        // Both marks are set before building, so if the atlas version changes during the build,
        // the next call builds again.
        m_isChanged = false;
        m_atlasVersion = atlas.Version();
        Build();
    }
    atlas.Keep(m_shape);
}

void TextRenderer::Draw(DrawList& list, const Camera& camera) {
    WaitOutOfView(camera);
    // Red, green and blue are already in the quads; only alpha is passed here, and it fades
    // shadow, outline and pictures along with the letters.
    list.Add(m_shape, Object().WorldMatrix(), {1, 1, 1, m_colour.a});
}

void TextRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    f("Text", m_text)("Font", m_font)("FontSize", m_fontSize)("MinFontSize", m_minFontSize)("Size", m_size)("Colour", m_colour);
}

}  // namespace engine
