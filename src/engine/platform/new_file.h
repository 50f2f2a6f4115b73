#pragma once

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <string>
#include <string_view>
#include <unistd.h>
#include <utility>

#include "engine/base/log.h"

namespace engine {

// The device can't bring a file's bytes back. A later try won't, either.
class LostBytes : public Error {
public:
    using Error::Error;
};

// The file's name without its folders, for the log: one folder is named after the player.
inline std::string NameToLog(const std::string& path) { return path.substr(path.rfind('/') + 1); }

[[noreturn]] inline void FailOnFile(const std::string& path, const char* what) {
    const bool isLost = errno == EIO;
    const std::string problem = std::string("Can't ") + what + " " + NameToLog(path) + ": " + std::strerror(errno);
    if (isLost) throw LostBytes(problem);
    throw Error(problem);
}

// Makes the folder of a file that is to be written.
inline void MakeFolderOf(const std::string& path) {
    std::error_code failure;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), failure);
    if (!failure) return;
    errno = failure.value();
    FailOnFile(path, "write");
}

// A file that is written anew; Sync returns when its bytes have reached the device.
class NewFile {
public:
    explicit NewFile(const std::string& path) : m_path(path), m_file(open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)) {
        if (m_file < 0) FailOnFile(m_path, "write");
    }
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;
    ~NewFile() {
        if (m_file >= 0) close(m_file);
    }

    void Write(std::string_view bytes) {
        while (!bytes.empty()) {
            const ssize_t written = write(m_file, bytes.data(), bytes.size());
            if (written >= 0) {
                bytes.remove_prefix(static_cast<std::size_t>(written));
            } else if (errno != EINTR) {
                FailOnFile(m_path, "write");
            }
        }
    }

    void Sync() {
        if (fsync(m_file) != 0) FailOnFile(m_path, "write");
    }
    void Close() {
        if (close(std::exchange(m_file, -1)) != 0) FailOnFile(m_path, "write");
    }

private:
    const std::string m_path;
    int m_file;
};

}  // namespace engine
