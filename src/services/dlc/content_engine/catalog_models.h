#pragma once

#include <functional>

#include "engine/base/ordered.h"
#include "services/dlc/content_engine/content_responses.h"
#include "services/settings/remote_content_provider.h"

// What the content engine offers a player, as it is kept on the device and handed out.
namespace dlc {

// The labels under which analytics know an entry.
struct AnalyticsModel {
    std::string experimentId;
    std::string package_id;
    std::string segmentId;
    std::string experimentLabel;

    static AnalyticsModel From(const AnalyticsContentModel& wire);
    std::string GetBaseAnalyticsId() const { return package_id + ">" + segmentId + ">" + experimentId; }
    void Describe(engine::Fields& f);
};

struct AnalyticsModelEvent : AnalyticsModel {
    int iteration = 0;
    std::string eventName;
    std::string packageInstanceUuid;

    static AnalyticsModelEvent CreateAnalyticsModelEvent(const AnalyticsContentModelEvent& wire);
    std::string GetAnalyticsId() const { return GetBaseAnalyticsId() + ">" + std::to_string(iteration) + ">" + eventName; }
    void Describe(engine::Fields& f);
};

struct AnalyticsModelOta : AnalyticsModel {
    std::string iteration;
    std::string otaName;

    static AnalyticsModelOta CreateAnalyticsModelEvent(const AnalyticsContentModelOta& wire);
    std::string GetAnalyticsId() const { return GetBaseAnalyticsId() + ">" + iteration + ">" + otaName; }
    void Describe(engine::Fields& f);
};

struct BaseDataModel {
    std::string ContentId;  // the address in the entry's link "self"; the catalog's key for the entry
    std::string StartAt;    // as the backend sent it
    std::string EndAt;
    std::string ContentDataUrl;

    void Describe(engine::Fields& f);
};

struct EventPlayerDataModel {
    std::string PlayerDataUrl;
    std::string CollectableItemId;
    std::string LeagueUrl;
    std::string ClansLeaderboardUrl;
    std::string GiveawayUrl;

    void Describe(engine::Fields& f);
};

struct EventModel : BaseDataModel {
    EventContentResponse::Components Content;
    std::vector<AssetsModel> Assets;
    std::vector<LocaleTextModel> LocaleText;
    AnalyticsModelEvent ContentAnalyticsId;
    EventPlayerDataModel PlayerData;
    engine::Value CustomPayload = engine::Value::Object();  // null when the backend sent none
    std::string ContentType;                                // the media type of the event's content, which names the kind of event
    bool RequestFailed = false;                             // the event couldn't be fetched, and only its id is known
    int CatalogsWithoutIt = 0;                              // how many catalogs have come since the backend last listed it

    void Describe(engine::Fields& f);
};

struct OTAModel : BaseDataModel {
    AnalyticsModelOta ContentAnalyticsId;
    JsonPayloadContentModel JsonData;
    ZipPayloadContentModel ZipData;
    std::string Type;  // the type of the payload, which tells whether JsonData or ZipData is used

    void Describe(engine::Fields& f);
};

template <class Entry>
struct CatalogModel {
    engine::OrderedMap<std::string, Entry> Catalog;  // by content id

    // Add the labels, or the ids, of all entries to a list.
    void GetExperimentLabels(engine::OrderedSet<std::string>& labels) const {
        for (const auto& [id, entry] : Catalog) {
            if (!entry.ContentAnalyticsId.experimentLabel.empty()) labels.Add(entry.ContentAnalyticsId.experimentLabel);
        }
    }
    void GetAnalyticsIds(std::vector<std::string>& ids) const {
        for (const auto& [id, entry] : Catalog) ids.push_back(entry.ContentAnalyticsId.GetAnalyticsId());
    }
};

struct EventCatalogModel : CatalogModel<EventModel> {
    engine::OrderedSet<std::string> UnfetchedIds;  // events that the backend lists, but whose content has never come

    bool IsListed(std::string_view id) const { return Catalog.Contains(id) || UnfetchedIds.Contains(id); }
    void Describe(engine::Fields& f);
};

struct OTACatalogModel : CatalogModel<OTAModel>, settings::IOtaCatalog {
    bool RequestFailed = false;  // true when an item couldn't be fetched, which leaves the fetched catalog empty
    // Settings whose conditions can't be read, so that nobody knows for whom they are. Players who have them keep them; nobody else
    // gets them, as the conditions may exclude him.
    engine::OrderedMap<std::string, std::string> UndecidedTypes;  // by id

    settings::DataModelList BuildSettingsList(const settings::GameSettingsDataModelProvider& provider) const override;
    // Reads the settings of an entry; none for a package, for settings that this game doesn't know, and, logged, for those that don't fit
    // their model.
    static std::shared_ptr<settings::GameSettingsDataModel> GetSettingsModelFromOTAModel(
        const OTAModel& item, const settings::GameSettingsDataModelProvider& provider);
    void FillGapsFrom(const OTACatalogModel& earlier, const settings::GameSettingsDataModelProvider& knownSettings);
    void Describe(engine::Fields& f);
};

enum class DataSource { None, Remote };

class ContentCatalogModel : public settings::IContentCatalogModel {
public:
    EventCatalogModel EventCatalog;
    OTACatalogModel OtaCatalog;
    std::string UserId;
    dlc::DataSource DataSource = dlc::DataSource::None;
    int Fetch = 0;  // the number of the fetch, in this run, that brought the catalog; 0 for a stored one

    ContentCatalogModel() = default;
    explicit ContentCatalogModel(std::string userId) : UserId(std::move(userId)) {}

    bool IsRemote() const override { return DataSource == dlc::DataSource::Remote; }
    const std::string& PlayerId() const override { return UserId; }
    const OTACatalogModel& GetOtaCatalog() const override { return OtaCatalog; }
    bool HasSettings() const override { return IsRemote() && !OtaCatalog.RequestFailed; }
    // The labels of all content for experiments and for analytics, each once, the events' first.
    std::vector<std::string> GetExperimentLabels() const;
    std::vector<std::string> GetAnalyticsIds() const;

    // What couldn't be fetched for this catalog, and settings that can't be read over the known ones, are taken from an earlier one. What
    // neither has is left out.
    void FillGapsFrom(const ContentCatalogModel& earlier, const settings::GameSettingsDataModelProvider& knownSettings);
    // Takes over events of this player that the backend has ceased to list, if they are still needed.
    void KeepNeededEvents(const ContentCatalogModel& earlier, const std::function<bool(const EventModel& event)>& isNeeded);

    void Describe(engine::Fields& f);

private:
    bool m_writtenIsRemote = false;
};

}  // namespace dlc
