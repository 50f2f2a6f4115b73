#pragma once

#include <cstdint>
#include <glm/common.hpp>
#include <glm/vec2.hpp>
#include <optional>
#include <vector>

namespace engine {

struct Pixels;

// Where a picture lies in the atlas.
struct AtlasPicture {
    glm::vec2 min{0};  // its upper left corner, as shares of the page
    glm::vec2 max{0};
    int page = -1;
    std::uint32_t pageVersion = 0;
    glm::vec2 cutMin{0};  // the part that is there, as shares of the whole picture from its lower left corner;
    glm::vec2 cutMax{1};  // clear edges were cut off
    glm::ivec2 whole{0};  // the size of the whole picture in pixels

    // A place of the whole picture, in shares from its lower left corner, as a place on the page.
    glm::vec2 At(glm::vec2 share) const {
        const glm::vec2 inside = glm::clamp((share - cutMin) / (cutMax - cutMin), 0.f, 1.f);
        return {min.x + (max.x - min.x) * inside.x, max.y + (min.y - max.y) * inside.y};
    }
};

// All pictures and letters that are drawn lie on the pages of one texture, so that a whole screen can go out in one
// call. When it is full, the page that was not used for the longest time is emptied.
class Atlas {
public:
    explicit Atlas(glm::ivec2 window);
    Atlas(const Atlas&) = delete;
    Atlas& operator=(const Atlas&) = delete;
    ~Atlas();

    // Pages are large enough for a picture that fills the window; when they have to grow, all pictures are lost.
    void FitWindow(glm::ivec2 size);
    // In pixels, each way.
    int LargestPicture() const { return m_pageSize - 2; }
    // Beyond that there are only more where one frame shows more.
    int MaxPages() const { return k_mostPixels / (m_pageSize * m_pageSize); }

    // Clear edges are cut off: they would cost time in every frame.
    AtlasPicture Add(const Pixels& pixels);
    // Whether the picture is still there.
    bool Has(const AtlasPicture& picture) const {
        const auto page = static_cast<std::size_t>(picture.page);
        return page < m_pages.size() && m_pages[page].version == picture.pageVersion;
    }
    // The same; if so it stays for this frame.
    bool Keep(const AtlasPicture& picture);
    // A white spot, for plain colours.
    const AtlasPicture& White();

    // Rises whenever a page is emptied: shapes made before must be made anew.
    std::uint32_t Version() const { return m_version; }
    // The pages, as bits, that the frame shows; they stay.
    void Touch(std::uint32_t pages) { m_touched |= pages; }
    void BeginFrame();

    unsigned Texture() const { return m_texture; }

private:
    static constexpr int k_smallestPage = 1024, k_largestPage = 2048;
    static constexpr int k_mostPixels = 6 * k_largestPage * k_largestPage;

    struct Free {
        int x, y, width, height;
    };
    struct Page {
        std::vector<Free> free;
        std::uint32_t version = 0;
        std::uint64_t lastUse = 0;
    };

    static int PageSizeFor(glm::ivec2 window);
    std::optional<glm::ivec2> Place(Page& page, int width, int height);
    Page EmptyPage(std::uint32_t version) const;
    int MakeRoom();
    void AddPage();

    int m_pageSize;
    std::vector<Page> m_pages;
    unsigned m_texture = 0;
    std::uint32_t m_version = 1;
    std::uint64_t m_frame = 1;
    std::uint32_t m_touched = 0;
    AtlasPicture m_white;
};

}  // namespace engine
