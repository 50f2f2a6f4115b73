#pragma once

#include <memory>
#include <string>

#include "engine/base/task.h"

namespace engine {
class Sprite;
}

namespace social {

// Fetches players' pictures, each only once.
class IImageDownloader {
public:
    virtual ~IImageDownloader() = default;
    // The picture at that address; none when it can't be had.
    virtual engine::Task<std::shared_ptr<engine::Sprite>> RequestSprite(std::string url) = 0;
};

}  // namespace social
