#include "engine/draw/text/text_layout.h"

#include <harfbuzz/hb-ot.h>
#include <pango/pangocairo.h>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/draw/drawing.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/phrases.h"
#include "engine/draw/text/rich_text.h"
#include "engine/draw/text/text_painter.h"

namespace engine {

namespace {

constexpr float k_letterSize = 64;     // the size of the fonts in which every text is arranged, before it is scaled
constexpr float k_slack = 0.01f;       // for rounding
constexpr float k_lineHeight = 1.25f;  // of Latin letters, as a share of their size

// How much of the free height is above the text.
float ShareAbove(VerticalAlignment alignment) {
    constexpr float k_shares[] = {0, 0.5f, 1};
    return k_shares[static_cast<int>(alignment)];
}

// How much of a picture in the text stands above the base line.
constexpr float k_pictureRise = 0.85f;

std::shared_ptr<Sprite> FindPicture(Drawing& drawing, const TextStyle& style, const std::string& name) {
    const std::string path = name.find('/') == name.npos ? style.spriteFolder + "/" + name : name;
    if (auto sprite = drawing.GetEngine().GetAssets().Load<Sprite>(path)) return sprite;
    return drawing.Placeholder();
}

// The size for Pango: `share` is measured against the label's own font size.
int PangoSize(float share) { return static_cast<int>(std::lround(share * k_letterSize * PANGO_SCALE)); }

PangoAttribute* AttributeFor(const RichText::Span& span, float usualSize) {
    switch (span.kind) {
        case RichText::Kind::Bold: return pango_attr_weight_new(PANGO_WEIGHT_BOLD);
        case RichText::Kind::Italic: return pango_attr_style_new(PANGO_STYLE_ITALIC);
        case RichText::Kind::Underline: return pango_attr_underline_new(PANGO_UNDERLINE_SINGLE);
        case RichText::Kind::Strikethrough: return pango_attr_strikethrough_new(TRUE);
        case RichText::Kind::Size: return pango_attr_size_new_absolute(PangoSize(span.isShare ? span.size : span.size / usualSize));
        case RichText::Kind::Colour: {
            const auto part = [](float value) { return static_cast<guint16>(std::clamp(value, 0.f, 1.f) * 65535); };
            return pango_attr_foreground_new(part(span.colour.r), part(span.colour.g), part(span.colour.b));
        }
        default: return nullptr;
    }
}

bool IsEastAsian(char32_t letter) {
    switch (g_unichar_get_script(letter)) {
        case G_UNICODE_SCRIPT_HAN:
        case G_UNICODE_SCRIPT_HANGUL:
        case G_UNICODE_SCRIPT_HIRAGANA:
        case G_UNICODE_SCRIPT_KATAKANA: return true;
        default: return false;
    }
}

// Whether the font has colour pictures, as emoji do: these don't take the text's colour.
bool HasOwnColours(PangoFont* font) { return hb_ot_color_has_png(hb_font_get_face(pango_font_get_hb_font(font))); }

}  // namespace

// Takes letters, strokes, pictures and links out of the arranged lines.
class TextLayout::Reader {
public:
    Reader(TextLayout& to, const RichText& rich) : m_to(to), m_rich(rich) {}

