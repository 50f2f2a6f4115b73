#pragma once

#include <condition_variable>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/base/job_thread.h"

namespace engine {

// For files that are saved in the middle of frames: each is written beside its old version and then put in its place. Neither call waits
// for the device, which may take longer than a frame. When the program ends, all that was saved is there, if still beside the old
// version, so whoever reads looks there first. When the battery dies, a version that isn't in its place yet may be missing or damaged,
// but the old one is there. They are put in their places in the order in which they were saved.
class StagedFiles {
public:
    // Writes a whole file, in a folder that exists; throws when the device has no room.
    void Save(const std::string& path, std::string_view bytes);
    // Moves a file so saved over its old version as soon as its bytes have reached the device.
    void ReplaceLater(const std::string& source, const std::string& destination);
    // Waits until everything is in its place.
    void WaitForDevice() const { m_worker.WaitFor(m_lastMove); }

private:
    void Place(const std::string& source, const std::string& destination);
    // Waits until the newest version has reached the device. False when an earlier move has taken it along.
    bool TakeNewest(const std::string& source);

    std::mutex m_lock;
    std::condition_variable m_isPlaced;
    std::string m_placing;  // the file that is being moved, and can't be saved just now

    JobThread::Ticket m_lastMove = 0;
    mutable JobThread m_worker;
};

}  // namespace engine
