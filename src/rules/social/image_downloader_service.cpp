#include "rules/social/image_downloader_service.h"

#include <algorithm>

#include "engine/draw/pictures/pixels.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/platform/files.h"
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
static std::shared_ptr<const engine::Pixels> ReadFace(std::string_view bytes) {
    constexpr int k_largestSideOfFace = 512;
    auto pixels = engine::ReadPicture(bytes);
    if (!pixels) return nullptr;
    const int side = std::max(pixels->width, pixels->height);
    const auto shrunk = [side](int length) { return std::max(length * k_largestSideOfFace / side, 1); };
    if (side > k_largestSideOfFace) pixels = engine::Resize(*pixels, shrunk(pixels->width), shrunk(pixels->height));
    return std::make_shared<engine::Pixels>(std::move(*pixels));
}

engine::Task<ImageDownloaderService::SpritePtr> ImageDownloaderService::RequestSprite(std::string url) {
    if (!IsPictureAddress(url)) return engine::CompletedTask(SpritePtr());
    const std::string fileName = PictureFileName(url);
    if (const auto known = m_cachedImages.find(fileName); known != m_cachedImages.end()) return engine::CompletedTask(known->second);

    const bool isFirst = !m_requests.contains(fileName);
    auto waiting = m_requests[fileName].emplace_back().GetTask();
    if (isFirst) Load(std::move(url), fileName);
    return waiting;
}

// A file that holds no picture is fetched again.
engine::Task<> ImageDownloaderService::Load(std::string url, std::string fileName) {
    SpritePtr sprite;
    try {
        const std::string path = m_files.GetPath(CachedImagePath(fileName));
        FacePtr face;
        if (m_files.FileExists(CachedImagePath(fileName))) face = co_await Decode([path] { return engine::ReadFile(path).value_or(""); });
        const bool isNew = !face;
        if (isNew) face = co_await Download(std::move(url));
        if (face) sprite = m_cachedImages[fileName] = std::make_shared<engine::Sprite>(m_drawing, *face);
        if (face && isNew) {
            m_files.CreateDirectory(k_imagesFolder);
            engine::OnWorker([face, path] { engine::WritePng(*face, path); });
        }
    } catch (const std::exception& error) {
        engine::WriteLog(engine::LogLevel::Warning, std::string("A player's picture could not be fetched or kept: ") + error.what());
    }
    auto requests = m_requests.extract(fileName);
    for (auto& waiting : requests.mapped()) waiting.SetResult(sprite);
}

auto ImageDownloaderService::Download(std::string url) -> engine::Task<FacePtr> {
    const auto response =
        co_await m_requestProvider.SendRequest(backend::HttpRequestBuilder().Get().WithUrl(url).WithTimeoutSeconds(15).Build());
    co_return response.Success() ? co_await Decode([body = response.Body] { return body; }) : nullptr;
}

auto ImageDownloaderService::Decode(std::function<std::string()> file) -> engine::Task<FacePtr> {
    const auto turn = co_await m_decoding.Take();
    co_return co_await engine::OnWorker([file = std::move(file)] { return ReadFace(file()); });
}

}  // namespace social
