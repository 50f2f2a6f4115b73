#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/job_thread.h"
#include "engine/draw/pictures/pixels.h"

namespace engine {

// Keeps drawn pictures in the player's cache folder, so that the next start needn't draw them again.
class PictureCache {
public:
    explicit PictureCache(std::string folder);

    // The name of a drawing: made of its content, not its path.
    static std::string Key(std::string_view content);

    // The picture of that drawing in that size, if there is one. This and Keep may be called on any thread.
    std::optional<Pixels> Find(const std::string& key, glm::ivec2 size) const;
    // Which part of it isn't clear, without reading all of it.
    std::optional<PixelPart> FindVisiblePart(const std::string& key, glm::ivec2 size) const;
    // Keeps a picture. Another thread writes it: that takes longer than a frame may.
    void Keep(const std::string& key, Pixels pixels);

private:
    // Stands before the pixels.
    struct Head {
        PixelPart visible;
        std::uint32_t checksum = 0;
    };

    static std::optional<Head> ReadHead(std::istream& file);
    std::string PathOf(const std::string& key, glm::ivec2 size) const;
    static void Write(const std::string& path, const Pixels& pixels);

    std::string m_folder;
    JobThread m_writer;
};

}  // namespace engine
