#pragma once

#include <string>

#include "engine/base/waits.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/files/file_system.h"

namespace backend {
class IHttpTransport;
}

namespace engine {
class DataError;
class Random;
}  // namespace engine

namespace dlc {

// What downloading needs of the device.
struct DLCEnvironment {
    foundation::IFileSystem& fileSystem;  // the plain, unencrypted files in the player's data folder
    foundation::IFileSystem& savedLists;  // the same folder, for the manifests, which are saved during play
    backend::IHttpTransport& transport;
    engine::IDeviceClock& clock;
    engine::Random& random;
    std::string resourcesFolder;  // the folder of the files that the app ships with

    // Runs `work(fileSystem)` on a worker. It may outlive whoever started it, so it gets a file system of its own and
    // holds copies of its paths.
    template <class Work>
    auto Run(Work work) const {
        return engine::OnWorker([root = fileSystem.GetPath(""), work] {
            foundation::UnencryptedFileSystem own(root);
            return work(own);
        });
    }
};

// The log of all classes of the download service. It is safe on workers.
const foundation::IDebug& DLCLog();
// Logs a text that is no JSON, or doesn't fit its model.
void LogMalformed(const engine::DataError& error, const std::string& text);

}  // namespace dlc
