#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/draw/pixels.h"

namespace engine {

// Keeps drawn pictures in the player's cache folder, so that the next start needn't draw them again.
class PictureCache {
public:
    explicit PictureCache(std::string folder);

    // What names a drawing: its content, not its path.
    static std::string Key(std::string_view content);

    // The picture of that drawing in that size, drawn only when it isn't kept yet.
    Pixels Get(const std::string& key, int width, int height, const std::function<Pixels()>& draw);

private:
    std::string m_folder;
};

}  // namespace engine
