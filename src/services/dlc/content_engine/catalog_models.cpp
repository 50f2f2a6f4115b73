/*
 * Builds the analytics labels from the backend's answers, names the catalog's fields for storage,
 * and mends a new catalog from an earlier one. FillGapsFrom replaces what failed or can't be read,
 * and KeepNeededEvents takes over events that are no longer listed; both read the earlier catalog
 * and change their own. GetSettingsModelFromOTAModel reads an entry's settings, both for the list
 * that is handed out and for the check during mending. Failed events stay in a catalog, marked,
 * until FillGapsFrom has run.
 */
#include "services/dlc/content_engine/catalog_models.h"

#include "engine/data/fields.h"
#include "services/dlc/content_engine/content_engine_log.h"

namespace dlc {

using engine::FieldStyle;

AnalyticsModel AnalyticsModel::From(const AnalyticsContentModel& wire) {
    return {wire.experimentId, wire.packageId, wire.segmentId, wire.experimentLabel};
}

void AnalyticsModel::Describe(engine::Fields& f) {
    f("experiment-id", experimentId, FieldStyle::Required);
    f("package_id", package_id, FieldStyle::Required);
    f("segment-id", segmentId, FieldStyle::Required);
    f("experiment-label", experimentLabel);
}

AnalyticsModelEvent AnalyticsModelEvent::CreateAnalyticsModelEvent(const AnalyticsContentModelEvent& wire) {
    return {From(wire), wire.iteration, wire.eventName, wire.packageInstanceUuid};
}

void AnalyticsModelEvent::Describe(engine::Fields& f) {
    AnalyticsModel::Describe(f);
    f("iteration", iteration, FieldStyle::Required);
    f("event-name", eventName, FieldStyle::Required);
    f("package-instance-uuid", packageInstanceUuid, FieldStyle::Required);
}

AnalyticsModelOta AnalyticsModelOta::CreateAnalyticsModelEvent(const AnalyticsContentModelOta& wire) {
    return {From(wire), wire.iteration, wire.otaName};
}

void AnalyticsModelOta::Describe(engine::Fields& f) {
    AnalyticsModel::Describe(f);
    f("iteration", iteration, FieldStyle::Required)("ota-name", otaName, FieldStyle::Required);
}

void BaseDataModel::Describe(engine::Fields& f) {
    f("ContentId", ContentId)("StartAt", StartAt)("EndAt", EndAt)("ContentDataUrl", ContentDataUrl);
}

void EventPlayerDataModel::Describe(engine::Fields& f) {
    f("PlayerDataUrl", PlayerDataUrl)("CollectableItemId", CollectableItemId)("LeagueUrl", LeagueUrl);
    f("ClansLeaderboardUrl", ClansLeaderboardUrl)("GiveawayUrl", GiveawayUrl);
}

void EventModel::Describe(engine::Fields& f) {
    BaseDataModel::Describe(f);
    f("Content", Content)("Assets", Assets)("LocaleText", LocaleText)("ContentAnalyticsId", ContentAnalyticsId);
    f("PlayerData", PlayerData)("CustomPayload", CustomPayload)("ContentType", ContentType)("RequestFailed", RequestFailed);
    f("CatalogsWithoutIt", CatalogsWithoutIt, FieldStyle::OmitDefault);
}

void OTAModel::Describe(engine::Fields& f) {
    BaseDataModel::Describe(f);
    f("ContentAnalyticsId", ContentAnalyticsId)("JsonData", JsonData)("ZipData", ZipData)("Type", Type);
}

void EventCatalogModel::Describe(engine::Fields& f) { f("Catalog", Catalog)("UnfetchedIds", UnfetchedIds); }

settings::DataModelList OTACatalogModel::BuildSettingsList(const settings::GameSettingsDataModelProvider& provider) const {
    settings::DataModelList models;
    for (const auto& [id, item] : Catalog) {
        if (auto model = GetSettingsModelFromOTAModel(item, provider)) {
            models.push_back(std::move(model));
        } else if (item.Type == OTAContentResponse::k_otaJsonTypeKey) {
            // Also follows the error for settings that couldn't be read. Entries of another type,
            // such as packages, are passed over in silence.
            ContentEngineLog().WarnFormat("[RemoteSettingsService] Settings of the type '{}' change nothing", item.JsonData.type);
        }
    }
    return models;
}

std::shared_ptr<settings::GameSettingsDataModel> OTACatalogModel::GetSettingsModelFromOTAModel(
    const OTAModel& item, const settings::GameSettingsDataModelProvider& provider) {
    const engine::Value& payload = item.JsonData.payload;
    const auto present = provider.TryGetEntry(item.JsonData.type);
    if (item.Type != OTAContentResponse::k_otaJsonTypeKey || !present || payload.IsNull()) return nullptr;
    // A payload may be JSON within a text or a value already parsed. Both become text, so that one
    // path reads them and the error report can quote it.
    const std::string text = payload.IsText() ? payload.AsText() : engine::WriteJson(payload);
    const auto report = [&](std::string_view kind, const std::exception& error) {
        ContentEngineLog().ErrorFormat("[RemoteSettingsService] Impossible to deserialise the remote data '{}'.{}: {}: {}", text, kind,
                                       item.JsonData.type, error.what());
    };
    try {
        const auto model = present->modelClass.Deserialise(engine::ParseJson(text), *present->model);
        model->DataSource = settings::GameSettingsDataModel::Source::Remote;
        model->TypeAndVersion = item.JsonData.type;
        return model;
    } catch (const engine::SyntaxError& error) {
        report(" The Json is malformed", error);
    } catch (const engine::DataError& error) {
        report("The Json doesn't match some deserialisation rules", error);
    }
    return nullptr;
}

static engine::Value PayloadOf(const OTAModel& item) {
    const engine::Value& payload = item.JsonData.payload;
    return payload.IsText() ? engine::ParseJson(payload.AsText()) : payload;
}

// The members of the settings that counted until now: each as the studio stated it last, else as it is built in.
static engine::Value StatedBy(engine::Maybe<const OTAModel> before, const settings::GameSettingsDataModelProvider::Entry& known) {
    engine::Value stated = known.model->Stated;
    const engine::Value payload = before ? PayloadOf(*before) : engine::Value::Object();
    // What was published wins: with {a: 1, b: 2} built in and {b: 3} in the earlier entry, the
    // result is {a: 1, b: 3}.
    for (const auto& [name, value] : payload.AsObject()) stated.Set(name, value);
    return stated;
}

// The settings without entries that can't be read, where these stand in lists of independent things. None when they still can't be
// read.
static std::optional<OTAModel> WithReadableEntries(OTAModel item, engine::Maybe<const OTAModel> before,
                                                   const settings::GameSettingsDataModelProvider::Entry& known) {
    try {
        item.JsonData.payload = known.modelClass.WithReadableEntries(PayloadOf(item), StatedBy(before, known));
        // Read just as a test: the model is dropped, and a DataError here means that leaving out
        // entries wasn't enough.
        known.modelClass.Deserialise(item.JsonData.payload, *known.model);
        return item;
    } catch (const engine::DataError&) {
        return std::nullopt;  // the error has been reported already
    }
}

void OTACatalogModel::FillGapsFrom(const OTACatalogModel& earlier, const settings::GameSettingsDataModelProvider& knownSettings) {
    if (RequestFailed) {
        *this = earlier;
        return;
    }
    // A copy, because the loops below change Catalog. It also lets findEarlier ask what this fetch
    // brought, whatever has been filled in since.
    const auto fetched = Catalog;
    const auto findEarlier = [&](const std::string& id, const std::string& type) {
        const OTAModel* found = earlier.Catalog.Find(id);
        // Say the earlier catalog has type T under id 1, and this one has T under id 2. Id 2 isn't
        // found there, so entry 1 serves. It doesn't if this fetch brought id 1 as well, since
        // that is then an entry in its own right.
        for (const auto& [otherId, other] : earlier.Catalog) {
            // Settings that were published anew have another id, so they are found by their type.
            if (!found && other.JsonData.type == type && !fetched.Contains(otherId)) found = &other;
        }
        return found;
    };
    for (const auto& [id, type] : UndecidedTypes) {
        // Stored under the new id, so that the next merge finds it by id. Without an earlier entry
        // nothing is set, and the settings stay out.
        if (const OTAModel* const before = findEarlier(id, type)) Catalog.Set(id, *before);
    }
    for (const auto& [id, item] : fetched) {
        const std::string& type = item.JsonData.type;
        const auto known = knownSettings.TryGetEntry(type);
        if (!known || GetSettingsModelFromOTAModel(item, knownSettings)) continue;
        const OTAModel* const before = findEarlier(id, type);
        // Mending comes before falling back, so new settings that are partly readable win over the
        // whole earlier entry.
        if (auto readable = WithReadableEntries(item, before, *known)) {
            Catalog.Set(id, std::move(*readable));
        } else if (before) {
            Catalog.Set(id, *before);
        } else {
            Catalog.Remove(id);
        }
    }
}

// UndecidedTypes isn't written. The settings that players keep on its account stand in Catalog
// once FillGapsFrom has run.
void OTACatalogModel::Describe(engine::Fields& f) { f("Catalog", Catalog)("RequestFailed", RequestFailed); }

std::vector<std::string> ContentCatalogModel::GetExperimentLabels() const {
    engine::OrderedSet<std::string> labels;
    EventCatalog.GetExperimentLabels(labels);
    OtaCatalog.GetExperimentLabels(labels);
    return {labels.begin(), labels.end()};
}

std::vector<std::string> ContentCatalogModel::GetAnalyticsIds() const {
    std::vector<std::string> ids;
    EventCatalog.GetAnalyticsIds(ids);
    OtaCatalog.GetAnalyticsIds(ids);
    return ids;
}

void ContentCatalogModel::FillGapsFrom(const ContentCatalogModel& earlier, const settings::GameSettingsDataModelProvider& knownSettings) {
    // An earlier catalog that isn't remote may be just the empty one. Copying it over a failed
    // fetch would clear RequestFailed, and HasSettings would turn true with no settings there.
    // After a fetch that succeeded the call is needed in any case, to mend or remove settings that
    // can't be read.
    if (!OtaCatalog.RequestFailed || earlier.IsRemote()) OtaCatalog.FillGapsFrom(earlier.OtaCatalog, knownSettings);
    for (auto& [id, event] : EventCatalog.Catalog) {
        const EventModel* known = earlier.EventCatalog.Catalog.Find(id);
        if (event.RequestFailed && known) event = *known;
        // Tested after the replacement, as the earlier copy may itself be marked as failed. The id
        // is noted because the entry is removed below, and IsListed must still know it.
        if (event.RequestFailed) EventCatalog.UnfetchedIds.Add(id);
    }
    EventCatalog.Catalog.RemoveIf([](const auto& entry) { return entry.second.RequestFailed; });
}

void ContentCatalogModel::KeepNeededEvents(const ContentCatalogModel& earlier,
                                           const std::function<bool(const EventModel& event)>& isNeeded) {
    if (!isNeeded || earlier.UserId != UserId) return;
    for (const auto& [id, known] : earlier.EventCatalog.Catalog) {
        if (EventCatalog.IsListed(id)) continue;
        EventModel event = known;
        // Fetch 3 after fetch 2 raises 0 to 1; merging two catalogs of fetch 3 leaves the count
        // alone. A stored catalog has 0, so the first fetch of a run counts. The step comes before
        // isNeeded, which thus sees the new count.
        if (earlier.Fetch != Fetch) ++event.CatalogsWithoutIt;  // asking again for a missing event is no new fetch
        if (isNeeded(event)) EventCatalog.Catalog.Set(id, std::move(event));
    }
}

void ContentCatalogModel::Describe(engine::Fields& f) {
    // The computed value is put in a member to be described like the other fields. Whatever it
    // holds, IsRemote goes by DataSource alone.
    m_writtenIsRemote = IsRemote();
    f("EventCatalog", EventCatalog)("OtaCatalog", OtaCatalog)("UserId", UserId)("DataSource", DataSource)("IsRemote", m_writtenIsRemote);
}

}  // namespace dlc
