#include "engine/draw/pictures/sprite.h"

#include <cstdlib>
#include <fmt/format.h>
#include <librsvg/rsvg.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/draw/drawing.h"
#include "engine/draw/pictures/picture_cache.h"
#include "engine/draw/pictures/pixels.h"

namespace engine {

namespace {

// The drawing's first tag, without its ">".
std::string_view RootOf(std::string_view svg) {
    const auto start = svg.find("<svg");
    return start == svg.npos ? std::string_view() : svg.substr(start, svg.find('>', start) - start);
}

// An attribute of the drawing's root element; empty without it. Asking the library would mean reading the whole drawing.
std::string RootAttribute(std::string_view svg, std::string_view name) {
    const std::string_view root = RootOf(svg);
    for (auto place = root.find(name); place != root.npos; place = root.find(name, place + 1)) {
        const auto equals = place + name.size();
        const bool isWhole = std::isspace(static_cast<unsigned char>(root[place - 1])) && equals + 1 < root.size() && root[equals] == '=';
        if (!isWhole) continue;
        const char quote = root[equals + 1];
        const auto end = root.find(quote, equals + 2);
        if (end != root.npos) return std::string(root.substr(equals + 2, end - equals - 2));
    }
    return {};
}

// Reads up to `count` numbers from the text, and returns how many it has found.
int ReadNumbers(const std::string& text, float* numbers, int count) {
    const char* place = text.c_str();
    int found = 0;
    while (found < count) {
        while (*place == ' ' || *place == ',') ++place;
        char* end = nullptr;
        const float number = std::strtof(place, &end);
        if (end == place) break;
        numbers[found++] = number;
        place = end;
    }
    return found;
}

// Reads a length and converts it to pixels, whichever unit the drawing program has written.
float ReadLength(const std::string& text) {
    constexpr std::pair<const char*, float> k_units[] = {{"mm", 96 / 25.4f}, {"cm", 96 / 2.54f}, {"in", 96}, {"pt", 96 / 72.f}, {"pc", 16}};
    float length = 0;
    ReadNumbers(text, &length, 1);
    for (const auto& [unit, pixels] : k_units) {
        if (text.ends_with(unit)) return length * pixels;
    }
    return length;
}

glm::vec2 SizeOf(std::string_view svg) {
    const glm::vec2 size(ReadLength(RootAttribute(svg, "width")), ReadLength(RootAttribute(svg, "height")));
    const bool isRelative = RootAttribute(svg, "width").ends_with('%');
    if (size.x > 0 && size.y > 0 && !isRelative) return size;
    float box[4] = {0, 0, 0, 0};
    ReadNumbers(RootAttribute(svg, "viewBox"), box, 4);
    return {box[2], box[3]};
}

Pixels DrawPlaceholder(int width, int height) {
    Pixels pixels(width, height);
    const int tile = std::max(std::min(width, height) / 4, 1);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            pixels.data[static_cast<std::size_t>(y * width + x)] = (x / tile + y / tile) % 2 ? 0xFFFF00FF : 0xFF301030;
        }
    }
    return pixels;
}

// Draws the SVG over the whole picture, stretched a little where whole pixels don't have quite its proportions: pictures that meet
// must leave no gap.
Pixels DrawSvg(const std::string& svg, int width, int height) {
    GError* problem = nullptr;
    const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &problem), &g_object_unref);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    if (drawing) {
        cairo_t* cairo = cairo_create(surface);
        const glm::dvec2 own = SizeOf(svg);
        cairo_scale(cairo, width / own.x, height / own.y);
        const RsvgRectangle all{0, 0, own.x, own.y};
        rsvg_handle_render_document(drawing.get(), cairo, &all, &problem);
        cairo_destroy(cairo);
    }
    Pixels pixels = FromCairo(surface);
    cairo_surface_destroy(surface);
    if (!problem) return pixels;
    const std::string text(Trim(problem->message));
    g_error_free(problem);
    throw Error(text);
}

// A part of a picture in the atlas; corner and size are shares of the whole picture.
AtlasPicture PartOfPicture(const AtlasPicture& picture, glm::vec2 corner, glm::vec2 size) {
    const glm::vec2 low = glm::max(corner, picture.cutMin);
    const glm::vec2 high = glm::min(corner + size, picture.cutMax);
    AtlasPicture part = picture;
    part.min = picture.At({low.x, high.y});
    part.max = picture.At({high.x, low.y});
    part.cutMin = (low - corner) / size;
    part.cutMax = (high - corner) / size;
    part.whole = glm::round(glm::vec2(picture.whole) * size);
    return part;
}

}  // namespace

struct Sprite::Source {
    std::string file;  // empty when the picture was made at run time
    bool isSvg = false;
    std::string key;
    Pixels pixels;  // the picture when it was made at run time
    std::atomic<bool> isBroken = false;

    Pixels Draw(glm::ivec2 size) const {
        if (isSvg) return DrawSvg(file, size.x, size.y);
        const auto read = file.empty() ? std::nullopt : ReadPng(file);
        if (!read && !file.empty()) throw Error("the picture is damaged");
        const Pixels& whole = read ? *read : pixels;
        return size == glm::ivec2(whole.width, whole.height) ? whole : Resize(whole, size.x, size.y);
    }

    // Draws the picture, or takes it from the cache. Called on any thread.
    Pixels Draw(PictureCache& cache, glm::ivec2 size, const std::string& path) {
        if (file.empty()) return Draw(size);
        if (auto kept = cache.Find(key, size)) return std::move(*kept);
        try {
            Pixels drawn = Draw(size);
            cache.Keep(key, drawn);
            return drawn;
        } catch (const Error& error) {
            if (!isBroken.exchange(true)) WriteLog(LogLevel::Error, "The picture " + path + " can't be shown: " + error.what());
            return DrawPlaceholder(size.x, size.y);
        }
    }
};

