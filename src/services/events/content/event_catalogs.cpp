/*
 * Keeps the files and texts that each event's content names, and has the download service fetch
 * the files. A new catalog goes to Update, which drops the events that are gone, stores the rest
 * and asks for their files. RetryFailedDownloads can then be called again and again with the
 * current time to give failed files another chance. Lookups go by event id first and then by the
 * id within the event, and give an empty text when either is unknown.
 */
#include "services/events/content/event_catalogs.h"

#include <algorithm>

#include "services/dlc/idlc_service.h"

namespace events {

static constexpr float k_downloadPriority = 1;
static constexpr int k_longestPause = 600;  // seconds; a file may be gone for good

template <class T>
static const T* FindOfEvent(const engine::OrderedMap<std::string, engine::OrderedMap<std::string, T>>& catalogs, std::string_view eventId,
                            std::string_view id) {
    // An empty id ends the search before the maps are asked, so it never matches an entry. The
    // result points into the catalogs and may dangle after their next update.
    const auto* const catalog = eventId.empty() || id.empty() ? nullptr : catalogs.Find(eventId);
    return catalog ? catalog->Find(id) : nullptr;
}

AssetsManager::AssetsManager(dlc::IDLCService& dlcService) : m_dlcService(dlcService) {
    dlcService.OnEventManifestUpdated.Add(this, &AssetsManager::OnManifestUpdated);
}

void AssetsManager::Update(const EventCatalog& catalog) {
    // Starts without a pause, so a failure under the new content can be retried at the next call.
    m_pause = {};
    m_assetCatalogs.RemoveIf([&](const auto& entry) { return !catalog.Contains(entry.first); });
    // Two maps with different lives: this one is rebuilt and holds only what the catalog lists
    // now, while m_assetCatalogs keeps earlier assets of events that remain. If an event listed a
    // and b and now lists only a, the path of b can still be found, but only a has to be
    // installed.
    m_listedAssets.Clear();
    for (const auto& [id, model] : catalog) {
        for (const dlc::AssetsModel& asset : model.Assets) {
            // Allows another download of files that failed: the reason may be gone, and an event doesn't begin without its files.
            m_dlcService.ResetDLCFileErrorState(asset.href);
            m_listedAssets[id].Set(asset.rel, asset);
            m_assetCatalogs[id].Set(asset.rel, asset);
        }
    }
    // Comes last because it walks m_listedAssets, which the loops have just filled.
    RequestFiles();
}

void AssetsManager::RequestFiles() {
    for (const auto& [id, assets] : m_listedAssets) {
        for (const auto& [rel, asset] : assets) m_dlcService.SetDLCFileDownloadPriority(asset.href, k_downloadPriority);
    }
}

// Resets each listed file whose download failed, then asks for all listed files again. Files with
// other errors are left as they are.
void AssetsManager::RetryFailedDownloads(engine::DateTime now) {
    if (!m_pause.IsOver(now)) return;
    bool hasFailed = false;
    for (const auto& [id, assets] : m_listedAssets) {
        for (const auto& [rel, asset] : assets) {
            if (m_dlcService.GetDLCFileError(asset.href) != dlc::DLCFile::ErrorType::DownloadFailure) continue;
            m_dlcService.ResetDLCFileErrorState(asset.href);
            hasFailed = true;
        }
    }
    // With no failure the pause stays untouched, so the next call looks again without waiting.
    if (!hasFailed) return;
    RequestFiles();
    // Starts the wait before the next round, with k_longestPause as its limit, so that files that
    // keep failing aren't asked for on every call.
    m_pause.OnResult(/*isSuccess*/ false, now, k_longestPause);
}

void AssetsManager::Clear() {
    m_assetCatalogs.Clear();
    m_listedAssets.Clear();
}

bool AssetsManager::AllAssetsInstalledForEvent(std::string_view eventId) const {
    const EventAssetsCatalog* const assets = m_listedAssets.Find(eventId);
    // True for an event that lists no files, since it has nothing to wait for. One file in any
    // other state makes it false.
    return !assets || std::ranges::all_of(*assets, [this](const auto& asset) {
        return m_dlcService.GetDLCFileState(asset.second.href) == dlc::DLCFile::FSMState::Installed;
    });
}

std::string AssetsManager::GetAssetPath(std::string_view eventId, std::string_view assetId) const {
    const dlc::AssetsModel* const asset = FindOfEvent(m_assetCatalogs, eventId, assetId);
    return asset ? m_dlcService.GetDLCFileInstallationPath(asset->href) : std::string();
}

void TextManager::Update(const EventCatalog& catalog) {
    // Removes whole events only. Within an event that remains, new texts are set over the old, and
    // a text that is no longer listed can still be found.
    m_textCatalogs.RemoveIf([&](const auto& entry) { return !catalog.Contains(entry.first); });
    for (const auto& [id, model] : catalog) {
        for (const dlc::LocaleTextModel& text : model.LocaleText) m_textCatalogs[id].Set(text.rel, text.text);
    }
}

std::string TextManager::GetLocalisedText(std::string_view eventId, std::string_view textId) const {
    const std::string* const text = FindOfEvent(m_textCatalogs, eventId, textId);
    return text ? *text : std::string();
}

}  // namespace events
