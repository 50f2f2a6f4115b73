#pragma once

#include "engine/base/random.h"
#include "services/backend/backend_client.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/dlc/dlc_service.h"
#include "services/dlc/manifests/dlc_manifest_provider_factory.h"

// The backend client of one run, with the content engine and the download service on top. It knows one kind of event.
struct DownloadClient {
    static constexpr const char* k_raceType = "application/vnd.quorvel.events.race.event.kq.v1+json";

    BackendClient backend;
    const std::string resourcesFolder;
    engine::IDeviceClock& clock;
    const bool useChecksums = false;

    engine::Random random{1};
    dlc::ContentEngineService content{backend.connectivity, backend.time,           backend.gm,          k_raceType, 300,
                                      backend.files,        backend.encryptedFiles, backend.focusChanged};
    dlc::DLCService downloads{dlc::DlcManifestProviderFactory(backend.gm, backend.gm.GameDLCService(), content),
                              {"PrePackedContent"},
                              useChecksums,
                              {backend.files, backend.transport, clock, random, resourcesFolder}};

    void RunFrame() {
        backend.connectivity.HandleUpdate(0);
        content.HandleUpdate(0);
        downloads.HandleUpdate(0);
        engine::MainLoop::Current().BeginFrame();
        engine::MainLoop::Current().Pass();
    }
};
