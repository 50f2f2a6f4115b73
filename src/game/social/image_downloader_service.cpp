#include "game/social/image_downloader_service.h"

#include <algorithm>
#include <optional>

#include "engine/base/waits.h"
#include "engine/draw/pictures/pixels.h"
#include "engine/draw/pictures/sprite.h"
#include "kit/foundation/files/digest.h"
#include "services/backend/transport/http_request_provider.h"

namespace social {

// The name comes from a server: only a plain one may name a file.
static std::string CachedImagePath(const std::string& fileName) {
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '-' || c == '_'; };
    const bool canStand = !fileName.empty() && fileName.size() <= 128 && fileName[0] != '.' && std::ranges::all_of(fileName, isPlain);
    return std::string(ImageDownloaderService::k_imagesFolder) + "/" +
           (canStand ? fileName : foundation::HexText(foundation::Sha256(fileName)));
}

engine::Task<ImageDownloaderService::SpritePtr> ImageDownloaderService::RequestSprite(std::string url) {
    if (url.empty()) return engine::CompletedTask(SpritePtr());
    const std::string fileName = url.substr(url.rfind('/') + 1);
    if (SpritePtr known = TryLoad(fileName)) return engine::CompletedTask(std::move(known));

    const bool isFirst = !m_requests.contains(fileName);
    auto waiting = m_requests[fileName].emplace_back().GetTask();
    if (isFirst) Download(std::move(url), fileName);
    return waiting;
}

// A file that holds no picture is fetched again.
ImageDownloaderService::SpritePtr ImageDownloaderService::TryLoad(const std::string& fileName) {
    if (const auto cached = m_cachedImages.find(fileName); cached != m_cachedImages.end()) return cached->second;
    const std::string path = CachedImagePath(fileName);
    auto pixels = m_files.FileExists(path) ? engine::ReadPicture(m_files.LoadFile(path)) : std::nullopt;
    return pixels ? m_cachedImages[fileName] = std::make_shared<engine::Sprite>(m_drawing, std::move(*pixels)) : nullptr;
}

engine::Task<> ImageDownloaderService::Download(std::string url, std::string fileName) {
    SpritePtr sprite;
    try {
        const auto response = co_await m_requestProvider.SendRequest(backend::HttpRequestBuilder().Get().WithUrl(url).Build());
        if (auto pixels = response.Success() ? engine::ReadPicture(response.Body) : std::nullopt) {
            sprite = m_cachedImages[fileName] = std::make_shared<engine::Sprite>(m_drawing, *pixels);
            m_files.CreateDirectory(k_imagesFolder);
            engine::OnWorker(
                [pixels = std::move(*pixels), path = m_files.GetPath(CachedImagePath(fileName))] { engine::WritePng(pixels, path); });
        }
    } catch (const std::exception& error) {
        engine::WriteLog(engine::LogLevel::Warning, std::string("A player's picture could not be fetched or kept: ") + error.what());
    }
    auto requests = m_requests.extract(fileName);
    for (auto& waiting : requests.mapped()) waiting.SetResult(sprite);
}

}  // namespace social
