#include "engine/platform/files.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <memory>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/log.h"

namespace engine {

// Called for some thousand files while the game loads: no stream, no question too many.
std::optional<std::string> ReadFile(const std::string& path) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rbe"), &std::fclose);
    struct stat state{};
    if (!file || fstat(fileno(file.get()), &state) != 0 || !S_ISREG(state.st_mode)) return std::nullopt;
    std::string bytes(static_cast<std::size_t>(state.st_size), '\0');
    std::size_t done = 0;
    while (done < bytes.size()) {
        const ssize_t count = read(fileno(file.get()), bytes.data() + done, bytes.size() - done);
        if (count <= 0) return std::nullopt;
        done += static_cast<std::size_t>(count);
    }
    return bytes;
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
