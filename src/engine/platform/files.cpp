#include "engine/platform/files.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <dirent.h>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/log.h"
#include "engine/base/undo.h"

namespace engine {

// Called for some thousand files while the game loads. So it uses no stream, and as few system calls as possible.
std::optional<std::string> ReadFile(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    const Undo close([file] { ::close(file); });
    struct stat state{};
    if (fstat(file, &state) != 0 || !S_ISREG(state.st_mode)) return std::nullopt;
    std::string bytes(static_cast<std::size_t>(state.st_size), '\0');
    std::size_t done = 0;
    while (done < bytes.size()) {
        const ssize_t count = read(file, bytes.data() + done, bytes.size() - done);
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

// Goes through some thousand files at each start. The library's own iterators take every path apart, which takes several times as long.
FolderListing::FolderListing(const std::string& folder) {
    const std::unique_ptr<DIR, int (*)(DIR*)> opened(opendir(folder.c_str()), &closedir);
    while (const dirent* entry = opened ? readdir(opened.get()) : nullptr) {
        const std::string_view name = entry->d_name;
        if (name == "." || name == "..") continue;
        const auto path = [&] { return folder + "/" + entry->d_name; };
        const bool isUnknown = entry->d_type == DT_UNKNOWN;  // some file systems don't tell what an entry is
        if (entry->d_type == DT_DIR || (isUnknown && std::filesystem::is_directory(path()))) {
            folders.emplace_back(name);
        } else if (entry->d_type == DT_REG || std::filesystem::is_regular_file(path())) {
            files.emplace_back(name);
        }
    }
    std::ranges::sort(folders);
    std::ranges::sort(files);
}

}  // namespace engine
