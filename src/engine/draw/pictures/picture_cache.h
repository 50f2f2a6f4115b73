#pragma once

#include <glm/vec2.hpp>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/job_thread.h"
#include "engine/draw/pictures/pixels.h"

namespace engine {

// Keeps drawn pictures in the player's cache folder, so that the next start needn't draw them again. The name of a picture's file says
// all but its pixels: a frame that shows it for the first time can't wait until the device has opened it.
class PictureCache {
public:
    explicit PictureCache(std::string folder);

    // The name of a drawing: made of its content, not its path.
    static std::string Key(std::string_view content);

    // The next three functions may be called on any thread. Find returns the drawing's picture in that size; none when it isn't
    // kept.
    std::optional<Pixels> Find(const std::string& key, glm::ivec2 size) const;
    // The part of the kept picture that isn't clear; found without reading the file.
    std::optional<PixelPart> FindVisiblePart(const std::string& key, glm::ivec2 size) const;
    // Keeps a picture. Another thread writes it: that takes longer than a frame may.
    void Keep(const std::string& key, Pixels pixels);

private:
    std::string PathOf(const std::string& drawing, const PixelPart& visible) const;
    void Write(const std::string& drawing, const Pixels& pixels);

    std::string m_folder;
    mutable std::mutex m_lock;
    std::unordered_map<std::string, PixelPart> m_visible;  // the part of each kept picture that isn't clear, by key and size
    JobThread m_writer;
};

}  // namespace engine
