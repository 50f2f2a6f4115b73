#include "engine/draw/atlas.h"

#include <epoxy/gl.h>

#include "engine/draw/pixels.h"
#include "engine/draw/shape.h"

namespace engine {

namespace {

// Pages are small, for the memory of a large one takes longer to get than a frame lasts.
constexpr int k_pageSize = 512;

// Whether the picture has a page to itself.
bool IsAlone(int width, int height) { return width * height > k_pageSize * k_pageSize / 4 || std::max(width, height) > k_pageSize - 2; }

struct Cut {
    int left, top, right, bottom;
};

// The part that isn't clear, with one clear pixel round it where there is one, so that its edge stays soft. Looks only as
// far as the edges reach.
Cut FindCut(const Pixels& pixels) {
    const auto row = [&](int y) { return pixels.data.data() + std::ptrdiff_t{y} * pixels.width; };
    const auto isClear = [&](int y) { return std::all_of(row(y), row(y) + pixels.width, [](std::uint32_t pixel) { return pixel == 0; }); };
    Cut cut{pixels.width, 0, 0, pixels.height};
    while (cut.top < pixels.height && isClear(cut.top)) ++cut.top;
    if (cut.top == pixels.height) return {0, 0, 1, 1};
    while (isClear(cut.bottom - 1)) --cut.bottom;
    for (int y = cut.top; y < cut.bottom; ++y) {
        const std::uint32_t* pixel = row(y);
        for (int x = 0; x < cut.left; ++x) {
            if (pixel[x] != 0) cut.left = x;
        }
        for (int x = pixels.width - 1; x >= cut.right; --x) {
            if (pixel[x] != 0) cut.right = x + 1;
        }
    }
    return {std::max(cut.left - 1, 0), std::max(cut.top - 1, 0), std::min(cut.right + 1, pixels.width),
            std::min(cut.bottom + 1, pixels.height)};
}

}  // namespace

Atlas::Atlas() {
    const int page = AddPage({1, 1});
    const std::uint32_t white = 0xFFFFFFFF;
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    m_pages[static_cast<std::size_t>(page)].isOpaque = true;
}

Atlas::~Atlas() {
    for (const Page& page : m_pages) glDeleteTextures(1, &page.texture);
}

bool Atlas::Keep(const AtlasPicture& picture) {
    if (!Has(picture)) return false;
    m_pages[static_cast<std::size_t>(picture.page)].lastUse = m_frame;
    return true;
}

void Atlas::Keep(const Shape& shape) {
    for (const Shape::Part& part : shape.parts) m_pages[static_cast<std::size_t>(part.page)].lastUse = m_frame;
}

AtlasPicture Atlas::Add(const Pixels& pixels) {
    const Cut cut = FindCut(pixels);
    const int width = std::min(cut.right - cut.left, k_largestPicture);
    const int height = std::min(cut.bottom - cut.top, k_largestPicture);

    const bool isAlone = IsAlone(width, height);
    const int frame = isAlone ? 0 : 1;
    const Place place = isAlone ? Place{AddPage({width, height}), 0, 0} : FindPlace(width + 2, height + 2);
    Page& page = m_pages[static_cast<std::size_t>(place.page)];
    page.lastUse = m_frame;
    glBindTexture(GL_TEXTURE_2D, page.texture);
    const auto first = pixels.data.begin() + std::ptrdiff_t{cut.top} * pixels.width + cut.left;
    if (isAlone) {
        glPixelStorei(GL_UNPACK_ROW_LENGTH, pixels.width);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, &*first);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
        page.isOpaque = std::all_of(pixels.data.begin(), pixels.data.end(), [](std::uint32_t pixel) { return pixel >> 24 == 0xFF; });
    } else {
        // Its outermost pixels are repeated round it: what is drawn enlarged mixes neighbours.
        m_framed.resize(static_cast<std::size_t>((width + 2) * (height + 2)));
        auto to = m_framed.begin();
        for (int y = -1; y <= height; ++y) {
            const auto row = first + std::ptrdiff_t{std::clamp(y, 0, height - 1)} * pixels.width;
            *to++ = *row;
            to = std::copy(row, row + width, to);
            *to++ = row[width - 1];
        }
        glTexSubImage2D(GL_TEXTURE_2D, 0, place.x, place.y, width + 2, height + 2, GL_RGBA, GL_UNSIGNED_BYTE, m_framed.data());
    }

    AtlasPicture picture;
    picture.page = place.page;
    picture.pageVersion = page.version;
    picture.min = glm::vec2(place.x + frame, place.y + frame) / glm::vec2(page.size);
    picture.max = picture.min + glm::vec2(width, height) / glm::vec2(page.size);
    picture.whole = {pixels.width, pixels.height};
    const glm::vec2 whole(picture.whole);
    picture.cutMin = glm::vec2(cut.left, pixels.height - cut.top - height) / whole;
    picture.cutMax = glm::vec2(cut.left + width, pixels.height - cut.top) / whole;
    return picture;
}

Atlas::Place Atlas::FindPlace(int width, int height) {
    for (std::size_t i = 0; i < m_pages.size(); ++i) {
        if (const auto place = Take(m_pages[i], width, height)) return {static_cast<int>(i), place->x, place->y};
    }
    const int page = AddPage({k_pageSize, k_pageSize});
    m_pages[static_cast<std::size_t>(page)].free = {{0, 0, k_pageSize, k_pageSize}};
    const auto place = Take(m_pages[static_cast<std::size_t>(page)], width, height);
    return {page, place->x, place->y};
}

// Takes the free rectangle that it fills best, and frees the two that are left of it.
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

int Atlas::AddPage(glm::ivec2 size) {
    m_pixels += size.x * size.y;
    if (m_pixels > k_mostPixels) ForgetOldPages();
    auto page = std::find_if(m_pages.begin(), m_pages.end(), [](const Page& gone) { return gone.texture == 0; });
    if (page == m_pages.end()) page = m_pages.insert(page, {.version = m_version});
    page->size = size;
    glGenTextures(1, &page->texture);
    glBindTexture(GL_TEXTURE_2D, page->texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, size.x, size.y);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return static_cast<int>(page - m_pages.begin());
}

// A good part at once, for afterwards all shapes are made anew.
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
        glDeleteTextures(1, &page->texture);
        *page = {.version = m_version};
    }
}

}  // namespace engine
