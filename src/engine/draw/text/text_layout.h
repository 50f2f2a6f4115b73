#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/colour.h"
#include "engine/draw/text/text_style.h"
#include "engine/scene/rect.h"

typedef struct _PangoFont PangoFont;
typedef struct _PangoLayout PangoLayout;

namespace engine {

class Drawing;
class Sprite;
struct RichText;

// A text whose letters have found their places. All places are measured from the upper left corner of its room, y up. To find a font takes
// long, so every text is arranged in fonts of one size, in a room that is scaled instead.
class TextLayout {
public:
    struct Glyph {
        PangoFont* font;
        std::uint32_t number;
        char32_t code;
        glm::vec2 pen;                 // on the base line
        Rect ink;                      // round its visible part
        std::optional<Colour> colour;  // the label's own when none
        bool canBeFat;                 // for a headline: no emoji, and not so full of strokes that they would run together
        std::size_t byte;              // of the plain text
    };
    // A line below or through letters.
    struct Stroke {
        Rect area;
        std::optional<Colour> colour;
    };
    struct Picture {
        std::shared_ptr<Sprite> sprite;
        Rect area;
    };
    struct Link {
        std::string id;
        Rect area;
    };
    struct Line {
        float left;
        float top;
        float bottom;
    };

    TextLayout(Drawing& drawing, TextStyle style);
    TextLayout(const TextLayout&) = delete;
    TextLayout& operator=(const TextLayout&) = delete;
    ~TextLayout();

    const TextStyle& Style() const { return m_style; }
    // The font's size after it was fitted.
    float FontSize() const { return m_fontSize; }
    // The factor by which letters are enlarged from the size of their fonts.
    float LetterScale() const;
    // The size of the whole text with its line heights.
    glm::vec2 Size() const { return m_size; }

    const std::vector<Glyph>& Glyphs() const { return m_glyphs; }  // in reading order, without spaces
    const std::vector<Stroke>& Strokes() const { return m_strokes; }
    const std::vector<Picture>& Pictures() const { return m_pictures; }
    const std::vector<Link>& Links() const { return m_links; }

    // CaretAt gives the place before a byte of the plain text, without width; ByteAt gives the byte whose place is nearest to a
    // point.
    Rect CaretAt(int byte) const;
    int ByteAt(glm::vec2 point) const;

private:
    class Reader;

    void SetText(const RichText& rich);
    void SetAttributes(const RichText& rich, bool keepsPhrases);
    void Arrange(const RichText& rich, float fontSize);
    void BalanceLines();
    void KeepFirstWordsWithTheirSentences();
    bool FitsInWidth(float room) const;
    bool FitsInHeight() const;
    bool Fits() const;
    // Convert between units of the canvas and those of Pango.
    int ToPango(float units) const;
    float FromPango(int size) const;

    Drawing& m_drawing;
    TextStyle m_style;
    float m_fontSize;
    glm::vec2 m_size{0};
    std::vector<Glyph> m_glyphs;
    std::vector<Stroke> m_strokes;
    std::vector<Picture> m_pictures;
    std::vector<Link> m_links;
    std::vector<Line> m_lines;
    PangoLayout* m_layout;  // kept because it holds the letters' fonts
};

}  // namespace engine
