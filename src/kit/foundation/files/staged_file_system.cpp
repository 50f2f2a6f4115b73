#include "kit/foundation/files/staged_file_system.h"

#include <filesystem>
#include <mutex>
#include <optional>
#include <thread>

#include "kit/foundation/files/new_file.h"

namespace foundation {

namespace fs = std::filesystem;

struct StagedFileSystem::Worker {
    struct Move {
        std::string from, to;
        int save;
    };

    std::mutex lock;
    std::thread thread;
    bool isRunning = false;
    std::optional<Move> next;
    int lastSave = 0;

    void Run() {
        while (const std::optional<Move> move = TakeNext()) {
            const int file = open(move->from.c_str(), O_RDONLY | O_CLOEXEC);
            const bool isOnDevice = file >= 0 && fsync(file) == 0;
            if (file >= 0) close(file);
            const std::lock_guard guard(lock);
            if (move->save != lastSave) continue;  // the next move takes what has been saved since
            // When it fails both files stay, and the new one is read first.
            if (!isOnDevice || std::rename(move->from.c_str(), move->to.c_str()) != 0) {
                engine::WriteLog(engine::LogLevel::Error, "Can't write " + move->to + ": " + std::strerror(errno));
            }
        }
    }

    std::optional<Move> TakeNext() {
        const std::lock_guard guard(lock);
        isRunning = next.has_value();
        return std::exchange(next, std::nullopt);
    }
};

StagedFileSystem::StagedFileSystem(std::string persistentDataPath)
    : UnencryptedFileSystem(std::move(persistentDataPath)), m_worker(std::make_unique<Worker>()) {}

StagedFileSystem::~StagedFileSystem() { WaitForDevice(); }

void StagedFileSystem::WaitForDevice() const {
    if (m_worker->thread.joinable()) m_worker->thread.join();
}

void StagedFileSystem::SaveFile(std::string_view relativePath, std::string_view bytes) {
    const std::string path = CheckedPath(relativePath);
    const std::string unfinished = path + ".new";
    fs::create_directories(fs::path(path).parent_path());
    NewFile file(unfinished);
    file.Write(bytes);
    file.Close();

    const std::lock_guard guard(m_worker->lock);
    fs::rename(unfinished, path);
    ++m_worker->lastSave;
}

void StagedFileSystem::ReplaceFileLater(std::string_view source, std::string_view destination) {
    const std::lock_guard guard(m_worker->lock);
    m_worker->next = {CheckedPath(source), CheckedPath(destination), m_worker->lastSave};
    if (std::exchange(m_worker->isRunning, true)) return;
    WaitForDevice();
    m_worker->thread = std::thread(&Worker::Run, m_worker.get());
}

}  // namespace foundation
