#pragma once

#include "engine/base/living.h"
#include "engine/base/task.h"
#include "kit/framework/time/pause.h"
#include "services/dlc/content_engine/catalog_models.h"

namespace dlc {
class IDLCService;
}

// The files and texts that come with events. What an event once had stays for as long as it is listed.
namespace events {

using EventCatalog = engine::OrderedMap<std::string, dlc::EventModel>;

class AssetsManager : public engine::Living {
public:
    explicit AssetsManager(dlc::IDLCService& dlcService);

    // Follows the catalog, and puts the events' files ahead of other downloads.
    void Update(const EventCatalog& catalog);
    // Called now and then: allows another download of files that couldn't be fetched, each time after a longer pause.
    void RetryFailedDownloads(engine::DateTime now);
    void Clear();

    // Whether all the files that the event has now are on the device.
    bool AllAssetsInstalledForEvent(std::string_view eventId) const;
    // Where an asset lies; empty for an unknown one.
    std::string GetAssetPath(std::string_view eventId, std::string_view assetId) const;

private:
    using EventAssetsCatalog = engine::OrderedMap<std::string, dlc::AssetsModel>;

    // Requests the events' files anew: the download service knows them only from its own manifest, which may come later than the
    // catalog.
    void OnManifestUpdated(std::vector<engine::Task<>>&) { RequestFiles(); }
    void RequestFiles();

    dlc::IDLCService& m_dlcService;
    engine::OrderedMap<std::string, EventAssetsCatalog> m_assetCatalogs;
    // the assets that the events have now; m_assetCatalogs also has those of the past
    engine::OrderedMap<std::string, EventAssetsCatalog> m_listedAssets;
    framework::PauseAfterFailures m_pause;
};

class TextManager {
public:
    void Update(const EventCatalog& catalog);
    void Clear() { m_textCatalogs.Clear(); }

    // The text; empty for an unknown one.
    std::string GetLocalisedText(std::string_view eventId, std::string_view textId) const;

private:
    using TextCatalog = engine::OrderedMap<std::string, std::string>;

    engine::OrderedMap<std::string, TextCatalog> m_textCatalogs;
};

}  // namespace events
