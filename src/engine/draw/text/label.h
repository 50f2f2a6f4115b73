#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/draw/graphic.h"
#include "engine/draw/text/text_style.h"

namespace engine {

class Font;
class TextLayout;

// A text widget for every script, written in logical order; right-to-left text orders and joins itself. Tags in the
// text change parts of it:
//
//     <b>, <i>, <u>, <s>, <color=#FFCC00>, <size=32> or <size=80%>, <link=ID>, <sprite name=Coin>, <br>
class Label : public Graphic {
public:
    // One visible character of the laid out text, in the space of the object.
    struct Character {
        char32_t code = 0;
        std::array<glm::vec2, 4> corners;  // lower left, upper left, upper right, lower right
    };

    Label();
    ~Label() override;

    const std::string& Text() const { return m_text; }
    virtual void SetText(std::string text);
    // The text without its tags.
    std::string PlainText() const;

    const std::shared_ptr<Font>& GetFont() const { return m_font; }
    void SetFont(std::shared_ptr<Font> font);
    float FontSize() const { return m_fontSize; }
    void SetFontSize(float size);
    // Lets the size shrink down to the least one until the text fits; off when it is 0.
    float MinFontSize() const { return m_minFontSize; }
    void SetMinFontSize(float size);

    HorizontalAlignment Horizontal() const { return m_horizontal; }
    VerticalAlignment Vertical() const { return m_vertical; }
    void SetAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical);
    // Whether a line runs from right to left when it has no letters that tell, such as an empty one. With digits and no letters, it
    // always runs from left to right.
    bool IsRightToLeft() const { return m_isRightToLeft; }
    void SetRightToLeft(bool rightToLeft);
    bool IsWrapping() const { return m_isWrapping; }
    void SetWrapping(bool wrapping);
    bool IsRichText() const { return m_isRichText; }
    void SetRichText(bool richText);
    void SetOverflow(TextOverflow overflow);

    // The size that the text takes at the full font size.
    glm::vec2 PreferredSize() const override;
    glm::vec2 PreferredSize(float maxWidth) const override;

    // The ID of the link at a point of the screen, or else of the nearest one within a finger's breadth: lines are low.
    std::optional<std::string> LinkAt(glm::vec2 screenPoint) const;

    // The next two serve writing in a plain text: the caret before a byte of it, as a rectangle without width, and the byte before which
    // the caret comes nearest to a point; both in the space of the object.
    Rect CaretAt(int byte) const;
    int ByteAt(glm::vec2 localPoint) const;

    // The rectangle round the letters, and each character but spaces in reading order; SetCharacters bends the text
    // until it is laid out anew, which Drawing::TextLaidOut tells.
    Rect TextBounds() const;
    const List<Character>& Characters() const;
    void SetCharacters(List<Character> characters);

    void Describe(Fields& f) override;

    void Draw(DrawList& list, float alpha, float pixelsPerUnit, float usualPixelsPerUnit) override;

protected:
    void Build(Shape& shape, const Rect& rect, float pixelsPerUnit) override;
    Colour ShapeColour() const override;

private:
    TextStyle Style(glm::vec2 room) const;
    // The text as it stands in the rectangle; laid out when something has changed.
    const TextLayout& Layout() const;

    std::string m_text;
    Shared<Font> m_font;
    float m_fontSize = 36;
    float m_minFontSize = 0;
    HorizontalAlignment m_horizontal = HorizontalAlignment::Centre;
    VerticalAlignment m_vertical = VerticalAlignment::Middle;
    bool m_isRightToLeft = false;
    bool m_isWrapping = true;
    bool m_isRichText = true;
    TextOverflow m_overflow = TextOverflow::Show;
    float m_lineSpacing = 0;
    float m_characterSpacing = 0;

    mutable std::unique_ptr<TextLayout> m_layout;
    struct Measured;
    mutable std::vector<Measured> m_measured;  // the last preferred sizes: layouts ask for the same ones in every frame
    mutable List<Character> m_characters;      // filled when somebody asks for them
    bool m_isBent = false;                     // whether SetCharacters has bent the text
    Colour m_builtColour;
};

}  // namespace engine
