#pragma once

#include "services/dlc/manifests/content_manifests.h"
#include "services/dlc/manifests/manifest_provider.h"

namespace dlc {

class GMGameDLCService;
struct GameDLCManifestResponse;

// Asks the backend for the game's manifest at the start, and then every few minutes. A newer one is stored at once; the
// policies say whether the start waits for it, and whether it takes effect before the next start.
class GameContentManifestProvider : public IDlcGameManifestProvider, public engine::Living {
public:
    GameContentManifestProvider(DLCService& dlcService, const backend::IContentEngineGmSdk& gameManagerService,
                                GMGameDLCService& gameDLCService)
        : m_dlcService(dlcService), m_gameManagerService(gameManagerService), m_gameDLCService(gameDLCService) {}

    void SetUpForInitialise(ManifestProviderStartupPolicy startupManifestPolicy, ManifestProviderReloadPolicy manifestReloadPolicy,
                            DLCPlatform platform, DLCLanguage language, DLCQualityLevel dlcQualityLevel,
                            std::string gameContentVersion) override;
    engine::Task<> Initialise() override;
    bool IsUninitialised() const override { return !m_isStarted; }

    const std::string& CurrentContentVersion() const override { return m_currentContentVersion; }
    void SetCurrentContentVersion(std::string version) override { m_currentContentVersion = std::move(version); }
    void SetCurrentPlatform(DLCPlatform platform) override;
    void SetCurrentLanguage(DLCLanguage language) override;
    void SetCurrentQualityLevel(DLCQualityLevel level) override;
    void SetMinSecondsForManifestRefresh(std::int64_t seconds) override;
    void SetMaxSecondsForManifestRefresh(std::int64_t seconds) override;

    const RemoteRefreshResult& LastRemoteRefreshResult() const override { return m_lastRemoteRefreshResult; }
    ManifestSource Source() const override { return m_loadedSource; }

private:
    GameContentManifest ReadLocal() const;
    engine::Task<> Load(GameContentManifest manifest);
    // Asks the backend; true when it had a newer manifest.
    engine::Task<bool> Refresh();
    std::optional<GameContentManifest> HandleManifestResponse(const GameDLCManifestResponse& response);
    engine::Task<> CacheAndLoadRemoteManifest(GameContentManifest manifest);
    engine::Task<> RefreshRemote();
    engine::TimeSpan TakeNextWait();

    DLCService& m_dlcService;
    const backend::IContentEngineGmSdk& m_gameManagerService;
    GMGameDLCService& m_gameDLCService;
    ManifestProviderStartupPolicy m_startupManifestPolicy{};
    ManifestProviderReloadPolicy m_manifestReloadPolicy{};
    std::string m_currentContentVersion, m_currentPlatform, m_currentLanguage, m_currentAssetQuality;
    std::int64_t m_minSecondsForRefresh = 120;
    std::int64_t m_maxSecondsForRefresh = 480;
    std::uint32_t m_attemptsCount = 0;
    bool m_isStarted = false;
    RemoteRefreshResult m_lastRemoteRefreshResult;
    GameContentManifest m_currentCachedManifest;  // the newest one, which answers are compared with
    ManifestSource m_loadedSource = ManifestSource::None;
};

}  // namespace dlc
