#pragma once

#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/job_thread.h"

namespace engine {

// For files that are saved in the middle of frames: each is written beside its old version and then put in its place. Neither call waits
// for the device, which may take longer than a frame. When the program ends, all that was saved is there, if still beside the old
// version, so whoever reads looks there first. When the battery dies, a version that isn't in its place yet may be missing or damaged,
// but the old one is there. They are put in their places in the order in which they were saved, but a file that is saved again while it
// waits keeps its turn: its newest version may be in place before others that are older.
class StagedFiles {
public:
    // Writes a whole file, in a folder that exists; throws when the device has no room.
    void Save(const std::string& path, std::string_view bytes);
    // Moves a file so saved over its old version as soon as its bytes have reached the device.
    void ReplaceLater(const std::string& source, const std::string& destination);
    // Waits until everything is in its place; false when the device has refused some of it.
    bool WaitForDevice() const;
    // Waits until this file is in its place. The path may be that of the staged or of the final file.
    void WaitForFile(const std::string& path) const;

private:
    // Moves the staged file into its place; false when it was saved again meanwhile.
    bool TryPlace(const std::string& source, const std::string& destination);

    // keeps a file from being saved again between the moment when it has reached the device and its move
    mutable std::mutex m_lock;
    std::set<std::string> m_refused;  // staged files whose last move into their place has failed
    JobThread::Ticket m_lastMove = 0;
    std::unordered_map<std::string, JobThread::Ticket> m_lastMoves;  // by path
    mutable JobThread m_worker;
};

}  // namespace engine
