#include "engine/platform/staged_files.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <sys/stat.h>

#include "engine/base/undo.h"
#include "engine/platform/new_file.h"

namespace engine {

namespace {

// Keeps a file open as long as it lives; `file` is -1 when it can't be opened.
struct OpenFile {
    explicit OpenFile(const std::string& path) : file(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {}
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;
    ~OpenFile() {
        if (file >= 0) close(file);
    }

    bool IsStillNamed(const std::string& path) const {
        struct stat opened{}, named{};
        return fstat(file, &opened) == 0 && stat(path.c_str(), &named) == 0 && opened.st_ino == named.st_ino;
    }

    const int file;
};

}  // namespace

void StagedFiles::Save(const std::string& path, std::string_view bytes) {
    const std::string unfinished = path + ".new";
    // Deletes what is left under the temporary name at the end: an incomplete file if the device had no room, or else the version
    // before, which was swapped out.
    const Undo removal([&] { unlink(unfinished.c_str()); });
    NewFile file(unfinished);
    file.Write(bytes);
    file.Close();

    const std::lock_guard guard(m_lock);
    // Swaps the two files: a plain rename over a version that hasn't reached the device would wait for the device.
    if (renameat2(AT_FDCWD, unfinished.c_str(), AT_FDCWD, path.c_str(), RENAME_EXCHANGE) == 0) return;
    if (std::rename(unfinished.c_str(), path.c_str()) != 0) FailOnFile(path, "write");
}

void StagedFiles::ReplaceLater(const std::string& source, const std::string& destination) {
    m_lastMove = m_worker.Post([this, source, destination] {
        // If the move fails, both files stay; whoever reads looks at the staged one first.
        const bool isPlaced = Guarded("Saving " + NameToLog(destination), [&] {
            while (!TryPlace(source, destination)) {
            }
        });
        const std::lock_guard guard(m_lock);
        if (isPlaced) {
            m_refused.erase(source);
        } else {
            m_refused.insert(source);
        }
    });
    m_lastMoves[source] = m_lastMoves[destination] = m_lastMove;
}

bool StagedFiles::WaitForDevice() const {
    m_worker.WaitFor(m_lastMove);
    const std::lock_guard guard(m_lock);
    const auto isStillThere = [](const std::string& file) { return std::filesystem::exists(file); };
    return std::ranges::none_of(m_refused, isStillThere);
}

void StagedFiles::WaitForFile(const std::string& path) const {
    const auto move = m_lastMoves.find(path);
    if (move != m_lastMoves.end()) m_worker.WaitFor(move->second);
}

bool StagedFiles::TryPlace(const std::string& source, const std::string& destination) {
    // keeps the old version's data alive until the lock is free, as the device takes its time to delete it
    const OpenFile old(destination);
    const OpenFile next(source);
    if (next.file < 0 && errno == ENOENT) return true;  // a later move has already put the file into its place
    if (next.file < 0 || fsync(next.file) != 0) FailOnFile(source, "write");

    const std::lock_guard guard(m_lock);
    if (!next.IsStillNamed(source)) return false;
    if (std::rename(source.c_str(), destination.c_str()) != 0 && errno != ENOENT) FailOnFile(destination, "write");
    return true;
}

}  // namespace engine