    void Read() {
        int width = 0, height = 0;
        pango_layout_get_size(m_to.m_layout, &width, &height);
        m_to.m_size = Vector(width, height);
        m_top = -(m_to.m_style.room.y - m_to.m_size.y) * ShareAbove(m_to.m_style.vertical);

        PangoLayoutIter* place = pango_layout_get_iter(m_to.m_layout);
        do {
            ReadLine(place);
        } while (pango_layout_iter_next_line(place));
        pango_layout_iter_free(place);
        std::stable_sort(m_to.m_glyphs.begin(), m_to.m_glyphs.end(), [](const Glyph& a, const Glyph& b) { return a.byte < b.byte; });
    }

private:
    void ReadLine(PangoLayoutIter* place) {
        PangoRectangle extents;
        pango_layout_iter_get_line_extents(place, nullptr, &extents);
        const PangoLayoutLine* line = pango_layout_iter_get_line_readonly(place);
        const float free = m_to.m_style.room.x > 0 ? m_to.m_style.room.x - m_to.FromPango(extents.width) : 0;
        const bool startsRight = line->resolved_dir == PANGO_DIRECTION_RTL;
        const float shares[] = {0, 0.5f, 1, startsRight ? 1.f : 0.f};
        m_pen = {free * shares[static_cast<int>(m_to.m_style.horizontal)], m_top - m_to.FromPango(pango_layout_iter_get_baseline(place))};
        m_lineTop = m_top - m_to.FromPango(extents.y);
        m_lineBottom = m_lineTop - m_to.FromPango(extents.height);
        m_to.m_lines.push_back({m_pen.x, m_lineTop, m_lineBottom});
        m_link = {};
        for (GSList* run = line->runs; run; run = run->next) ReadRun(*static_cast<PangoLayoutRun*>(run->data));
    }

    void ReadRun(const PangoLayoutRun& run) {
        const PangoAnalysis& analysis = run.item->analysis;
        std::optional<Colour> colour;
        bool isUnderlined = false, isStruck = false;
        const RichText::Span* picture = nullptr;
        for (GSList* entry = analysis.extra_attrs; entry; entry = entry->next) {
            const auto* attribute = static_cast<PangoAttribute*>(entry->data);
            if (attribute->klass->type == PANGO_ATTR_FOREGROUND) {
                const PangoColor& from = reinterpret_cast<const PangoAttrColor*>(attribute)->color;
                colour = Colour{from.red / 65535.f, from.green / 65535.f, from.blue / 65535.f, 1};
            } else if (attribute->klass->type == PANGO_ATTR_UNDERLINE) {
                isUnderlined = true;
            } else if (attribute->klass->type == PANGO_ATTR_STRIKETHROUGH) {
                isStruck = reinterpret_cast<const PangoAttrInt*>(attribute)->value != 0;
            } else if (attribute->klass->type == PANGO_ATTR_SHAPE) {
                picture = &m_rich.spans[GPOINTER_TO_SIZE(reinterpret_cast<const PangoAttrShape*>(attribute)->data)];
            }
        }

        const float begin = m_pen.x;
        for (int i = 0; i < run.glyphs->num_glyphs; ++i) {
            const PangoGlyphInfo& glyph = run.glyphs->glyphs[i];
            const auto byte = static_cast<std::size_t>(run.item->offset + run.glyphs->log_clusters[i]);
            const float width = m_to.FromPango(glyph.geometry.width);
            if (picture) {
                AddPicture(*picture, width);
            } else if (glyph.glyph != PANGO_GLYPH_EMPTY) {
                AddGlyph(analysis.font, glyph, byte, colour);
            }
            AddToLink(byte, width);
            m_pen.x += width;
        }
        if (isUnderlined || isStruck) AddStrokes(analysis.font, begin, colour, isUnderlined, isStruck);
    }

    void AddGlyph(PangoFont* font, const PangoGlyphInfo& glyph, std::size_t byte, const std::optional<Colour>& colour) {
        const std::uint32_t number = glyph.glyph & PANGO_GLYPH_UNKNOWN_FLAG ? 0 : glyph.glyph;
        PangoRectangle ink;
        pango_font_get_glyph_extents(font, number, &ink, nullptr);
        if (ink.width == 0 || ink.height == 0) return;
        const glm::vec2 pen = m_pen + Vector(glyph.geometry.x_offset, -glyph.geometry.y_offset);
        const glm::vec2 low = pen + Vector(ink.x, -ink.y - ink.height);
        const char* text = m_rich.plain.c_str() + byte;
        const char32_t code = byte < m_rich.plain.size() ? g_utf8_get_char(text) : 0;
        const bool isEmoji = HasOwnColours(font);
        const Rect area{low, low + Vector(ink.width, ink.height)};
        const bool canBeFat = !isEmoji && !IsEastAsian(code);
        m_to.m_glyphs.push_back({font, number, code, pen, area, isEmoji ? Colour{1, 1, 1, 1} : colour, canBeFat, byte});
    }

