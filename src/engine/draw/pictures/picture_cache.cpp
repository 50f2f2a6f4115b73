#include "engine/draw/pictures/picture_cache.h"

#include <filesystem>
#include <fstream>
#include <openssl/sha.h>
#include <system_error>
#include <unistd.h>
#include <zlib.h>

namespace engine {

namespace {

constexpr std::uintmax_t k_largestFolder = 256u << 20;
// To be raised when drawings come out otherwise than before: then what phones have kept counts as damaged.
constexpr unsigned long k_edition = 2;

// Pictures for window sizes of the past pile up: then it starts anew.
void KeepSmall(const std::string& folder) {
    std::error_code error;
    std::uintmax_t size = 0;
    for (std::filesystem::directory_iterator file(folder, error), end; !error && file != end; file.increment(error)) {
        size += file->file_size(error);
    }
    if (size > k_largestFolder) std::filesystem::remove_all(folder, error);
    std::filesystem::create_directories(folder, error);
}

// Of the visible part and of the pixels, each behind them: a damaged file is drawn again, and replaced.
std::uint32_t ChecksumOf(const void* bytes, std::size_t size) {
    return static_cast<std::uint32_t>(adler32_z(k_edition, static_cast<const Bytef*>(bytes), size));
}

std::uint32_t ChecksumOf(const PixelPart& part) { return ChecksumOf(&part, sizeof part); }
std::uint32_t ChecksumOf(const Pixels& pixels) { return ChecksumOf(pixels.data.data(), pixels.data.size() * sizeof(std::uint32_t)); }

}  // namespace

PictureCache::PictureCache(std::string folder) : m_folder(std::move(folder)) { KeepSmall(m_folder); }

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

std::string PictureCache::PathOf(const std::string& key, glm::ivec2 size) const {
    return m_folder + "/" + key + "_" + std::to_string(size.x) + "x" + std::to_string(size.y);
}

std::optional<Pixels> PictureCache::Find(const std::string& key, glm::ivec2 size) const {
    std::ifstream file(PathOf(key, size), std::ios::binary);
    if (!ReadHead(file)) return {};
    Pixels kept(size.x, size.y);
    const auto length = static_cast<std::streamsize>(kept.data.size() * sizeof(std::uint32_t));
    std::uint32_t checksum = 0;
    file.read(reinterpret_cast<char*>(kept.data.data()), length).read(reinterpret_cast<char*>(&checksum), sizeof checksum);
    const bool isWhole = file && checksum == ChecksumOf(kept);
    return isWhole ? std::optional(std::move(kept)) : std::nullopt;
}

std::optional<PictureCache::Head> PictureCache::ReadHead(std::istream& file) {
    Head head;
    file.read(reinterpret_cast<char*>(&head), sizeof head);
    return file && head.checksum == ChecksumOf(head.visible) ? std::optional(head) : std::nullopt;
}

std::optional<PixelPart> PictureCache::FindVisiblePart(const std::string& key, glm::ivec2 size) const {
    std::ifstream file(PathOf(key, size), std::ios::binary);
    const auto head = ReadHead(file);
    return head ? std::optional(head->visible) : std::nullopt;
}

void PictureCache::Keep(const std::string& key, Pixels pixels) {
    const glm::ivec2 size(pixels.width, pixels.height);
    m_writer.Post([path = PathOf(key, size), pixels = std::move(pixels)] { Write(path, pixels); });
}

// No great loss when it fails: the picture is drawn again.
void PictureCache::Write(const std::string& path, const Pixels& pixels) {
    const std::string unfinished = path + "." + std::to_string(getpid());
    const PixelPart visible = VisiblePart(pixels);
    const Head head{visible, ChecksumOf(visible)};
    const std::uint32_t checksum = ChecksumOf(pixels);
    std::ofstream(unfinished, std::ios::binary)
        .write(reinterpret_cast<const char*>(&head), sizeof head)
        .write(reinterpret_cast<const char*>(pixels.data.data()), static_cast<std::streamsize>(pixels.data.size() * sizeof(std::uint32_t)))
        .write(reinterpret_cast<const char*>(&checksum), sizeof checksum);
    std::error_code error;
    std::filesystem::rename(unfinished, path, error);
}

}  // namespace engine
