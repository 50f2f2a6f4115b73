#pragma once

#include "kit/framework/services/deferred_initialise_service.h"

namespace backend {
class GameManagerService;
}

namespace content {
class GameDLCService;
}

namespace dlc {
class ContentEngineService;
}

namespace settings {
class RemoteSettingsService;
}

namespace bootstrap {

// Starts the downloads.
class DeferredDLCService : public framework::DeferredStepService {
public:
    explicit DeferredDLCService(content::GameDLCService& gameDlcService);
};

// Fetches what the backend offers the player and takes in its settings. From then on it does so again whenever the player changes.
class DeferredContentEngineService : public framework::BaseDeferredInitialiseService {
public:
    DeferredContentEngineService(backend::GameManagerService& gmService, dlc::ContentEngineService& contentEngine,
                                 settings::RemoteSettingsService& remoteSettings)
        : m_gmService(gmService), m_contentEngine(contentEngine), m_remoteSettings(remoteSettings) {}

    // Raised when the offers and settings for another player have come.
    engine::Listeners<> UserSwitchedEvent;

protected:
    std::unique_ptr<foundation::tasks::Sequence> CreateSequence() override;

private:
    engine::Task<> CompleteContentEngine();
    void OnIdChanged(const std::string&) { SwitchUser(); }
    engine::Task<> SwitchUser();

    backend::GameManagerService& m_gmService;
    dlc::ContentEngineService& m_contentEngine;
    settings::RemoteSettingsService& m_remoteSettings;
};

}  // namespace bootstrap
