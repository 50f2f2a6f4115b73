#include "engine/draw/picture_cache.h"

#include <filesystem>
#include <fstream>
#include <openssl/sha.h>
#include <system_error>
#include <unistd.h>

namespace engine {

namespace {

constexpr std::uintmax_t k_largestFolder = 256u << 20;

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

Pixels PictureCache::Get(const std::string& key, int width, int height, const std::function<Pixels()>& draw) {
    const std::string path = m_folder + "/" + key + "-" + std::to_string(width) + "x" + std::to_string(height);
    const std::size_t size = static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * sizeof(std::uint32_t);
    std::error_code error;
    if (std::filesystem::file_size(path, error) == size) {
        Pixels kept(width, height);
        if (std::ifstream(path, std::ios::binary).read(reinterpret_cast<char*>(kept.data.data()), static_cast<std::streamsize>(size)))
            return kept;
    }
    Pixels pixels = draw();
    // No great loss when it fails: the picture is drawn again.
    const std::string unfinished = path + "." + std::to_string(getpid());
    std::ofstream(unfinished, std::ios::binary)
        .write(reinterpret_cast<const char*>(pixels.data.data()), static_cast<std::streamsize>(size));
    std::filesystem::rename(unfinished, path, error);
    return pixels;
}

}  // namespace engine
