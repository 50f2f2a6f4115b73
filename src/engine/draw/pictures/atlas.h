#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <functional>
#include <glm/common.hpp>
#include <glm/vec2.hpp>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/job_thread.h"
#include "engine/draw/pictures/pixels.h"

namespace engine {

class GraphicsThread;
struct Quality;
struct Shape;

// How a picture is shown. One on the screen is drawn for the size that it has there. One in perspective is drawn once, and kept in smaller
// sizes too; so is a repeated one, which goes on beyond its edges.
enum class PictureUse { OnScreen, InPerspective, Repeated };

// Where a picture lies in the atlas.
struct AtlasPicture {
    glm::vec2 min{0};  // its upper left corner, as shares of the page
    glm::vec2 max{0};
    int page = -1;
    std::uint32_t pageVersion = 0;
    glm::vec2 cutMin{0};  // lower left corner of the part that is kept, as shares of the whole picture: clear edges are cut off
    glm::vec2 cutMax{1};  // upper right corner of that part
    glm::ivec2 whole{0};  // the size of the whole picture in pixels
    bool repeats = false;

    friend bool operator==(const AtlasPicture&, const AtlasPicture&) = default;

    // A place of the whole picture, in shares from its lower left corner, as a place on the page.
    glm::vec2 At(glm::vec2 share) const {
        const glm::vec2 inside = repeats ? share : glm::clamp((share - cutMin) / (cutMax - cutMin), 0.f, 1.f);
        return {min.x + (max.x - min.x) * inside.x, max.y + (min.y - max.y) * inside.y};
    }
};

// All pictures and letters that are drawn lie together on a few pages, each a texture, so that a screen goes out in few
// calls; a large picture has a page to itself. When they grow too many, those not shown for the longest time go.
class Atlas {
public:
    Atlas(GraphicsThread& graphics, const Quality& quality);
    Atlas(const Atlas&) = delete;
    Atlas& operator=(const Atlas&) = delete;
    ~Atlas();

    // The largest picture, in pixels each way.
    static constexpr int k_largestPicture = 2046;
    // The pixels of all pages together. Beyond that there are only more where one frame shows more.
    static constexpr int k_mostPixels = 24 << 20;

    // Adds a picture of that size, which is drawn on another thread. Where it is known which part of one on the screen isn't clear,
    // only that is kept: clear edges cost time in every frame.
    AtlasPicture Add(glm::ivec2 whole, std::function<Pixels()> draw, PictureUse use = PictureUse::OnScreen,
                     const std::optional<PixelPart>& visible = {});
    // Whether the picture is still there.
    bool Has(const AtlasPicture& picture) const {
        const auto page = static_cast<std::size_t>(picture.page);
        return page < m_pages.size() && m_pages[page].version == picture.pageVersion;
    }
    // Whether the picture is still there; if so it stays for this frame.
    bool Keep(const AtlasPicture& picture);
    // Names a picture by its content. Pictures outlast the sprites that added them, and one that is loaded again finds its picture.
    void Name(std::string name, const AtlasPicture& picture) { m_named.insert_or_assign(std::move(name), picture); }
    std::optional<AtlasPicture> FindNamed(const std::string& name);
    // The page for plain colours.
    static AtlasPicture White() { return {.page = k_whitePage}; }
    static constexpr int k_whitePage = 0;

    // A number that rises whenever pages go: shapes made before must be made anew.
    std::uint32_t Version() const { return m_version; }
    // Marks the shape's pages as used in this frame, so that they aren't deleted.
    void Keep(const Shape& shape);
    void BeginFrame() { ++m_frame; }

    unsigned Texture(int page) const { return m_pages[static_cast<std::size_t>(page)].texture; }
    // Whether all pictures on the page are opaque.
    bool IsOpaque(int page) const {
        const auto& isOpaque = m_pages[static_cast<std::size_t>(page)].isOpaque;
        return isOpaque && *isOpaque;
    }
    bool HasSmallerSizes(int page) const { return m_pages[static_cast<std::size_t>(page)].use != PictureUse::OnScreen; }

private:
    struct Free {
        int x, y, width, height;
    };
    struct Page {
        unsigned texture = 0;
        glm::ivec2 size{0};
        std::vector<Free> free;
        PictureUse use = PictureUse::OnScreen;
        std::shared_ptr<std::atomic<bool>> isOpaque;  // set by the painter thread
        std::uint32_t version = 0;
        std::uint64_t lastUse = 0;
    };
    struct Place {
        int page, x, y;
    };

    AtlasPicture AddWithSmallerSizes(glm::ivec2 whole, std::function<Pixels()> draw, PictureUse use);
    Place FindPlace(int width, int height, PictureUse use);
    static std::optional<glm::ivec2> Take(Page& page, int width, int height);
    int AddPage(glm::ivec2 size, PictureUse use = PictureUse::OnScreen);
    void Paint(const Place& place, std::function<Pixels()> draw, int halvings = 0);
    void Delete(const Page& page);
    void ForgetOldPages();

    GraphicsThread& m_graphics;
    const Quality& m_quality;
    std::vector<Page> m_pages;
    std::map<std::string, AtlasPicture> m_named;
    int m_pixels = 0;  // the size of all pages together
    std::uint32_t m_version = 1;
    std::uint64_t m_frame = 1;
    std::array<JobThread, 3> m_painters;
    std::size_t m_nextPainter = 0;
};

}  // namespace engine
