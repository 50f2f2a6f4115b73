#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "kit/foundation/files/file_system.h"
#include "kit/framework/services/service.h"
#include "rules/social/image_downloader.h"

namespace backend {
class IHttpRequestProvider;
}
namespace engine {
class Drawing;
}

namespace social {

// Keeps every picture for the run, and on the device for later ones. A picture is known by its whole address.
class ImageDownloaderService : public engine::Living, public IImageDownloader, public framework::IService {
public:
    static constexpr const char* k_imagesFolder = "Images";

    ImageDownloaderService(backend::IHttpRequestProvider& requests, engine::Drawing& drawing, std::string cacheFolder)
        : m_requestProvider(requests), m_drawing(drawing), m_files(std::move(cacheFolder)) {}

    // Finds a picture at once unless it has to be fetched.
    engine::Task<std::shared_ptr<engine::Sprite>> RequestSprite(std::string url) override;

private:
    using SpritePtr = std::shared_ptr<engine::Sprite>;

    SpritePtr TryLoad(const std::string& fileName);
    engine::Task<> Download(std::string url, std::string fileName);

    backend::IHttpRequestProvider& m_requestProvider;
    engine::Drawing& m_drawing;
    foundation::UnencryptedFileSystem m_files;
    std::unordered_map<std::string, SpritePtr> m_cachedImages;
    std::unordered_map<std::string, std::vector<engine::TaskSource<SpritePtr>>> m_requests;  // those who wait for a download
};

}  // namespace social
