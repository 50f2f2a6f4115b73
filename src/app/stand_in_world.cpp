#include "app/stand_in_world.h"

#include <filesystem>
#include <random>

#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "stand_ins/device/stand_in_device.h"
#include "stand_ins/server/doors/direct_door.h"
#include "stand_ins/server/doors/loopback_network.h"
#include "stand_ins/server/doors/socket_door.h"
#include "stand_ins/server/server.h"

namespace bootstrap {

namespace {

class StandInWorld {
public:
    StandInWorld(engine::Engine& engine, const StandInChoice& choice, OutsideWorld& outside)
        : m_device(engine), m_server(ServerOptions(engine), engine.Clock()), m_directDoor(m_server, engine.Clock()) {
        m_server.SetSwitch("debug-menu", choice.hasDebugMenu);
        outside.notificationPermission = m_device.notificationPermission;
        outside.analyticsPlatforms = m_device.analytics.Platforms();

        outside.store = m_device.store;
        outside.systemBrowser = m_device.browser;
        outside.authBrowser = m_device.browser;
        outside.webViews = m_device.browser;
        outside.facebook = m_device.facebook;
        outside.mediationSdk = m_device.adverts;
        outside.advertisingId = m_device.adverts;
        outside.helpDesk = m_device.helpDesk;
        outside.storeRatings = m_device.storeRatings;
        // Offscreen runs use the server in memory: they run as fast as they can, and repeat from their seed.
        if (choice.isOffline || (choice.serverAddress.empty() && engine.Options().isOffscreen)) {
            // Being offline uses the same door, switched off, and wins even when an address was
            // given.
            m_directDoor.SetOnline(!choice.isOffline);
            outside.httpTransport = m_directDoor;
            m_device.browser.UseNetwork(m_directDoor);
            outside.webSocketFactory = m_directDoor;
            outside.reachability = m_directDoor;
            return;
        }
        // Without an address, a socket is opened onto m_server and its address read back. This
        // branch leaves the outside world's HTTP transport and web socket factory as they were.
        const std::string address = choice.serverAddress.empty() ? m_socketDoor.emplace(m_server, 0).Address() : choice.serverAddress;
        outside.reachability = m_loopback.emplace(address);
        engine::WriteLog(engine::LogLevel::Info, "The stand-in server is at " + address);
    }

private:
    // The server's folder lies beside the player's, so that deleting his data doesn't wipe the server.
    static stand_ins::Server::Options ServerOptions(engine::Engine& engine) {
        // Zero counts as no seed and is replaced by a random one, so such a run can't be repeated;
        // a seed of 42 is passed on as 42.
        const std::uint64_t seed = engine.Options().seed;
        return {.dataFolder = std::filesystem::path(engine.GetFolders().PersistentData()).parent_path() / "StandInServer",
                .contentFolder = stand_ins::ContentFiles::ProjectFolder(),
                .seed = seed != 0 ? seed : std::random_device()(),
                .runsCalendar = true};
    }

    // The order matters: members are destroyed in reverse, so the doors go before the server they
    // were given.
    stand_ins::StandInDevice m_device;
    stand_ins::Server m_server;
    stand_ins::DirectDoor m_directDoor;
    std::optional<stand_ins::SocketDoor> m_socketDoor;
    std::optional<stand_ins::LoopbackNetwork> m_loopback;
};

}  // namespace

std::shared_ptr<void> StartStandIns(engine::Engine& engine, const StandInChoice& choice, OutsideWorld& outside) {
    // The pointer to void still remembers how to destroy a StandInWorld, so the type can stay
    // private to this file.
    return std::make_shared<StandInWorld>(engine, choice, outside);
}

}  // namespace bootstrap
