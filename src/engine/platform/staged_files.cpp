#include "engine/platform/staged_files.h"

#include <cstdio>
#include <filesystem>
#include <sys/stat.h>

#include "engine/base/undo.h"
#include "engine/platform/new_file.h"

namespace engine {

static bool IsSameFile(int file, const std::string& path) {
    struct stat opened{}, named{};
    return fstat(file, &opened) == 0 && stat(path.c_str(), &named) == 0 && opened.st_ino == named.st_ino;
}

void StagedFiles::Save(const std::string& path, std::string_view bytes) {
    const std::string unfinished = path + ".new";
    NewFile file(unfinished);
    file.Write(bytes);
    file.Close();

    std::unique_lock lock(m_lock);
    m_isPlaced.wait(lock, [&] { return m_placing != path; });
    // Moving it over a version that hasn't reached the device would wait for the device; swapping the two doesn't.
    if (renameat2(AT_FDCWD, unfinished.c_str(), AT_FDCWD, path.c_str(), RENAME_EXCHANGE) == 0) {
        unlink(unfinished.c_str());
    } else {
        std::filesystem::rename(unfinished, path);
    }
}

void StagedFiles::ReplaceLater(const std::string& source, const std::string& destination) {
    m_lastMove = m_worker.Post([this, source, destination] { Place(source, destination); });
}

void StagedFiles::Place(const std::string& source, const std::string& destination) {
    // When it fails both files stay, and the new one is read first.
    Guarded("Saving " + destination, [&] {
        if (TakeNewest(source)) std::filesystem::rename(source, destination);
    });
    const std::lock_guard guard(m_lock);
    m_placing.clear();
    m_isPlaced.notify_all();
}

bool StagedFiles::TakeNewest(const std::string& source) {
    while (true) {
        const int file = open(source.c_str(), O_RDONLY | O_CLOEXEC);
        if (file < 0 && errno == ENOENT) return false;
        const Undo closed([file] { close(file); });
        if (file < 0 || fsync(file) != 0) FailOnFile(source, "write");

        const std::lock_guard guard(m_lock);
        if (!IsSameFile(file, source)) continue;  // saved again meanwhile
        m_placing = source;
        return true;
    }
}

}  // namespace engine
