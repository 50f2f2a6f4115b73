#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <vector>

namespace engine {

struct Pixels;

// Where a picture lies in the atlas.
struct AtlasPicture {
    glm::vec2 min{0};  // its upper left corner, as shares of the page
    glm::vec2 max{0};
    int page = -1;
    std::uint32_t pageVersion = 0;
    glm::ivec2 size{0};    // in pixels, without clear edges that were cut off
    glm::ivec2 offset{0};  // of the cut-out from the upper left corner of the whole picture
    glm::ivec2 whole{0};   // the size of the whole picture
};

// All pictures and letters that are drawn lie on the pages of one texture, so that a whole screen can go out in one
// call. When it is full, the page that was not used for the longest time is emptied.
class Atlas {
public:
    static constexpr int k_pageSize = 2048;
    static constexpr int k_maxPages = 6;

    Atlas();
    Atlas(const Atlas&) = delete;
    Atlas& operator=(const Atlas&) = delete;
    ~Atlas();

    // Clear edges are cut off: they would cost time in every frame.
    AtlasPicture Add(const Pixels& pixels);
    bool Has(const AtlasPicture& picture) const {
        return picture.page >= 0 && m_pages[static_cast<std::size_t>(picture.page)].version == picture.pageVersion;
    }
    // A white spot, for plain colours.
    const AtlasPicture& White();

    // Rises whenever a page is emptied: shapes made before must be made anew.
    std::uint32_t Version() const { return m_version; }
    // The pages, as bits, that the frame shows.
    void Touch(std::uint32_t pages);
    void BeginFrame() { ++m_frame; }

    unsigned Texture() const { return m_texture; }

private:
    struct Shelf {
        int y, height, x;
    };
    struct Page {
        std::vector<Shelf> shelves;
        int height = 0;  // taken by shelves
        std::uint32_t version = 0;
        std::uint64_t lastUse = 0;
    };

    bool Place(Page& page, int width, int height, glm::ivec2& place);
    void AddPage();
    int EmptyOldest();

    std::vector<Page> m_pages;
    unsigned m_texture = 0;
    std::uint32_t m_version = 1;
    std::uint64_t m_frame = 1;
    AtlasPicture m_white;
};

}  // namespace engine
