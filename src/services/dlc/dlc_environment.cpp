/*
 * Holds the download classes' shared log and the wording for data that can't be used.
 */
#include "services/dlc/dlc_environment.h"

#include "engine/data/value.h"
#include "services/dlc/dlc_service.h"

namespace dlc {

const foundation::IDebug& DLCLog() {
    // Made on the first call, and only once even if several threads call together.
    static const auto debug = foundation::DebugManager::GetDebug<DLCService>();
    return debug;
}

void LogMalformed(const engine::DataError& error, const std::string& text) {
    const bool isJson = !dynamic_cast<const engine::SyntaxError*>(&error);
    DLCLog().ErrorFormat("[DLCService] {}Malformed data! Error: '{}', Data: '{}",
                         isJson ? "Data validation failed!" : "Deserialisation failed! ", error.what(), text);
}

}  // namespace dlc