Sprite::Sprite(Drawing& drawing, std::string bytes, bool isSvg) : m_drawing(drawing), m_source(std::make_shared<Source>()) {
    if (isSvg) {
        m_size = SizeOf(bytes);
        if (m_size.x <= 0 || m_size.y <= 0) throw Error("The drawing has no width and height");
        if (bytes.rfind("</svg") == bytes.npos && !RootOf(bytes).ends_with('/')) throw Error("The drawing's end is missing");
        ReadNumbers(RootAttribute(bytes, "data-border"), &m_border[0], 4);
        ReadNumbers(RootAttribute(bytes, "data-pivot"), &m_pivot[0], 2);
        ReadNumbers(RootAttribute(bytes, "data-pixels-per-unit"), &m_pixelsPerUnit, 1);
        ReadNumbers(RootAttribute(bytes, "data-largest"), &m_largest, 1);
    } else {
        const auto size = PngSize(bytes);
        if (!size) throw Error("This is no PNG picture");
        m_size = *size;
        m_largest = std::min(m_largest, std::max(m_size.x, m_size.y));
    }
    m_source->isSvg = isSvg;
    m_source->key = PictureCache::Key(bytes);
    m_source->file = std::move(bytes);
}

Sprite::Sprite(Drawing& drawing, Pixels pixels) : m_drawing(drawing), m_source(std::make_shared<Source>()) {
    m_size = {pixels.width, pixels.height};
    m_largest = std::min(m_largest, std::max(m_size.x, m_size.y));
    m_source->pixels = std::move(pixels);
}

Sprite::Sprite(std::shared_ptr<const Sprite> whole, glm::vec2 corner, glm::vec2 size)
    : m_drawing(whole->m_drawing), m_whole(std::move(whole)), m_corner(corner), m_size(size) {}

Sprite::~Sprite() = default;

std::shared_ptr<Sprite> Sprite::WithBorder(std::shared_ptr<const Sprite> whole, glm::vec4 border) {
    const std::shared_ptr<Sprite> sprite = CutOut(std::move(whole), {0, 0}, {0, 0});
    sprite->m_border = border;
    return sprite;
}

std::shared_ptr<Sprite> Sprite::CutOut(std::shared_ptr<const Sprite> whole, glm::vec2 corner, glm::vec2 size) {
    if (!whole) throw Error("There is no picture to make a sprite of");
    const glm::vec2 all = whole->Size();
    const glm::vec2 low = glm::max(corner, glm::vec2(0));
    const glm::vec2 high = glm::min(corner + size, all);
    if (low.x >= high.x || low.y >= high.y) return std::shared_ptr<Sprite>(new Sprite(std::move(whole), {0, 0}, all));
    return std::shared_ptr<Sprite>(new Sprite(std::move(whole), low, high - low));
}

std::shared_ptr<Sprite> Sprite::Placeholder(Drawing& drawing) { return std::make_shared<Sprite>(drawing, DrawPlaceholder(64, 64)); }

Pixels Sprite::Draw(glm::ivec2 size) const { return m_whole ? m_whole->Draw(size) : m_source->Draw(size); }

AtlasPicture Sprite::AddTo(Atlas& atlas, glm::ivec2 size, PictureUse use) const {
    PictureCache& cache = m_drawing.GetPictureCache();
    const auto draw = [source = m_source, &cache, size, path = Path()] { return source->Draw(cache, size, path); };
    if (m_source->file.empty()) return atlas.Add(size, draw, use);
    const std::string name = fmt::format("{} {}x{} {}", m_source->key, size.x, size.y, static_cast<int>(use));
    if (const auto known = atlas.FindNamed(name)) return *known;
    const AtlasPicture picture = atlas.Add(size, draw, use, cache.FindVisiblePart(m_source->key, size));
    atlas.Name(name, picture);
    return picture;
}

AtlasPicture Sprite::At(float scale) const {
    if (m_whole) return PartOfPicture(m_whole->At(scale), m_corner / m_whole->Size(), m_size / m_whole->Size());
    Atlas& atlas = m_drawing.GetAtlas();
    scale = std::min(scale, m_largest / std::max(m_size.x, m_size.y));
    scale = std::ldexp(scale, -m_drawing.PictureHalvings());
    const glm::ivec2 size = glm::max(glm::ivec2(glm::round(m_size * scale)), glm::ivec2(1));
    std::erase_if(m_drawn, [&](const AtlasPicture& picture) { return !atlas.Keep(picture); });
    for (const AtlasPicture& picture : m_drawn) {
        if (picture.whole == size) return picture;
    }
    return m_drawn.emplace_back(AddTo(atlas, size));
}

AtlasPicture Sprite::AsAuthored(PictureUse use) const {
    if (m_whole) return PartOfPicture(m_whole->AsAuthored(), m_corner / m_whole->Size(), m_size / m_whole->Size());
    Atlas& atlas = m_drawing.GetAtlas();
    AtlasPicture& picture = use == PictureUse::Repeated ? m_repeated : m_inPerspective;
    if (atlas.Keep(picture)) return picture;
    const float scale = std::min(m_largest / std::max(m_size.x, m_size.y), 1.f);
    return picture = AddTo(atlas, glm::max(glm::ivec2(glm::round(m_size * scale)), glm::ivec2(1)), use);
}

}  // namespace engine
