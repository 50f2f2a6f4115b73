#pragma once

#include "services/backend/core/responses.h"

// What the content engine answers: first a list of references, then what stands behind their links.
namespace dlc {

struct OTAReferenceModel {
    std::string endAt;
    std::string startAt;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct GameEventReferenceModel : OTAReferenceModel {
    std::string contentAnalyticsId;

    void Describe(engine::Fields& f);
};

struct LiveOpsModel {
    std::vector<GameEventReferenceModel> gameEvents;
    std::vector<OTAReferenceModel> ota;
    engine::Value announcements;
    engine::Value shops;

    void Describe(engine::Fields& f);
};

struct ContentEngineResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.content.v3+json";

    LiveOpsModel liveOps;

    void Describe(engine::Fields& f);
};

struct AnalyticsContentModel {
    std::string experimentId;
    std::string packageId;
    std::string segmentId;
    std::string experimentLabel;

    void Describe(engine::Fields& f);
};

struct AnalyticsContentModelEvent : AnalyticsContentModel {
    int iteration = 0;
    std::string eventName;
    std::string packageInstanceUuid;

    void Describe(engine::Fields& f);
};

struct AnalyticsContentModelOta : AnalyticsContentModel {
    std::string iteration;
    std::string otaName;

    void Describe(engine::Fields& f);
};

struct AssetsModel {
    std::string href;
    std::string type;
    std::string rel;  // the asset's id within the event

    void Describe(engine::Fields& f);
};

struct LocaleTextModel {
    std::string text;
    std::string rel;  // the key under which the event finds the text

    void Describe(engine::Fields& f);
};

struct EventComponents {
    std::vector<engine::Value> componentViews;
    engine::OrderedMap<std::string, std::vector<engine::Value>> components;  // the components of each group

    void Describe(engine::Fields& f);
};

// What stands behind the link of an event. Its media type tells which kind of event it is.
struct EventContentResponse : backend::BaseResponse {
    using Components = EventComponents;

    static constexpr const char* k_acceptHeaderEventAnalyticsContent = "application/vnd.quorvel.events.content-analytics-id.v2+json";

    Components content;
    std::vector<AssetsModel> assets;
    std::vector<LocaleTextModel> localeText;
    AnalyticsContentModelEvent contentAnalyticsId;
    std::vector<backend::GenericLink> links;
    engine::Value customPayload;

    void Describe(engine::Fields& f);
};

struct EventPlayerDataResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.events.instances.player-data.v2+json";

    std::string collectableItemId;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct PutEventTerminatedRequest {
    static constexpr const char* k_contentType = "application/vnd.quorvel.event.completion.results.v1+json";

    std::string terminatedAt;
    bool hasCompletedEvent = false;

    void Describe(engine::Fields& f);
};

struct JsonPayloadContentModel {
    engine::Value payload;
    std::string type;                      // the type and version of the settings model
    engine::Value segmentationConditions;  // a SegmentationContentModel, read apart so that a slip in it costs no other setting

    void Describe(engine::Fields& f);
};

struct ZipPayloadContentModel {
    std::string link;
    std::string md5;
    std::string name;
    std::int64_t size = 0;

    void Describe(engine::Fields& f);
};

// One item that comes over the air. Its "data" is read as the payload that its type names.
struct OTAContentResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.ota.ota.v2+json";
    static constexpr const char* k_otaJsonTypeKey = "json";
    static constexpr const char* k_otaZipTypeKey = "zip";

    AnalyticsContentModelOta contentAnalyticsId;
    std::string type;
    JsonPayloadContentModel jsonData;
    ZipPayloadContentModel zipData;

    void Describe(engine::Fields& f);
};

}  // namespace dlc

template <>
struct engine::DataForm<dlc::OTAContentResponse> {
    static void Read(dlc::OTAContentResponse& target, const Value& from, DataReader& reader);
    static Value Write(const dlc::OTAContentResponse& source, FieldStyle style);
};
