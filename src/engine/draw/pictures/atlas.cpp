#include "engine/draw/pictures/atlas.h"

#include <epoxy/gl.h>

#include "engine/app/quality.h"
#include "engine/draw/graphics_thread.h"
#include "engine/draw/multisample_sheet.h"
#include "engine/draw/pictures/shape.h"

namespace engine {

namespace {

// The size of a page in pixels. Pages are small because allocating a large one takes longer than a frame lasts.
constexpr int k_pageSize = 512;
// How many smaller sizes (mipmaps) pictures in perspective have, each half as wide as the one before. The pictures lie on a grid
// and apart, so that neighbours don't mix even in the smallest size.
constexpr int k_halvings = 3;
constexpr int k_grid = 1 << k_halvings;
constexpr int k_perspectivePageSize = 1024;
constexpr float k_samplesAtSlant = 4;

// Whether the picture has a page to itself.
bool IsAlone(int width, int height) { return width * height > k_pageSize * k_pageSize / 4 || std::max(width, height) > k_pageSize - 2; }

// Cuts `part` out of the picture and repeats its outermost pixels all round: when a picture is enlarged, its edge mixes with what
// lies beside it.
Pixels Framed(const Pixels& pixels, const PixelPart& part, int frame, glm::ivec2 size) {
    Pixels framed(size.x, size.y);
    const int width = part.right - part.left;
    auto to = framed.data.begin();
    for (int y = 0; y < size.y; ++y) {
        const int from = std::clamp(part.top + y - frame, part.top, part.bottom - 1);
        const auto row = pixels.data.begin() + std::ptrdiff_t{from} * pixels.width + part.left;
        to = std::fill_n(to, frame, *row);
        to = std::copy_n(row, width, to);
        to = std::fill_n(to, size.x - frame - width, row[width - 1]);
    }
    return framed;
}

Pixels Halved(const Pixels& pixels) {
    const auto mean = [](std::uint32_t a, std::uint32_t b) { return (a | b) - ((a ^ b) >> 1 & 0x7F7F7F7F); };
    Pixels half(pixels.width / 2, pixels.height / 2);
    auto to = half.data.begin();
    for (int y = 0; y < half.height; ++y) {
        const auto upper = pixels.data.begin() + std::ptrdiff_t{2 * y} * pixels.width, lower = upper + pixels.width;
        for (int x = 0; x < 2 * half.width; x += 2) *to++ = mean(mean(upper[x], upper[x + 1]), mean(lower[x], lower[x + 1]));
    }
    return half;
}

// Uploads the picture and its smaller sizes to the texture. Called on the graphics thread.
void Fill(unsigned texture, glm::ivec2 place, Pixels level, int halvings) {
    glBindTexture(GL_TEXTURE_2D, texture);
    for (int i = 0; i <= halvings; ++i) {
        if (i > 0) level = Halved(level);
        glTexSubImage2D(GL_TEXTURE_2D, i, place.x >> i, place.y >> i, level.width, level.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        level.data.data());
    }
}

}  // namespace

Atlas::Atlas(GraphicsThread& graphics, const Quality& quality) : m_graphics(graphics), m_quality(quality) {
    const auto white = [] {
        Pixels pixel(1, 1);
        pixel.data = {0xFFFFFFFF};
        return pixel;
    };
    Paint({AddPage({1, 1}), 0, 0}, white);
    *m_pages[k_whitePage].isOpaque = true;
}

Atlas::~Atlas() {
    for (const Page& page : m_pages) Delete(page);
}

// Has a painter thread draw the picture while the game goes on; only the graphics thread waits for the result.
void Atlas::Paint(const Place& place, std::function<Pixels()> draw, int halvings) {
    const auto drawn = m_painters[m_nextPainter++ % m_painters.size()].Start(std::move(draw));
    m_graphics.Post([=, texture = Texture(place.page)] { Fill(texture, {place.x, place.y}, drawn.get(), halvings); });
}

void Atlas::Delete(const Page& page) {
    m_graphics.Post([texture = page.texture] { glDeleteTextures(1, &texture); });
}

bool Atlas::Keep(const AtlasPicture& picture) {
    if (!Has(picture)) return false;
    m_pages[static_cast<std::size_t>(picture.page)].lastUse = m_frame;
    return true;
}

std::optional<AtlasPicture> Atlas::FindNamed(const std::string& name) {
    const auto found = m_named.find(name);
    return found != m_named.end() && Keep(found->second) ? std::optional(found->second) : std::nullopt;
}

void Atlas::Keep(const Shape& shape) {
    for (const Shape::Part& part : shape.parts) m_pages[static_cast<std::size_t>(part.page)].lastUse = m_frame;
}

AtlasPicture Atlas::Add(glm::ivec2 whole, std::function<Pixels()> draw, PictureUse use, const std::optional<PixelPart>& visible) {
    if (use != PictureUse::OnScreen) return AddWithSmallerSizes(whole, std::move(draw), use);
    const PixelPart part = visible.value_or(PixelPart{0, 0, whole.x, whole.y});
    const glm::ivec2 size = glm::min(glm::ivec2(part.right - part.left, part.bottom - part.top), k_largestPicture);
    const bool isAlone = IsAlone(size.x, size.y);
    const int frame = isAlone ? 0 : 1;
    const Place place = isAlone ? Place{AddPage(size), 0, 0} : FindPlace(size.x + 2, size.y + 2, use);
    Page& page = m_pages[static_cast<std::size_t>(place.page)];
    page.lastUse = m_frame;
    Paint(place, [=, draw = std::move(draw), isOpaque = isAlone ? page.isOpaque : nullptr] {
        Pixels drawn = Framed(draw(), {part.left, part.top, part.left + size.x, part.top + size.y}, frame, size + 2 * frame);
        if (isOpaque) *isOpaque = std::ranges::all_of(drawn.data, [](std::uint32_t pixel) { return pixel >> 24 == 0xFF; });
        return drawn;
    });

    AtlasPicture picture;
    picture.page = place.page;
    picture.pageVersion = page.version;
    picture.min = glm::vec2(place.x + frame, place.y + frame) / glm::vec2(page.size);
    picture.max = picture.min + glm::vec2(size) / glm::vec2(page.size);
    picture.whole = whole;
    picture.cutMin = glm::vec2(part.left, whole.y - part.top - size.y) / glm::vec2(whole);
    picture.cutMax = glm::vec2(part.left + size.x, whole.y - part.top) / glm::vec2(whole);
    return picture;
}

AtlasPicture Atlas::AddWithSmallerSizes(glm::ivec2 whole, std::function<Pixels()> draw, PictureUse use) {
    const bool repeats = use == PictureUse::Repeated;
    const bool isAlone = repeats || std::max(whole.x, whole.y) > k_perspectivePageSize / 2;
    const int frame = isAlone ? 0 : k_grid;
    const glm::ivec2 size = (whole + 2 * frame + k_grid - 1) / k_grid * k_grid;
    const Place place = isAlone ? Place{AddPage(size, use), 0, 0} : FindPlace(size.x, size.y, use);
    Page& page = m_pages[static_cast<std::size_t>(place.page)];
    page.lastUse = m_frame;
    const auto fit = [=, draw = std::move(draw)] {
        return isAlone ? Resize(draw(), size.x, size.y) : Framed(draw(), {0, 0, whole.x, whole.y}, frame, size);
    };
    Paint(place, fit, k_halvings);
    const glm::vec2 min = glm::vec2(place.x + frame, place.y + frame) / glm::vec2(page.size);
    const glm::vec2 max = isAlone ? glm::vec2(1) : min + glm::vec2(whole) / glm::vec2(page.size);
    return {.min = min, .max = max, .page = place.page, .pageVersion = page.version, .whole = whole, .repeats = repeats};
}

Atlas::Place Atlas::FindPlace(int width, int height, PictureUse use) {
    for (std::size_t i = m_pages.size(); i-- > 0;) {  // from the last page on, as it has room most often
        if (m_pages[i].use != use) continue;
        if (const auto place = Take(m_pages[i], width, height)) return {static_cast<int>(i), place->x, place->y};
    }
    const int size = use == PictureUse::OnScreen ? k_pageSize : k_perspectivePageSize;
    const int page = AddPage({size, size}, use);
    m_pages[static_cast<std::size_t>(page)].free = {{0, 0, size, size}};
    const auto place = Take(m_pages[static_cast<std::size_t>(page)], width, height);
    return {page, place->x, place->y};
}

// Takes the free rectangle that the picture fills best, and adds the two that are left of it to the free ones.
std::optional<glm::ivec2> Atlas::Take(Page& page, int width, int height) {
    auto best = page.free.end();
    int leastRest = std::numeric_limits<int>::max();
    for (auto free = page.free.begin(); free != page.free.end(); ++free) {
        const int rest = std::min(free->width - width, free->height - height);
        if (free->width < width || free->height < height || rest >= leastRest) continue;
        best = free;
        leastRest = rest;
    }
    if (best == page.free.end()) return {};
    const Free taken = *best;
    *best = page.free.back();
    page.free.pop_back();
    const int right = taken.width - width, below = taken.height - height;
    const bool isWide = right > below;  // the larger rest stays whole
    if (right > 0) page.free.push_back({taken.x + width, taken.y, right, isWide ? taken.height : height});
    if (below > 0) page.free.push_back({taken.x, taken.y + height, isWide ? width : taken.width, below});
    return glm::ivec2(taken.x, taken.y);
}

int Atlas::AddPage(glm::ivec2 size, PictureUse use) {
    m_pixels += size.x * size.y;
    if (m_pixels > k_mostPixels) ForgetOldPages();
    auto page = std::find_if(m_pages.begin(), m_pages.end(), [](const Page& gone) { return gone.texture == 0; });
    if (page == m_pages.end()) page = m_pages.insert(page, {.version = m_version});
    page->size = size;
    page->use = use;
    page->isOpaque = std::make_shared<std::atomic<bool>>(false);
    const bool isHalved = use != PictureUse::OnScreen;
    const bool isSharpAtSlant = isHalved && m_quality.anisotropicFiltering == Quality::AnisotropicFiltering::ForceEnable;
    const int wrap = use == PictureUse::Repeated ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    // OpenGL ES lets the program choose a texture's name, so the game needn't wait for the graphics thread to get one.
    page->texture = static_cast<unsigned>(page - m_pages.begin()) + MultisampleSheet::k_texture + 1;
    m_graphics.Post([=, texture = page->texture] {
        glBindTexture(GL_TEXTURE_2D, texture);
        glTexStorage2D(GL_TEXTURE_2D, isHalved ? k_halvings + 1 : 1, GL_RGBA8, size.x, size.y);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, isHalved ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
        if (isSharpAtSlant && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
            glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, k_samplesAtSlant);
        }
    });
    return static_cast<int>(page - m_pages.begin());
}

// Deletes the pages that weren't shown for the longest time. Many go at once, because all shapes have to be made anew afterwards.
void Atlas::ForgetOldPages() {
    std::vector<Page*> old;
    for (std::size_t i = k_whitePage + 1; i < m_pages.size(); ++i) {
        if (m_pages[i].texture != 0 && m_pages[i].lastUse != m_frame) old.push_back(&m_pages[i]);
    }
    std::sort(old.begin(), old.end(), [](const Page* a, const Page* b) { return a->lastUse < b->lastUse; });
    ++m_version;
    for (Page* page : old) {
        if (m_pixels <= k_mostPixels / 4 * 3) break;
        m_pixels -= page->size.x * page->size.y;
        Delete(*page);
        *page = {.version = m_version};
    }
    std::erase_if(m_named, [this](const auto& named) { return !Has(named.second); });
}

}  // namespace engine
