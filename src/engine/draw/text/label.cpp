#include "engine/draw/text/label.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/font.h"
#include "engine/draw/text/rich_text.h"
#include "engine/draw/text/text_layout.h"
#include "engine/draw/text/text_painter.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<Label> s_label;

struct Label::Measured {
    TextStyle style;
    glm::vec2 size;
};

Label::Label() { SetRaycastTarget(false); }
Label::~Label() = default;

// Marks the label as changed even if the text is the same: whether there is something to do is found when the text is laid out.
void Label::SetText(std::string text) {
    m_text = std::move(text);
    MarkChanged();
}

std::string Label::PlainText() const { return m_isRichText ? RichText::Parse(m_text).plain : m_text; }

void Label::SetFont(std::shared_ptr<Font> font) {
    m_font = std::move(font);
    MarkChanged();
}

void Label::SetFontSize(float size) {
    m_fontSize = size;
    MarkChanged();
}

void Label::SetMinFontSize(float size) {
    m_minFontSize = size;
    MarkChanged();
}

void Label::SetAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical) {
    m_horizontal = horizontal;
    m_vertical = vertical;
    MarkChanged();
}

void Label::SetRightToLeft(bool rightToLeft) {
    m_isRightToLeft = rightToLeft;
    MarkChanged();
}

void Label::SetWrapping(bool wrapping) {
    m_isWrapping = wrapping;
    MarkChanged();
}

void Label::SetRichText(bool richText) {
    m_isRichText = richText;
    MarkChanged();
}

void Label::SetOverflow(TextOverflow overflow) {
    m_overflow = overflow;
    MarkChanged();
}

TextStyle Label::Style(glm::vec2 room) const {
    const Font& font = m_font ? *m_font : GetDrawing().GetText().UsualFont();
    return {.text = m_text,
            .isRichText = m_isRichText,
            .family = font.Family(),
            .weight = font.Weight(),
            .size = std::max(m_fontSize, 1.f),
            .minSize = m_minFontSize,
            .room = room,
            .horizontal = m_horizontal,
            .vertical = m_vertical,
            .isRightToLeft = m_isRightToLeft,
            .isWrapping = m_isWrapping,
            .overflow = m_overflow,
            .lineSpacing = m_lineSpacing,
            .characterSpacing = m_characterSpacing,
            .spriteFolder = font.SpriteFolder()};
}

const TextLayout& Label::Layout() const {
    TextStyle style = Style(Object().LocalRect().Size());
    if (m_layout && m_layout->Style() == style) return *m_layout;
    m_layout = std::make_unique<TextLayout>(GetDrawing(), std::move(style));
    m_characters.clear();
    Label& self = const_cast<Label&>(*this);
    self.m_isBent = false;
    self.MarkChanged();
    GetDrawing().TextLaidOut(self);
    return *m_layout;
}

glm::vec2 Label::PreferredSize() const { return PreferredSize(0); }

glm::vec2 Label::PreferredSize(float maxWidth) const {
    TextStyle style = Style({maxWidth, 0});
    style.minSize = 0;
    style.overflow = TextOverflow::Show;
    for (const Measured& measured : m_measured) {
        if (measured.style == style) return measured.size;
    }
    if (m_measured.size() == 3) m_measured.erase(m_measured.begin());
    // The size is rounded up a little, so that rounding elsewhere never wraps the last word.
    const glm::vec2 size = glm::ceil(TextLayout(GetDrawing(), style).Size() * 4.f + 0.5f) / 4.f;
    m_measured.push_back({std::move(style), size});
    return size;
}

std::optional<std::string> Label::LinkAt(glm::vec2 screenPoint) const {
    constexpr float k_reachInches = 0.12f;
    const auto canvas = GetCanvas();
    if (!canvas) return {};
    const Rect rect = Object().LocalRect();
    const glm::vec2 corner(rect.min.x, rect.max.y);
    const auto inText = [&](glm::vec2 pixel) { return glm::vec2(Object().ToLocal(canvas->ScreenToWorld(pixel))) - corner; };
    const glm::vec2 point = inText(screenPoint);
    float distance = glm::distance(point, inText(screenPoint + glm::vec2(k_reachInches * GetEngine().GetScreen().DotsPerInch(), 0)));
    std::optional<std::string> nearest;
    for (const TextLayout::Link& link : Layout().Links()) {
        const float toLink = glm::distance(point, glm::clamp(point, link.area.min, link.area.max));
        if (toLink >= distance) continue;
        distance = toLink;
        nearest = link.id;
    }
    return nearest;
}

Rect Label::CaretAt(int byte) const {
    const Rect rect = Object().LocalRect();
    const Rect caret = Layout().CaretAt(byte);
    const glm::vec2 corner(rect.min.x, rect.max.y);
    return {corner + caret.min, corner + caret.max};
}

int Label::ByteAt(glm::vec2 localPoint) const {
    const Rect rect = Object().LocalRect();
    return Layout().ByteAt(localPoint - glm::vec2(rect.min.x, rect.max.y));
}

Rect Label::TextBounds() const {
    const List<Character>& characters = Characters();
    if (characters.empty()) return {};
    Rect bounds{characters[0].corners[0], characters[0].corners[0]};
    for (const Character& character : characters) {
        for (const glm::vec2& corner : character.corners) {
            bounds.min = glm::min(bounds.min, corner);
            bounds.max = glm::max(bounds.max, corner);
        }
    }
    return bounds;
}

