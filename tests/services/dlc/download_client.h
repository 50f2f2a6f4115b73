#pragma once

#include "engine/base/random.h"
#include "services/backend/backend_client.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/dlc/dlc_service.h"
#include "services/dlc/manifests/dlc_manifest_provider_factory.h"

// The file system of a slow device: what is saved reaches its place only when somebody reads it, or when the run ends.
class SlowFileSystem : public foundation::UnencryptedFileSystem {
public:
    using UnencryptedFileSystem::UnencryptedFileSystem;
    ~SlowFileSystem() override { PlaceAll(); }

    void ReplaceFileLater(std::string_view source, std::string_view destination) override {
        m_moves.emplace_back(GetPath(source), GetPath(destination));
    }

protected:
    void WaitForFile(const std::string&) const override { PlaceAll(); }

private:
    void PlaceAll() const {
        for (const auto& [source, destination] : std::exchange(m_moves, {})) std::rename(source.c_str(), destination.c_str());
    }

    mutable std::vector<std::pair<std::string, std::string>> m_moves;
};

// The backend client of one run, with the content engine and the download service on top. It knows one kind of event.
struct DownloadClient {
    static constexpr const char* k_raceType = "application/vnd.quorvel.events.race.event.kq.v1+json";

    BackendClient backend;
    const std::string resourcesFolder;
    engine::IDeviceClock& clock;
    const bool useChecksums = false;

    engine::Random random{1};
    SlowFileSystem savedLists{backend.folder};
    dlc::ContentEngineService content{backend.connectivity, backend.time,           backend.gm,          k_raceType, 300,
                                      backend.files,        backend.encryptedFiles, backend.focusChanged};
    dlc::DLCService downloads{dlc::DlcManifestProviderFactory(backend.gm, backend.gm.GameDLCService(), content),
                              {"PrePackedContent"},
                              useChecksums,
                              {backend.files, savedLists, backend.transport, clock, random, resourcesFolder}};

    void RunFrame() {
        backend.connectivity.HandleUpdate(0);
        content.HandleUpdate(0);
        downloads.HandleUpdate(0);
        engine::MainLoop::Current().BeginFrame();
        engine::MainLoop::Current().Pass();
    }
};
