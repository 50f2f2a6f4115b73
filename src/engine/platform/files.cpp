#include "engine/platform/files.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <unistd.h>

#include "engine/base/log.h"

namespace engine {

std::optional<std::string> ReadFile(const std::string& path) {
    if (!std::filesystem::is_regular_file(path)) return std::nullopt;
    std::ifstream stream(path, std::ios::binary | std::ios::ate);
    if (!stream) return std::nullopt;
    std::string bytes(static_cast<std::size_t>(stream.tellg()), '\0');
    stream.seekg(0).read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    return stream ? std::optional(std::move(bytes)) : std::nullopt;
}

void WriteFile(const std::string& path, std::string_view bytes) {
    const std::string next = path + ".new";
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(next.c_str(), "wb"), &std::fclose);
    const bool isWritten = file && std::fwrite(bytes.data(), 1, bytes.size(), file.get()) == bytes.size() && std::fflush(file.get()) == 0 &&
                           fsync(fileno(file.get())) == 0;
    if (!isWritten || std::rename(next.c_str(), path.c_str()) != 0) {
        throw Error("Can't write " + path + ": " + std::strerror(errno));
    }
}

}  // namespace engine
