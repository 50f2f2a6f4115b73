#pragma once

namespace engine {
class Preferences;
}

namespace debug {

// Whether a tester has given the password on this device. It spares him the next time.
class DebugMenuStorage {
public:
    static constexpr const char* k_storageKey = "Quorvel_Debug_Player";

    static bool IsDebugPlayer(const engine::Preferences& preferences);
    static void SetIsDebugPlayer(engine::Preferences& preferences, bool isDebugPlayer);
};

}  // namespace debug
