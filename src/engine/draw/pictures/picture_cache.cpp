#include "engine/draw/pictures/picture_cache.h"

#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <openssl/sha.h>
#include <sstream>
#include <system_error>
#include <unistd.h>
#include <zlib.h>

namespace engine {

namespace {

constexpr std::uint64_t k_largestFolder = 256u << 20;
// The version of the cache. Raise it when drawings come out otherwise than before, or the format of the files changes: devices then
// delete the pictures that they have kept.
constexpr int k_edition = 3;

std::string DrawingOf(const std::string& key, glm::ivec2 size) { return fmt::format("{} {} {}", key, size.x, size.y); }

// The checksum that follows the pixels in a file. A file that doesn't match it is drawn again, and replaced.
std::uint32_t ChecksumOf(const Pixels& pixels) {
    return static_cast<std::uint32_t>(
        adler32_z(1, reinterpret_cast<const Bytef*>(pixels.data.data()), pixels.data.size() * sizeof(std::uint32_t)));
}

}  // namespace

PictureCache::PictureCache(std::string folder) : m_folder(std::move(folder)) {
    std::error_code error;
    std::filesystem::create_directories(m_folder, error);
    std::uint64_t bytes = 0;
    for (std::filesystem::directory_iterator file(m_folder, error), end; !error && file != end; file.increment(error)) {
        std::istringstream name(file->path().filename());
        int edition = 0;
        std::string key;
        glm::ivec2 size(0);
        PixelPart visible;
        name >> edition >> key >> size.x >> size.y >> visible.left >> visible.top >> visible.right >> visible.bottom;
        if (edition == k_edition && name && name.eof()) {
            m_visible[DrawingOf(key, size)] = visible;
            bytes += sizeof(std::uint32_t) * static_cast<std::uint64_t>(size.x) * static_cast<std::uint64_t>(size.y);
        } else {
            m_writer.Post([path = file->path()] { unlink(path.c_str()); });
        }
    }
    if (bytes <= k_largestFolder) return;
    // Pictures for former window sizes pile up. When the folder has grown too large, the cache starts anew.
    m_visible.clear();
    std::filesystem::remove_all(m_folder, error);
    std::filesystem::create_directories(m_folder, error);
}

std::string PictureCache::Key(std::string_view content) {
    unsigned char hash[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(content.data()), content.size(), hash);
    std::string key;
    for (const unsigned char byte : hash) {
        key += "0123456789abcdef"[byte >> 4];
        key += "0123456789abcdef"[byte & 15];
    }
    return key;
}

std::string PictureCache::PathOf(const std::string& drawing, const PixelPart& visible) const {
    return fmt::format("{}/{} {} {} {} {} {}", m_folder, k_edition, drawing, visible.left, visible.top, visible.right, visible.bottom);
}

std::optional<Pixels> PictureCache::Find(const std::string& key, glm::ivec2 size) const {
    const auto visible = FindVisiblePart(key, size);
    if (!visible) return {};
    std::ifstream file(PathOf(DrawingOf(key, size), *visible), std::ios::binary);
    Pixels kept(size.x, size.y);
    const auto length = static_cast<std::streamsize>(kept.data.size() * sizeof(std::uint32_t));
    std::uint32_t checksum = 0;
    file.read(reinterpret_cast<char*>(kept.data.data()), length).read(reinterpret_cast<char*>(&checksum), sizeof checksum);
    const bool isWhole = file && checksum == ChecksumOf(kept);
    return isWhole ? std::optional(std::move(kept)) : std::nullopt;
}

std::optional<PixelPart> PictureCache::FindVisiblePart(const std::string& key, glm::ivec2 size) const {
    const std::lock_guard guard(m_lock);
    const auto found = m_visible.find(DrawingOf(key, size));
    return found != m_visible.end() ? std::optional(found->second) : std::nullopt;
}

void PictureCache::Keep(const std::string& key, Pixels pixels) {
    m_writer.Post([this, drawing = DrawingOf(key, {pixels.width, pixels.height}), pixels = std::move(pixels)] { Write(drawing, pixels); });
}

// Writes the picture's file. Errors are ignored: the picture is drawn again at the next start.
void PictureCache::Write(const std::string& drawing, const Pixels& pixels) {
    const PixelPart visible = VisiblePart(pixels);
    const std::string path = PathOf(drawing, visible);
    const std::string unfinished = path + "." + std::to_string(getpid());
    const std::uint32_t checksum = ChecksumOf(pixels);
    std::ofstream(unfinished, std::ios::binary)
        .write(reinterpret_cast<const char*>(pixels.data.data()), static_cast<std::streamsize>(pixels.data.size() * sizeof(std::uint32_t)))
        .write(reinterpret_cast<const char*>(&checksum), sizeof checksum);
    std::error_code error;
    std::filesystem::rename(unfinished, path, error);
    if (error) return;
    const std::lock_guard guard(m_lock);
    m_visible[drawing] = visible;
}

}  // namespace engine
