/*
 * Builds the game's real backend client over a folder, a clock, a transport and a reachability
 * that the caller owns and must keep alive. A request of GameManagerService goes through the
 * request provider to the transport, while the services keep their files in the folder. Members
 * are built from top to bottom and take references to those above them, so their order is part of
 * the wiring. What outlasts a client lies in the folder, so a second client over the same folder
 * plays the next run of the game.
 */
#pragma once

#include "engine/platform/files.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/files/staged_file_system.h"
#include "kit/foundation/records/data_store_manager.h"
#include "rules/config/gm_config.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/backend/transport/http_transport.h"
#include "services/backend/transport/websocket_provider.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/device_uptime.h"
#include "services/settings/time_service.h"

// The network of a device that is offline: every request fails.
class NoNetwork : public backend::IHttpTransport, public settings::IReachability {
public:
    // The task is already complete when it is returned, so no frame of the main loop has to pass
    // before the caller can have the failure.
    engine::Task<backend::HttpResponse> Send(backend::HttpRequest, std::shared_ptr<backend::IBodyReceiver>) override {
        return engine::CompletedTask(backend::HttpResponse::ConnectionError("no network"));
    }
    settings::NetworkReachability Current() const override { return settings::NetworkReachability::NotReachable; }
};

// The texts that are built into the game, unless the test states others.
struct BuiltInTexts : foundation::IResourceLoader {
    std::map<std::string, std::string, std::less<>> stated;

    std::optional<std::string> LoadText(std::string_view path) const override {
        const auto found = stated.find(path);
        // A stated text goes before the file, even when it is empty. Without one, the path "a/b"
        // is read from "assets/a/b.json".
        return found != stated.end() ? found->second : engine::ReadFile("assets/" + std::string(path) + ".json");
    }
};

// The backend client of one run of the game, over the files in a folder.
struct BackendClient {
    static constexpr const char* k_domain = "dev.quorvel.invalid";

    const std::string folder;
    const engine::IDeviceClock& clock;
    backend::IHttpTransport& transport;
    const settings::IReachability& reachability;

    foundation::UnencryptedFileSystem files{folder};
    foundation::EncryptedFileSystem encryptedFiles{folder, "test", clock};
    // The encrypted account files are laid over this one and not over the folder itself, so plain
    // and encrypted account stores share one staging.
    foundation::StagedFileSystem accountFiles{folder};
    foundation::EncryptedFileSystem encryptedAccountFiles{accountFiles, "test", clock};
    foundation::DataStoreManager accountStores{accountFiles, encryptedAccountFiles};
    config::GMConfig config{foundation::StoreVendor::GooglePlay, "1.2.3"};
    config::ZendrySessionAuthFactory authFactory;
    backend::EngineHttpRequestProvider requests{transport, clock};
    settings::ConnectivityService connectivity{reachability, clock, files, encryptedFiles};
    settings::DeviceUptimeProvider uptime{clock};
    engine::Listeners<bool> focusChanged;
    settings::TimeService time{{connectivity, requests, "kq", k_domain, files, encryptedFiles, clock, uptime, focusChanged}};
    BuiltInTexts resources;
    backend::NativeWebSocketFactory sockets{"Game/1.0"};
    backend::GameManagerService gm{{config, connectivity, time, clock, requests, authFactory, k_domain, files, encryptedFiles,
                                    accountStores, accountFiles, resources, sockets}};
};