    void AddPicture(const RichText::Span& span, float width) {
        const float size = m_to.m_fontSize;
        const glm::vec2 low = m_pen - glm::vec2(0, (1 - k_pictureRise) * size);
        m_to.m_pictures.push_back({FindPicture(m_to.m_drawing, m_to.m_style, span.value), {low, low + glm::vec2(width, size)}});
    }

    void AddToLink(std::size_t byte, float width) {
        const RichText::Span* link = nullptr;
        for (const RichText::Span& span : m_rich.spans) {
            if (span.kind == RichText::Kind::Link && byte >= span.begin && byte < span.end) link = &span;
        }
        if (link && link != m_link) m_to.m_links.push_back({link->value, {{m_pen.x, m_lineBottom}, {m_pen.x, m_lineTop}}});
        if (link) m_to.m_links.back().area.max.x = m_pen.x + width;
        m_link = link;
    }

    void AddStrokes(PangoFont* font, float begin, const std::optional<Colour>& colour, bool isUnderlined, bool isStruck) {
        PangoFontMetrics* metrics = pango_font_get_metrics(font, nullptr);
        const auto add = [&](int position, int thickness) {
            const float top = m_pen.y + m_to.FromPango(position);
            m_to.m_strokes.push_back({{{begin, top - m_to.FromPango(thickness)}, {m_pen.x, top}}, colour});
        };
        if (isUnderlined) add(pango_font_metrics_get_underline_position(metrics), pango_font_metrics_get_underline_thickness(metrics));
        if (isStruck) add(pango_font_metrics_get_strikethrough_position(metrics), pango_font_metrics_get_strikethrough_thickness(metrics));
        pango_font_metrics_unref(metrics);
    }

    glm::vec2 Vector(int x, int y) const { return {m_to.FromPango(x), m_to.FromPango(y)}; }