const List<Label::Character>& Label::Characters() const {
    const TextLayout& layout = Layout();
    if (!m_characters.empty() || layout.Glyphs().empty()) return m_characters;
    const Rect rect = Object().LocalRect();
    const glm::vec2 corner(rect.min.x, rect.max.y);
    for (const TextLayout::Glyph& glyph : layout.Glyphs()) {
        const glm::vec2 low = corner + glyph.ink.min, high = corner + glyph.ink.max;
        m_characters.push_back({glyph.code, {low, {low.x, high.y}, high, {high.x, low.y}}});
    }
    return m_characters;
}

void Label::SetCharacters(List<Character> characters) {
    if (characters.size() != Layout().Glyphs().size()) throw Error("The letters to show are more or fewer than those of the text");
    m_characters = std::move(characters);
    m_isBent = true;
    MarkChanged();
}

// The tint of the whole shape has only the opacity. The label's colour goes into the shape itself, as parts of the text, outlines
// and pictures have colours of their own.
Colour Label::ShapeColour() const { return {1, 1, 1, Graphic::ShapeColour().a}; }

void Label::Draw(DrawList& list, float alpha, float pixelsPerUnit, float usualPixelsPerUnit) {
    const Colour colour = Graphic::ShapeColour();
    if (Colour{colour.r, colour.g, colour.b, 1} != m_builtColour) MarkChanged();
    Graphic::Draw(list, alpha, pixelsPerUnit, usualPixelsPerUnit);
}

void Label::Build(Shape& shape, const Rect& rect, float pixelsPerUnit) {
    const TextLayout& layout = Layout();
    TextPainter& painter = GetDrawing().GetText();
    const glm::vec2 corner(rect.min.x, rect.max.y);
    m_builtColour = Graphic::ShapeColour();
    m_builtColour.a = 1;
    const float letterScale = layout.LetterScale() * pixelsPerUnit;
    const float emboldening = GetMaterial() ? GetMaterial()->Emboldening() * layout.FontSize() * pixelsPerUnit : 0;

    const auto addLetters = [&](float outline, glm::vec2 shift, const Colour* colour) {
        for (std::size_t i = 0; i < layout.Glyphs().size(); ++i) {
            const TextLayout::Glyph& glyph = layout.Glyphs()[i];
            const GlyphPicture& drawn = painter.Get(glyph.font, glyph.number, letterScale, outline + (glyph.canBeFat ? emboldening : 0));
            const std::uint32_t packed = PackColour(colour ? *colour : glyph.colour.value_or(m_builtColour));
            const glm::vec2 low = glyph.pen + shift + drawn.offset / pixelsPerUnit;
            const Rect area{low, low + glm::vec2(drawn.picture.whole) / pixelsPerUnit};
            if (!m_isBent) {
                shape.AddQuad({corner + area.min, corner + area.max}, drawn.picture, {{0, 0}, {1, 1}}, packed);
                continue;
            }
            // The label's text may be bent, which has moved the corners of the letter's visible part (its ink). The letter's
            // picture is larger than the ink by a margin, and is moved along.
            const auto& to = m_characters[i].corners;
            const auto bend = [&](glm::vec2 point) {
                const glm::vec2 share = (point - glyph.ink.min) / glyph.ink.Size();
                return glm::vec3(glm::mix(glm::mix(to[0], to[1], share.y), glm::mix(to[3], to[2], share.y), share.x), 0);
            };
            shape.AddQuad({bend(area.min), bend({area.min.x, area.max.y}), bend(area.max), bend({area.max.x, area.min.y})}, drawn.picture,
                          {{0, 0}, {1, 1}}, packed);
        }
    };
    if (GetMaterial()) {
        const Material& material = *GetMaterial();
        const float outline = material.OutlineWidth() * layout.FontSize() * pixelsPerUnit;
        if (material.ShadowColour().a > 0) addLetters(outline, material.ShadowOffset() * layout.FontSize(), &material.ShadowColour());
        if (outline > 0) addLetters(outline, {0, 0}, &material.OutlineColour());
    }
    addLetters(0, {0, 0}, nullptr);

    for (const TextLayout::Stroke& stroke : layout.Strokes()) {
        // An underline is at least a pixel high: a thinner one would fall between two rows of pixels and not be seen.
        const glm::vec2 low(stroke.area.min.x, std::min(stroke.area.min.y, stroke.area.max.y - 1 / pixelsPerUnit));
        shape.AddQuad({corner + low, corner + stroke.area.max}, GetDrawing().GetAtlas().White(), {{0, 0}, {1, 1}},
                      PackColour(stroke.colour.value_or(m_builtColour)));
    }
    for (const TextLayout::Picture& picture : layout.Pictures()) {
        const float scale = picture.area.Size().y / picture.sprite->Size().y;
        shape.AddQuad({corner + picture.area.min, corner + picture.area.max}, picture.sprite->At(scale * pixelsPerUnit));
    }
}

void Label::Describe(Fields& f) {
    Graphic::Describe(f);
    f("Text", m_text)("Font", m_font)("FontSize", m_fontSize)("MinFontSize", m_minFontSize);
    f("Horizontal", m_horizontal, FieldStyle::ByName)("Vertical", m_vertical, FieldStyle::ByName)("RightToLeft", m_isRightToLeft);
    f("Wrapping", m_isWrapping)("RichText", m_isRichText)("Overflow", m_overflow, FieldStyle::ByName);
    f("LineSpacing", m_lineSpacing)("CharacterSpacing", m_characterSpacing);
}

}  // namespace engine
