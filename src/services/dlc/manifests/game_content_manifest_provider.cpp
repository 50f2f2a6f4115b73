/*
 * Chooses between the local and the backend's manifest of the game at the start, then polls the
 * backend for newer ones. Refresh asks, HandleManifestResponse judges the answer against
 * m_currentCachedManifest, and CacheAndLoadRemoteManifest saves what is newer and perhaps loads
 * it. SetUpForInitialise has to come before Initialise, which reads the policies and sends the
 * filters set there.
 */
#include "services/dlc/manifests/game_content_manifest_provider.h"

#include "services/dlc/dlc_service.h"
#include "services/dlc/manifests/dlc_file_flags.h"
#include "services/dlc/manifests/gm_game_dlc_service.h"

namespace dlc {

using engine::Task;
using engine::TimeSpan;

namespace {

constexpr double k_gmAuthSecondsForRefresh = 5;

// The backend takes one word per filter, so only the lowest flag counts: platform bits 0 and 1
// together give "ios". No flags give an empty word, which is then left out of the query.
std::string FirstWord(const std::vector<std::string>& words) { return words.empty() ? "" : words.front(); }
// Keeps a wait between a second and an hour: 0 becomes 1, and 7200 becomes 3600.
std::int64_t BoundedRefreshSeconds(std::int64_t seconds) { return std::clamp<std::int64_t>(seconds, 1, 3600); }

}  // namespace

void GameContentManifestProvider::SetUpForInitialise(ManifestProviderStartupPolicy startupManifestPolicy,
                                                     ManifestProviderReloadPolicy manifestReloadPolicy, DLCPlatform platform,
                                                     DLCLanguage language, DLCQualityLevel dlcQualityLevel,
                                                     std::string gameContentVersion) {
    SetCurrentPlatform(platform);
    SetCurrentLanguage(language);
    SetCurrentQualityLevel(dlcQualityLevel);
    m_currentContentVersion = std::move(gameContentVersion);
    m_manifestReloadPolicy = manifestReloadPolicy;
    m_startupManifestPolicy = startupManifestPolicy;
}

void GameContentManifestProvider::SetCurrentPlatform(DLCPlatform platform) {
    m_currentPlatform = FirstWord(DLCFileFlags::PlatformFlagsToStrings(platform));
}

void GameContentManifestProvider::SetCurrentLanguage(DLCLanguage language) {
    m_currentLanguage = FirstWord(DLCFileFlags::LanguageFlagsToStrings(language));
}

void GameContentManifestProvider::SetCurrentQualityLevel(DLCQualityLevel level) {
    m_currentAssetQuality = FirstWord(DLCFileFlags::QualityLevelFlagsToStrings(level));
}

void GameContentManifestProvider::SetMinSecondsForManifestRefresh(std::int64_t seconds) {
    m_minSecondsForRefresh = BoundedRefreshSeconds(seconds);
}

void GameContentManifestProvider::SetMaxSecondsForManifestRefresh(std::int64_t seconds) {
    m_maxSecondsForRefresh = BoundedRefreshSeconds(seconds);
}

Task<> GameContentManifestProvider::Initialise() {
    // Set before the first wait, so a second call returns at once, even while the first is still
    // loading.
    if (std::exchange(m_isStarted, true)) co_return;
    const GameContentManifest local = ReadLocal();
    const bool isMock = local.source == ManifestSource::EmbeddedMock;
    const bool isLocalFirst = isMock || m_startupManifestPolicy == ManifestProviderStartupPolicy::LocalOverRemote;
    if (isLocalFirst) co_await Load(local);
    if (isMock) co_return;
    // When the backend goes first, the local manifest isn't cached yet, so even an answer with the
    // local version's name counts as newer. The local one is loaded only if nothing came of the
    // request.
    if (!co_await Refresh() && !isLocalFirst) co_await Load(local);
    // Not awaited, as the loop has no exit and Initialise would never finish.
    RefreshRemote();
}

GameContentManifest GameContentManifestProvider::ReadLocal() const {
    const DLCEnvironment& environment = m_dlcService.Environment();
    return GameContentManifest::TryLoadFromDisk(environment.resourcesFolder, environment.savedLists);
}

Task<> GameContentManifestProvider::Load(GameContentManifest manifest) {
    // Without a manifest, the one that is loaded and its source stay as they are.
    if (manifest.source == ManifestSource::None) co_return;
    m_currentCachedManifest = manifest;
    co_await m_dlcService.LoadDLCManifest(std::make_shared<GameContentManifest>(manifest));
    // Set after the wait, so Source() names the earlier manifest until the new one is loaded.
    m_loadedSource = manifest.source;
}

Task<bool> GameContentManifestProvider::Refresh() {
    const auto answer =
        m_gameDLCService.GetDLCManifestDataAsync(m_currentContentVersion, m_currentPlatform, m_currentLanguage, m_currentAssetQuality);
    co_await engine::WhenAny(answer);  // no answer comes when the device's player changes during the wait
    // HandleManifestResponse isn't reached here, so LastRemoteRefreshResult keeps its earlier
    // value.
    if (answer.Status() != engine::TaskStatus::Done) co_return false;
    const auto newer = HandleManifestResponse(answer.Result());
    if (newer) co_await CacheAndLoadRemoteManifest(*newer);
    co_return newer.has_value();
}

Task<> GameContentManifestProvider::CacheAndLoadRemoteManifest(GameContentManifest manifest) {
    // Remembered even if it isn't loaded now; otherwise the next poll would take the same manifest
    // for a new one.
    m_currentCachedManifest = manifest;
    manifest.SaveInPermanentStorage(m_dlcService.Environment().savedLists);
    // With nothing loaded yet, the reload policy doesn't matter. Otherwise a manifest that may not
    // take effect immediately stays on the device for the next start.
    if (m_loadedSource == ManifestSource::None || m_manifestReloadPolicy == ManifestProviderReloadPolicy::Immediately)
        co_await Load(std::move(manifest));
}

std::optional<GameContentManifest> GameContentManifestProvider::HandleManifestResponse(const GameDLCManifestResponse& response) {
    const ManifestDataModel& remote = response.versionedManifest;
    // Cleared first, so an answer that brings nothing newer also counts as a success.
    m_lastRemoteRefreshResult = {};
    if (response.WasError) {
        m_lastRemoteRefreshResult = {true, response.StatusCode, response.ErrorMessage};
    } else if (!remote.allFilesProcessed) {
        m_lastRemoteRefreshResult = {
            true, 0, "The server has not finished processing all files yet, the manifest is ready but cannot be used. Please retry later."};
    } else if (remote.versionName != m_currentCachedManifest.version_name || remote.updatedAt > m_currentCachedManifest.updated_at) {
        // Another version name is enough, even with an earlier date, so that a change of content
        // version gets through. Under the same name only a later date counts; an equal one gives
        // nullopt.
        return GameContentManifest(remote);
    }
    return std::nullopt;
}

Task<> GameContentManifestProvider::RefreshRemote() {
    for (;;) {
        // Waits before asking, because Initialise has just sent a request.
        co_await engine::Delay(m_dlcService.Environment().clock, TakeNextWait());
        co_await engine::WhenAny(Refresh());  // a failed refresh is ignored; the next one may work
    }
}

TimeSpan GameContentManifestProvider::TakeNextWait() {
    // Without a signed-in player or a version a request can't succeed, so this looks again after 5
    // seconds and doesn't count an attempt.
    if (!m_gameManagerService.Authenticated() || m_currentContentVersion.empty()) return TimeSpan::Seconds(k_gmAuthSecondsForRefresh);
    // The back-off works with points in time; taking the same start off again leaves the span to
    // wait.
    const engine::DateTime start;
    return backend::BackOffFunctions::FullJitterBackOff(start + TimeSpan::Seconds(static_cast<double>(m_minSecondsForRefresh)),
                                                        m_attemptsCount++, m_minSecondsForRefresh, m_maxSecondsForRefresh,
                                                        m_dlcService.Environment().random) -
           start;
}

}  // namespace dlc