    TextLayout& m_to;
    const RichText& m_rich;
    float m_top = 0;
    float m_lineTop = 0;
    float m_lineBottom = 0;
    glm::vec2 m_pen{0};
    const RichText::Span* m_link = nullptr;
};

TextLayout::TextLayout(Drawing& drawing, TextStyle style)
    : m_drawing(drawing), m_style(std::move(style)), m_fontSize(m_style.size), m_layout(pango_layout_new(drawing.GetText().Context())) {
    const RichText rich = m_style.isRichText ? RichText::Parse(m_style.text) : RichText{m_style.text, {}};
    m_drawing.GetText().CheckFamilies(m_style.family);
    SetText(rich);
    Arrange(rich, m_fontSize);
    if (m_style.minSize > 0 && m_style.minSize < m_fontSize && !Fits()) {
        // The largest size that fits, to half a unit.
        float fitting = m_style.minSize, tooLarge = m_fontSize;
        while (tooLarge - fitting > 0.5f) {
            const float middle = (fitting + tooLarge) / 2;
            Arrange(rich, middle);
            (Fits() ? fitting : tooLarge) = middle;
        }
        Arrange(rich, fitting);
    }
    if (m_style.isWrapping && m_style.horizontal == HorizontalAlignment::Centre && m_style.room.y > 0) BalanceLines();
    Reader(*this, rich).Read();
}

TextLayout::~TextLayout() { g_object_unref(m_layout); }

float TextLayout::LetterScale() const { return m_fontSize / k_letterSize; }

int TextLayout::ToPango(float units) const { return PangoSize(units / m_fontSize); }
float TextLayout::FromPango(int size) const { return static_cast<float>(size) / PANGO_SCALE * LetterScale(); }

void TextLayout::SetText(const RichText& rich) {
    // Texts with numbers are laid out from left to right in all languages: a number's sign stands on its left everywhere.
    const bool hasNumber = rich.plain.find_first_of("0123456789") != rich.plain.npos;
    pango_context_set_base_dir(pango_layout_get_context(m_layout),
                               m_style.isRightToLeft && !hasNumber ? PANGO_DIRECTION_RTL : PANGO_DIRECTION_LTR);
    PangoFontDescription* font = pango_font_description_new();
    pango_font_description_set_family(font, m_style.family.c_str());
    pango_font_description_set_weight(font, static_cast<PangoWeight>(m_style.weight));
    pango_font_description_set_absolute_size(font, PangoSize(1));
    pango_layout_set_font_description(m_layout, font);
    pango_font_description_free(font);
    pango_layout_set_text(m_layout, rich.plain.data(), static_cast<int>(rich.plain.size()));
    SetAttributes(rich, true);
    pango_layout_set_spacing(m_layout, PangoSize(m_style.lineSpacing));
    pango_layout_set_justify(m_layout, m_style.isWrapping && m_style.room.x > 0 && m_style.horizontal == HorizontalAlignment::Justified);
}

void TextLayout::SetAttributes(const RichText& rich, bool keepsPhrases) {
    PangoAttrList* attributes = pango_attr_list_new();
    const auto add = [&](PangoAttribute* attribute, std::size_t begin, std::size_t end) {
        attribute->start_index = static_cast<guint>(begin);
        attribute->end_index = static_cast<guint>(end);
        pango_attr_list_insert(attributes, attribute);
    };
    if (m_style.characterSpacing != 0) add(pango_attr_letter_spacing_new(PangoSize(m_style.characterSpacing)), 0, rich.plain.size());
    for (std::size_t i = 0; i < rich.spans.size(); ++i) {
        const RichText::Span& span = rich.spans[i];
        if (span.kind == RichText::Kind::Sprite) {
            const glm::vec2 size = FindPicture(m_drawing, m_style, span.value)->Size();
            const PangoRectangle area{0, PangoSize(-k_pictureRise), PangoSize(size.x / size.y), PangoSize(1)};
            add(pango_attr_shape_new_with_data(&area, &area, GSIZE_TO_POINTER(i), nullptr, nullptr), span.begin, span.end);
        } else if (PangoAttribute* attribute = AttributeFor(span, m_style.size)) {
            add(attribute, span.begin, span.end);
        }
    }
    if (keepsPhrases) {
        for (const auto& [begin, end] : FindPhrases(rich.plain)) add(pango_attr_allow_breaks_new(FALSE), begin, end);
    }
    pango_layout_set_attributes(m_layout, attributes);
    pango_attr_list_unref(attributes);
}

void TextLayout::Arrange(const RichText& rich, float fontSize) {
    m_fontSize = fontSize;
    if (m_style.room.x <= 0) return;
    if (m_style.isWrapping) {
        pango_layout_set_width(m_layout, ToPango(m_style.room.x));
        // While the size may still shrink, words stay whole.
        const bool mayBreakWords = !m_style.keepsWordsWhole && (m_style.minSize <= 0 || fontSize <= m_style.minSize);
        pango_layout_set_wrap(m_layout, mayBreakWords ? PANGO_WRAP_WORD_CHAR : PANGO_WRAP_WORD);
        if (mayBreakWords && !FitsInWidth(m_style.room.x)) SetAttributes(rich, false);
    }
    if (m_style.overflow == TextOverflow::Ellipsis) {
        pango_layout_set_width(m_layout, ToPango(m_style.room.x));
        pango_layout_set_ellipsize(m_layout, PANGO_ELLIPSIZE_END);
        pango_layout_set_height(m_layout, m_style.isWrapping ? ToPango(std::max(m_style.room.y, 1.f)) : -1);
    }
}

// Makes the lines as long as each other, in the narrowest room that needs no more of them: no last word is left alone.
void TextLayout::BalanceLines() {
    const int count = pango_layout_get_line_count(m_layout);
    if (count < 2 || !Fits()) return;
    KeepFirstWordsWithTheirSentences();
    float narrow = 0, wide = m_style.room.x;
    for (GSList* line = pango_layout_get_lines_readonly(m_layout); line; line = line->next) {
        PangoRectangle extents;
        pango_layout_line_get_extents(static_cast<PangoLayoutLine*>(line->data), nullptr, &extents);
        narrow += FromPango(extents.width) / static_cast<float>(count);
    }
    const PangoWrapMode wrap = pango_layout_get_wrap(m_layout);
    pango_layout_set_wrap(m_layout, PANGO_WRAP_WORD);
    while (wide - narrow > m_style.room.x / 16) {
        const float middle = (narrow + wide) / 2;
        pango_layout_set_width(m_layout, ToPango(middle));
        const bool isEnough =
            pango_layout_get_line_count(m_layout) == count && FitsInWidth(middle) && !pango_layout_is_ellipsized(m_layout);
        (isEnough ? wide : narrow) = middle;
    }
    pango_layout_set_width(m_layout, ToPango(wide));
    if (wide == m_style.room.x) pango_layout_set_wrap(m_layout, wrap);
}

// A sentence's first word stays with the next one, unless the text would need another line for that.
void TextLayout::KeepFirstWordsWithTheirSentences() {
    const char* const text = pango_layout_get_text(m_layout);
    const std::vector<std::size_t> ends = FindFirstWordEnds(text);
    if (ends.empty()) return;
    const int count = pango_layout_get_line_count(m_layout);
    PangoAttrList* const before = pango_attr_list_ref(pango_layout_get_attributes(m_layout));
    PangoAttrList* const bound = pango_attr_list_copy(before);
    for (const std::size_t end : ends) {
        PangoAttribute* const attribute = pango_attr_allow_breaks_new(FALSE);
        attribute->start_index = static_cast<guint>(end);
        attribute->end_index = static_cast<guint>(g_utf8_next_char(text + end + 1) - text);  // the letter before which no line breaks
        pango_attr_list_insert(bound, attribute);
    }
    pango_layout_set_attributes(m_layout, bound);
    if (pango_layout_get_line_count(m_layout) != count || !Fits()) pango_layout_set_attributes(m_layout, before);
    pango_attr_list_unref(bound);
    pango_attr_list_unref(before);
}

bool TextLayout::FitsInWidth(float room) const {
    int width = 0;
    pango_layout_get_size(m_layout, &width, nullptr);
    return FromPango(width) <= room + k_slack;
}

// Arabic, Cyrillic and Japanese fonts leave more empty space above and below a line than Latin ones. A single line may do without it, so
// that it stands in a low sign as large as in English.
bool TextLayout::FitsInHeight() const {
    const float room = m_style.room.y + k_slack;
    PangoRectangle ink, line;
    pango_layout_get_extents(m_layout, &ink, &line);
    if (FromPango(line.height) <= room) return true;
    if (pango_layout_get_line_count(m_layout) > 1 || m_fontSize * k_lineHeight > room) return false;
    const float top = (room - FromPango(line.height)) * ShareAbove(m_style.vertical) + FromPango(ink.y);
    return top >= 0 && top + FromPango(ink.height) <= room;
}

bool TextLayout::Fits() const { return FitsInWidth(m_style.room.x) && FitsInHeight() && !pango_layout_is_ellipsized(m_layout); }

Rect TextLayout::CaretAt(int byte) const {
    int number = 0, x = 0;
    const char* text = pango_layout_get_text(m_layout);
    byte = std::clamp(byte, 0, static_cast<int>(std::char_traits<char>::length(text)));
    pango_layout_index_to_line_x(m_layout, byte, FALSE, &number, &x);
    const Line& line = m_lines.at(static_cast<std::size_t>(number));
    const float place = line.left + FromPango(x);
    return {{place, line.bottom}, {place, line.top}};
}

int TextLayout::ByteAt(glm::vec2 point) const {
    std::size_t number = 0;
    while (number + 1 < m_lines.size() && point.y < m_lines[number].bottom) ++number;
    PangoLayoutLine* line = pango_layout_get_line_readonly(m_layout, static_cast<int>(number));
    int byte = 0, trailing = 0;
    pango_layout_line_x_to_index(line, ToPango(point.x - m_lines.at(number).left), &byte, &trailing);
    const char* text = pango_layout_get_text(m_layout);
    return static_cast<int>(g_utf8_offset_to_pointer(text + byte, trailing) - text);
}

}  // namespace engine
