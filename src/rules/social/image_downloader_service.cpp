#include "rules/social/image_downloader_service.h"

#include <algorithm>
#include <optional>

#include "engine/base/waits.h"
#include "engine/draw/pictures/pixels.h"
#include "engine/draw/pictures/sprite.h"
#include "kit/foundation/files/digest.h"
#include "services/backend/transport/http_request_provider.h"

namespace social {

// The address comes from another player's profile, so nothing of it names a file.
static std::string PictureFileName(const std::string& url) { return foundation::HexText(foundation::Sha256(url)); }
static std::string CachedImagePath(const std::string& fileName) { return ImageDownloaderService::k_imagesFolder + ("/" + fileName); }

// Without credentials, which would be sent along.
static bool IsPictureAddress(const std::string& url) {
    if (!url.starts_with("https://") && !url.starts_with("http://")) return false;
    const std::size_t host = url.find("//") + 2;
    return url.substr(host, url.find_first_of("/?#", host) - host).find('@') == std::string::npos;
}

// Every face stays in memory for the run, and a leaderboard has a hundred, however large their owners have made them.
static std::optional<engine::Pixels> ReadFace(std::string_view bytes) {
    constexpr int k_largestSideOfFace = 512;
    auto pixels = engine::ReadPicture(bytes);
    const int side = pixels ? std::max(pixels->width, pixels->height) : 0;
    if (side <= k_largestSideOfFace) return pixels;
    const auto shrunk = [side](int length) { return std::max(length * k_largestSideOfFace / side, 1); };
    return engine::Resize(*pixels, shrunk(pixels->width), shrunk(pixels->height));
}

engine::Task<ImageDownloaderService::SpritePtr> ImageDownloaderService::RequestSprite(std::string url) {
    if (!IsPictureAddress(url)) return engine::CompletedTask(SpritePtr());
    const std::string fileName = PictureFileName(url);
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
    auto pixels = m_files.FileExists(path) ? ReadFace(m_files.LoadFile(path)) : std::nullopt;
    return pixels ? m_cachedImages[fileName] = std::make_shared<engine::Sprite>(m_drawing, std::move(*pixels)) : nullptr;
}

engine::Task<> ImageDownloaderService::Download(std::string url, std::string fileName) {
    SpritePtr sprite;
    try {
        const auto response =
            co_await m_requestProvider.SendRequest(backend::HttpRequestBuilder().Get().WithUrl(url).WithTimeoutSeconds(15).Build());
        if (auto pixels = response.Success() ? ReadFace(response.Body) : std::nullopt) {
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
