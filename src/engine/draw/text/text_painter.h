#pragma once

#include <glm/vec2.hpp>
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "engine/draw/pictures/atlas.h"

typedef struct _PangoContext PangoContext;
typedef struct _PangoFont PangoFont;
typedef struct _PangoFontMap PangoFontMap;

namespace engine {

class Drawing;
class Font;

// A letter in the atlas; its picture's lower left corner lies at the offset from the pen, in pixels, y up.
struct GlyphPicture {
    AtlasPicture picture;
    glm::vec2 offset{0};
};

// The installed fonts, and their letters as they were drawn for the screen.
class TextPainter {
public:
    explicit TextPainter(Drawing& drawing);
    TextPainter(const TextPainter&) = delete;
    TextPainter& operator=(const TextPainter&) = delete;
    ~TextPainter();

    PangoContext* Context() const { return m_context; }
    // The font of texts that name none.
    const Font& UsualFont() const { return *m_usualFont; }
    void SetUsualFont(std::shared_ptr<const Font> font) { m_usualFont = std::move(font); }
    // Checks a font's families, with commas between them. One that isn't installed is logged once; other fonts take its place.
    void CheckFamilies(const std::string& families);

    // The picture of a letter. `scale` enlarges the font; the outline is its width on each side in pixels, or 0 for the letter itself.
    const GlyphPicture& Get(PangoFont* font, std::uint32_t glyph, float scale, float outline, PictureUse use = PictureUse::OnScreen);

private:
    struct Key {
        PangoFont* font;
        std::uint32_t glyph;
        float scale;
        float outline;
        PictureUse use;

        friend bool operator==(const Key&, const Key&) = default;
    };
    struct KeyHash {
        std::size_t operator()(const Key& key) const;
    };

    GlyphPicture Draw(const Key& key);
    void ForgetLost();

    Drawing& m_drawing;
    PangoFontMap* m_fonts;
    PangoContext* m_context;
    std::shared_ptr<const Font> m_usualFont;
    std::unordered_map<Key, GlyphPicture, KeyHash> m_glyphs;  // each key holds a reference to its font
    std::uint32_t m_atlasVersion = 0;
    std::unordered_set<std::string> m_checkedFamilies;
};

}  // namespace engine
