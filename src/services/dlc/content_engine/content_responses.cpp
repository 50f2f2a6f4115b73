#include "services/dlc/content_engine/content_responses.h"

#include "engine/data/fields.h"

namespace dlc {

using engine::FieldStyle;

void OTAReferenceModel::Describe(engine::Fields& f) {
    f("end-at", endAt, FieldStyle::Required);
    f("start-at", startAt, FieldStyle::Required);
    f("links", links, FieldStyle::Required);
}

void GameEventReferenceModel::Describe(engine::Fields& f) {
    OTAReferenceModel::Describe(f);
    f("content-analytics-id", contentAnalyticsId, FieldStyle::Required);
}

void LiveOpsModel::Describe(engine::Fields& f) {
    f("game-events", gameEvents, FieldStyle::Required);
    f("ota", ota, FieldStyle::Required);
    f("announcements", announcements, FieldStyle::Required);
    f("shops", shops, FieldStyle::Required);
}

void ContentEngineResponse::Describe(engine::Fields& f) { f("live-ops", liveOps, FieldStyle::Required); }

void AnalyticsContentModel::Describe(engine::Fields& f) {
    f("experimentId", experimentId, FieldStyle::Required);
    f("packageId", packageId, FieldStyle::Required);
    f("segmentId", segmentId, FieldStyle::Required);
    f("experimentLabel", experimentLabel, FieldStyle::RequiredOrNull);
}

void AnalyticsContentModelEvent::Describe(engine::Fields& f) {
    AnalyticsContentModel::Describe(f);
    f("iteration", iteration, FieldStyle::Required);
    f("eventName", eventName, FieldStyle::Required);
    f("packageInstanceUuid", packageInstanceUuid, FieldStyle::Required);
}

void AnalyticsContentModelOta::Describe(engine::Fields& f) {
    AnalyticsContentModel::Describe(f);
    f("iteration", iteration, FieldStyle::Required);
    f("otaName", otaName, FieldStyle::Required);
}

void AssetsModel::Describe(engine::Fields& f) {
    f("href", href, FieldStyle::Required);
    f("type", type, FieldStyle::Required);
    f("rel", rel, FieldStyle::Required);
}

void LocaleTextModel::Describe(engine::Fields& f) {
    f("text", text, FieldStyle::Required);
    f("rel", rel, FieldStyle::Required);
}

void EventComponents::Describe(engine::Fields& f) {
    f("component-views", componentViews, FieldStyle::Required);
    f("components", components, FieldStyle::Required);
}

void EventContentResponse::Describe(engine::Fields& f) {
    f("content", content, FieldStyle::Required);
    f("assets", assets, FieldStyle::Required);
    f("locale-text", localeText, FieldStyle::Required);
    f("content-analytics-id", contentAnalyticsId, FieldStyle::Required);
    f("links", links, FieldStyle::Required);
    f("custom-payload", customPayload);
}

void EventPlayerDataResponse::Describe(engine::Fields& f) {
    f("collectableItemId", collectableItemId);
    f("links", links, FieldStyle::Required);
}

void PutEventTerminatedRequest::Describe(engine::Fields& f) {
    f("terminatedAt", terminatedAt, FieldStyle::Required);
    f("hasCompletedEvent", hasCompletedEvent, FieldStyle::Required);
}

void JsonPayloadContentModel::Describe(engine::Fields& f) {
    f("payload", payload, FieldStyle::RequiredOrNull);
    f("type", type, FieldStyle::Required);
    f("segmentation-conditions", segmentationConditions);
}

void ZipPayloadContentModel::Describe(engine::Fields& f) {
    f("link", link, FieldStyle::Required);
    f("md5", md5, FieldStyle::Required);
    f("name", name, FieldStyle::Required);
    f("size", size, FieldStyle::Required);
}

void OTAContentResponse::Describe(engine::Fields& f) {
    f("content-analytics-id", contentAnalyticsId, FieldStyle::Required);
    f("type", type, FieldStyle::Required);
    f("json-data", jsonData);
    f("zip-data", zipData);
}

static bool Holds(const engine::Value& from, std::string_view member) {
    const engine::Value* value = from.Find(member);
    return value && !value->IsNull();
}

}  // namespace dlc

void engine::DataForm<dlc::OTAContentResponse>::Read(dlc::OTAContentResponse& target, const Value& from, DataReader& reader) {
    detail::ReadRecord(&target, &detail::Describe<dlc::OTAContentResponse>, from, reader);
    const Value* data = from.Find("data");
    if (!data) return;
    const DataReader::Place place(reader, "data");
    if (target.type == target.k_otaJsonTypeKey && !dlc::Holds(from, "json-data"))
        DataForm<dlc::JsonPayloadContentModel>::Read(target.jsonData, *data, reader);
    if (target.type == target.k_otaZipTypeKey && !dlc::Holds(from, "zip-data"))
        DataForm<dlc::ZipPayloadContentModel>::Read(target.zipData, *data, reader);
}

engine::Value engine::DataForm<dlc::OTAContentResponse>::Write(const dlc::OTAContentResponse& source, FieldStyle style) {
    return detail::WriteRecord(&source, &detail::Describe<dlc::OTAContentResponse>, style);
}
