/*
 * Turns letters into pictures in the atlas and remembers where each one lies. A request first
 * compares the atlas version and drops lost pictures, then looks for the same font, glyph, scale,
 * outline and use, and draws with Cairo only when nothing usable is found. Every entry of the map
 * owns one reference to its font, taken when the entry is made and given back when it is erased or
 * the painter dies.
 */
#include "engine/draw/text/text_painter.h"

#include <filesystem>
#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>

#include "engine/app/engine.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/draw/drawing.h"
#include "engine/draw/pictures/pixels.h"
#include "engine/draw/text/font.h"

namespace engine {

// The fonts that are installed, and those that a player's copy of the game brings along.
static PangoFontMap* FindFonts(const std::string& assetFolder) {
    const std::string folder = assetFolder + "/Fonts/Files";
    // The folder must be added before the font map is created below, so that the map finds these
    // fonts too.
    if (std::filesystem::is_directory(folder)) FcConfigAppFontAddDir(nullptr, reinterpret_cast<const FcChar8*>(folder.c_str()));
    return pango_cairo_font_map_new();
}

// The font as it was found, at the scale of what is drawn on.
static void SetFont(cairo_t* cairo, cairo_scaled_font_t* font) {
    // Only the font's own matrix is taken over, not the transformation it was scaled for, so the
    // scale already set on the context stays in force.
    cairo_matrix_t size;
    cairo_scaled_font_get_font_matrix(font, &size);
    const std::unique_ptr<cairo_font_options_t, decltype(&cairo_font_options_destroy)> options(cairo_font_options_create(),
                                                                                               &cairo_font_options_destroy);
    cairo_scaled_font_get_font_options(font, options.get());
    cairo_set_font_face(cairo, cairo_scaled_font_get_font_face(font));
    cairo_set_font_matrix(cairo, &size);
    cairo_set_font_options(cairo, options.get());
}

TextPainter::TextPainter(Drawing& drawing)
    : m_drawing(drawing),
      m_fonts(FindFonts(drawing.GetEngine().Options().assetFolder)),
      m_context(pango_font_map_create_context(m_fonts)),
      m_usualFont(std::make_shared<Font>()) {
    // Letters keep their true widths, so that a text is laid out alike at every size.
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    // Pango copies the options, so they can be destroyed right after.
    pango_cairo_context_set_font_options(m_context, options);
    cairo_font_options_destroy(options);
    pango_context_set_round_glyph_positions(m_context, FALSE);
}

TextPainter::~TextPainter() {
    for (const auto& [key, picture] : m_glyphs) g_object_unref(key.font);
    g_object_unref(m_context);
    g_object_unref(m_fonts);
}

void TextPainter::CheckFamilies(const std::string& families) {
    // The whole list is the key, so a family that stands in two different lists is looked up once
    // for each.
    if (!m_checkedFamilies.insert(families).second) return;
    for (const std::string& family : Split(families, ',')) {
        if (!pango_font_map_get_family(m_fonts, family.c_str())) {
            WriteLog(LogLevel::Warning, "The font \"" + family + "\" isn't installed; another one takes its place");
        }
    }
}

// The use is left out of the hash: keys that differ only in it share a hash and are told apart by
// the comparison.
std::size_t TextPainter::KeyHash::operator()(const Key& key) const {
    std::size_t hash = std::hash<const void*>()(key.font);
    for (const std::size_t part : {std::size_t{key.glyph}, std::hash<float>()(key.scale), std::hash<float>()(key.outline)}) {
        hash = (hash ^ part) * 0x9E3779B97F4A7C15u;
    }
    return hash ^ hash >> 32;
}

// The returned reference points into the map. Use it before the next call, which may erase or
// overwrite the entry.
const GlyphPicture& TextPainter::Get(PangoFont* font, std::uint32_t glyph, float scale, float outline, PictureUse use) {
    Atlas& atlas = m_drawing.GetAtlas();
    if (atlas.Version() != m_atlasVersion) ForgetLost();
    const Key key{font, glyph, scale, outline, use};
    const auto known = m_glyphs.find(key);
    if (known != m_glyphs.end() && atlas.Keep(known->second.picture)) return known->second;
    const GlyphPicture drawn = Draw(key);
    // The entry already owns its reference to the font, so only the picture is replaced; a new
    // entry takes one below.
    if (known != m_glyphs.end()) return known->second = drawn;
    g_object_ref(font);
    return m_glyphs.emplace(key, drawn).first->second;
}

void TextPainter::ForgetLost() {
    Atlas& atlas = m_drawing.GetAtlas();
    m_atlasVersion = atlas.Version();
    std::erase_if(m_glyphs, [&](const auto& entry) {
        if (atlas.Has(entry.second.picture)) return false;
        // The font may vanish here while its key is still in the map. That does no harm, as hash
        // and comparison use only its address.
        g_object_unref(entry.first.font);
        return true;
    });
}

GlyphPicture TextPainter::Draw(const Key& key) {
    PangoRectangle ink;
    pango_font_get_glyph_extents(key.font, key.glyph, &ink, nullptr);
    // Pango's y runs down from the base line. With scale 1 and outline 2 the margin is 3, so ink
    // from -20 to 0 pixels gives top -23, bottom 3 and a height of 26.
    const float toPixels = key.scale / PANGO_SCALE, margin = key.outline + 1;
    const float left = std::floor(static_cast<float>(ink.x) * toPixels - margin);
    const float top = std::floor(static_cast<float>(ink.y) * toPixels - margin);
    const float right = std::ceil(static_cast<float>(ink.x + ink.width) * toPixels + margin);
    const float bottom = std::ceil(static_cast<float>(ink.y + ink.height) * toPixels + margin);
    const glm::ivec2 pixels = glm::clamp(glm::ivec2(right - left, bottom - top), 1, 2000);

    // The function below captures copies and its own reference to the scaled font, so it depends
    // on neither the key nor the Pango font.
    const std::shared_ptr<cairo_scaled_font_t> font(
        cairo_scaled_font_reference(pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(key.font))), &cairo_scaled_font_destroy);
    const auto draw = [=, number = key.glyph, scale = key.scale, outline = key.outline] {
        const cairo_glyph_t glyph{number, 0, 0};
        cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, pixels.x, pixels.y);
        cairo_t* cairo = cairo_create(surface);
        // Moving comes before scaling because left and top are in pixels, not in units of the
        // font.
        cairo_translate(cairo, -left, -top);
        cairo_scale(cairo, scale, scale);
        SetFont(cairo, font.get());
        cairo_set_source_rgb(cairo, 1, 1, 1);
        if (outline > 0) {
            cairo_glyph_path(cairo, &glyph, 1);
            cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
            // Half of a stroke falls inside the letter, and the width is measured before scaling:
            // outline 3 at scale 2 gives width 3, thus 6 pixels, 3 of them outside.
            cairo_set_line_width(cairo, 2.0 * outline / scale);
            cairo_fill_preserve(cairo);
            cairo_stroke(cairo);
        } else {
            cairo_show_glyphs(cairo, &glyph, 1);
        }
        cairo_destroy(cairo);
        Pixels drawn = FromCairo(surface);
        cairo_surface_destroy(surface);
        return drawn;
    };
    // Turns y up again: top -23 and height 26 put the lower edge at -3, three pixels below the
    // base line.
    return {m_drawing.GetAtlas().Add(pixels, draw, key.use), {left, -top - static_cast<float>(pixels.y)}};
}

}  // namespace engine
