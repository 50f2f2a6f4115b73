#include "engine/draw/atlas.h"

#include <bit>
#include <epoxy/gl.h>

#include "engine/base/log.h"
#include "engine/draw/pixels.h"

namespace engine {

namespace {

struct Cut {
    int left, top, right, bottom;
};

// The part that isn't clear, with one clear pixel round it where there is one, so that its edge stays soft.
Cut FindCut(const Pixels& pixels) {
    Cut cut{pixels.width, pixels.height, 0, 0};
    const std::uint32_t* pixel = pixels.data.data();
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x, ++pixel) {
            if (*pixel == 0) continue;
            cut.left = std::min(cut.left, x);
            cut.right = std::max(cut.right, x + 1);
            cut.top = std::min(cut.top, y);
            cut.bottom = y + 1;
        }
    }
    if (cut.right == 0) return {0, 0, 1, 1};
    return {std::max(cut.left - 1, 0), std::max(cut.top - 1, 0), std::min(cut.right + 1, pixels.width),
            std::min(cut.bottom + 1, pixels.height)};
}

}  // namespace

int Atlas::PageSizeFor(glm::ivec2 window) {
    const auto longest = static_cast<unsigned>(std::max(window.x, window.y) + 2);
    return std::clamp(static_cast<int>(std::bit_ceil(longest)), k_smallestPage, k_largestPage);
}

Atlas::Atlas(glm::ivec2 window) : m_pageSize(PageSizeFor(window)) { AddPage(); }

Atlas::~Atlas() { glDeleteTextures(1, &m_texture); }

void Atlas::FitWindow(glm::ivec2 size) {
    const int needed = PageSizeFor(size);
    if (needed <= m_pageSize) return;
    m_pageSize = needed;
    glDeleteTextures(1, &m_texture);
    m_texture = 0;
    m_pages.clear();
    ++m_version;
    AddPage();
}

void Atlas::BeginFrame() {
    for (std::size_t i = 0; i < m_pages.size(); ++i) {
        if (m_touched >> i & 1) m_pages[i].lastUse = m_frame;
    }
    m_touched = 0;
    ++m_frame;
}

bool Atlas::Keep(const AtlasPicture& picture) {
    if (!Has(picture)) return false;
    Touch(1u << picture.page);
    return true;
}

const AtlasPicture& Atlas::White() {
    if (!Keep(m_white)) {
        Pixels white(4, 4);
        std::fill(white.data.begin(), white.data.end(), 0xFFFFFFFF);
        m_white = Add(white);
        // Only its middle, so that nothing bleeds in when it is stretched.
        const glm::vec2 middle = (m_white.min + m_white.max) * 0.5f;
        m_white.min = m_white.max = middle;
    }
    return m_white;
}

AtlasPicture Atlas::Add(const Pixels& pixels) {
    const Cut cut = FindCut(pixels);
    const int width = std::min(cut.right - cut.left, LargestPicture());
    const int height = std::min(cut.bottom - cut.top, LargestPicture());

    std::optional<glm::ivec2> place;
    int number = 0;
    while (number < static_cast<int>(m_pages.size()) &&
           !(place = Place(m_pages[static_cast<std::size_t>(number)], width + 2, height + 2))) {
        ++number;
    }
    if (!place) {
        number = MakeRoom();
        place = Place(m_pages[static_cast<std::size_t>(number)], width + 2, height + 2);
    }
    glBindTexture(GL_TEXTURE_2D_ARRAY, m_texture);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, pixels.width);
    const auto copy = [&](int x, int y, int columns, int rows, int toX, int toY) {
        const std::uint32_t* from = pixels.data.data() + std::ptrdiff_t{cut.top + y} * pixels.width + cut.left + x;
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, place->x + toX, place->y + toY, number, columns, rows, 1, GL_RGBA, GL_UNSIGNED_BYTE, from);
    };
    copy(0, 0, width, height, 1, 1);
    // Its outermost pixels are repeated round it: what is drawn enlarged mixes neighbours.
    copy(0, 0, 1, height, 0, 1);
    copy(width - 1, 0, 1, height, width + 1, 1);
    copy(0, 0, width, 1, 1, 0);
    copy(0, height - 1, width, 1, 1, height + 1);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    Touch(1u << number);

    AtlasPicture picture;
    picture.page = number;
    picture.pageVersion = m_pages[static_cast<std::size_t>(number)].version;
    picture.min = glm::vec2(*place + 1) / static_cast<float>(m_pageSize);
    picture.max = glm::vec2(*place + 1 + glm::ivec2(width, height)) / static_cast<float>(m_pageSize);
    picture.whole = {pixels.width, pixels.height};
    const glm::vec2 whole(picture.whole);
    picture.cutMin = glm::vec2(cut.left, pixels.height - cut.top - height) / whole;
    picture.cutMax = glm::vec2(cut.left + width, pixels.height - cut.top) / whole;
    return picture;
}

// Takes the free rectangle that it fills best, and frees the two that are left of it.
std::optional<glm::ivec2> Atlas::Place(Page& page, int width, int height) {
    auto best = page.free.end();
    int leastRest = m_pageSize + 1;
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

Atlas::Page Atlas::EmptyPage(std::uint32_t version) const {
    return {.free = {{0, 0, m_pageSize, m_pageSize}}, .version = version, .lastUse = m_frame};
}

// An empty page: the one not shown for the longest time, or a new one.
int Atlas::MakeRoom() {
    if (static_cast<int>(m_pages.size()) >= MaxPages()) {
        int oldest = -1;
        for (int i = 0; i < static_cast<int>(m_pages.size()); ++i) {
            if (m_touched >> i & 1) continue;
            if (oldest < 0 || m_pages[static_cast<std::size_t>(i)].lastUse < m_pages[static_cast<std::size_t>(oldest)].lastUse) oldest = i;
        }
        if (oldest >= 0) {
            Page& page = m_pages[static_cast<std::size_t>(oldest)];
            page = EmptyPage(++m_version);
            return oldest;
        }
    }
    AddPage();
    return static_cast<int>(m_pages.size()) - 1;
}

void Atlas::AddPage() {
    const int count = static_cast<int>(m_pages.size());
    if (count >= 32) throw Error("One frame shows more pictures than fit into memory");
    unsigned larger = 0;
    glGenTextures(1, &larger);
    glBindTexture(GL_TEXTURE_2D_ARRAY, larger);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, m_pageSize, m_pageSize, count + 1);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (count > 0) {
        unsigned frame = 0;
        glGenFramebuffers(1, &frame);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
        for (int i = 0; i < count; ++i) {
            glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, m_texture, 0, i);
            glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, i, 0, 0, m_pageSize, m_pageSize);
        }
        glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
        glDeleteFramebuffers(1, &frame);
        glDeleteTextures(1, &m_texture);
    }
    m_texture = larger;
    m_pages.push_back(EmptyPage(m_version));
}

}  // namespace engine
