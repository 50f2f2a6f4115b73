#include "services/dlc/content_engine/content_tree.h"

#include "kit/foundation/json.h"
#include "services/backend/transport/http_response.h"
#include "services/dlc/content_engine/segmentation.h"

namespace dlc {

using backend::FindHref;
using engine::Callback;

namespace {

BaseDataModel EntryOf(const OTAReferenceModel& reference) {
    return {FindHref(reference.links, "self"), reference.startAt, reference.endAt, FindHref(reference.links, "content")};
}

// Whether the item is for this player; none when its conditions can't be read.
std::optional<bool> IsMeantFor(const backend::IContentEngineGmSdk& client, const OTAModel& item) {
    if (item.Type != OTAContentResponse::k_otaJsonTypeKey) return true;
    std::optional<bool> isMeant;
    engine::Guarded("[ContentEngineService] The conditions of " + item.ContentId, [&] {
        const auto conditions =
            foundation::Json::Deserialize<std::optional<SegmentationContentModel>>(item.JsonData.segmentationConditions);
        isMeant = !conditions || conditions->MatchSegmentationConditions(client.Id(), client.GetConfigProvider());
    });
    return isMeant;
}

}  // namespace

bool ContentBase::AreAllRequestsCompleted() const {
    return std::ranges::all_of(m_contentRequests, &IContentRequest::IsRequestCompleted) &&
           std::ranges::all_of(m_childContent, &ContentBase::AreAllRequestsCompleted);
}

bool ContentBase::AreRequestsSuccessful() const {
    return std::ranges::all_of(m_contentRequests, [](const auto& request) { return request->State == RequestState::ResultSuccess; });
}

bool ContentBase::AreChildrenRequestsSuccessful() const {
    return std::ranges::all_of(m_childContent, &ContentBase::AreAllRequestsSuccessful);
}

void ContentBase::AddContentRequest(std::shared_ptr<IContentRequest> request) {
    m_contentRequests.push_back(request);
    m_context.requestManager.EnqueueRequest(std::move(request));
}

ContentEvent::ContentEvent(Context context, const GameEventReferenceModel& reference)
    : ContentBase(std::move(context)), m_data{EntryOf(reference)} {
    m_data.PlayerData.PlayerDataUrl = FindHref(reference.links, "player-data");
    Ask();
}

void ContentEvent::Ask() {
    ForgetRequests();
    if (m_data.ContentDataUrl.empty()) return;
    const Callback<const EventContentResponse&> onResponse(this, &ContentEvent::OnEventContentResponse);
    AddContentRequest(std::make_shared<EventContentRequest>(m_data.ContentDataUrl, m_context.eventsAcceptHeader,
                                                            m_context.gameManagerService, onResponse));
}

void ContentEvent::OnEventContentResponse(const EventContentResponse& response) {
    m_isRefused = backend::IsRefusal(response.StatusCode);
    if (response.WasError) return;
    if (const std::string& url = m_data.PlayerData.PlayerDataUrl; !url.empty()) {
        const Callback<const EventPlayerDataResponse&> onResponse(this, &ContentEvent::OnEventPlayerDataResponse);
        AddContentRequest(std::make_shared<EventPlayerDataRequest>(url, m_context.gameManagerService, onResponse));
    }
    m_data.Content = response.content;
    m_data.Assets = response.assets;
    m_data.LocaleText = response.localeText;
    m_data.ContentAnalyticsId = AnalyticsModelEvent::CreateAnalyticsModelEvent(response.contentAnalyticsId);
    m_data.ContentType = response.ResponseContentType;
    m_data.CustomPayload = response.customPayload;
}

void ContentEvent::OnEventPlayerDataResponse(const EventPlayerDataResponse& response) {
    m_isRefused = backend::IsRefusal(response.StatusCode);
    if (response.WasError) return;
    m_data.PlayerData.CollectableItemId = response.collectableItemId;
    m_data.PlayerData.LeagueUrl = FindHref(response.links, "league");
    m_data.PlayerData.ClansLeaderboardUrl = FindHref(response.links, "clan-leaderboard");
    m_data.PlayerData.GiveawayUrl = FindHref(response.links, "giveaway");
}

EventModel ContentEvent::GetData() const {
    if (AreRequestsSuccessful()) return m_data;
    EventModel failed;
    failed.ContentId = m_data.ContentId;
    failed.RequestFailed = true;
    return failed;
}

ContentOTA::ContentOTA(Context context, const OTAReferenceModel& reference) : ContentBase(std::move(context)), m_data{EntryOf(reference)} {
    if (m_data.ContentDataUrl.empty()) return;
    const Callback<const OTAContentResponse&> onResponse(this, &ContentOTA::OnContentRequestCallback);
    AddContentRequest(std::make_shared<OTAContentRequest>(m_data.ContentDataUrl, m_context.gameManagerService, onResponse));
}

void ContentOTA::OnContentRequestCallback(const OTAContentResponse& response) {
    if (response.WasError) return;
    m_data.Type = response.type;
    m_data.ContentAnalyticsId = AnalyticsModelOta::CreateAnalyticsModelEvent(response.contentAnalyticsId);
    m_data.JsonData = response.jsonData;
    m_data.ZipData = response.zipData;
}

ContentEventCatalog::ContentEventCatalog(Context context, const std::vector<GameEventReferenceModel>& references)
    : ContentBase(std::move(context)) {
    for (const GameEventReferenceModel& reference : references) {
        const std::string id = EntryOf(reference).ContentId;
        if (!m_events.Contains(id)) m_events.Set(id, AddChildContent<ContentEvent>(reference));
    }
}

EventCatalogModel ContentEventCatalog::GetData() const {
    EventCatalogModel model;
    for (const auto& [id, event] : m_events) model.Catalog.Set(id, event->GetData());
    return model;
}

std::vector<ContentEvent*> ContentEventCatalog::MissingEvents() const {
    std::vector<ContentEvent*> missing;
    for (const auto& [id, event] : m_events) {
        if (event->IsMissing()) missing.push_back(event);
    }
    return missing;
}

ContentOTACatalog::ContentOTACatalog(Context context, const std::vector<OTAReferenceModel>& references) : ContentBase(std::move(context)) {
    for (const OTAReferenceModel& reference : references) {
        const std::string id = EntryOf(reference).ContentId;
        if (!m_items.Contains(id)) m_items.Set(id, AddChildContent<ContentOTA>(reference));
    }
}

OTACatalogModel ContentOTACatalog::GetData() const {
    OTACatalogModel model;
    model.RequestFailed = !AreChildrenRequestsSuccessful();
    if (model.RequestFailed) return model;
    for (const auto& [id, node] : m_items) {
        const std::optional<bool> isMeant = IsMeantFor(m_context.gameManagerService, node->GetData());
        if (!isMeant) model.UndecidedTypes.Set(id, node->GetData().JsonData.type);
        if (isMeant.value_or(false)) model.Catalog.Set(id, node->GetData());
    }
    return model;
}

ContentCatalog::ContentCatalog(Context context) : ContentBase(std::move(context)), m_userId(m_context.gameManagerService.Id()) {
    const Callback<const ContentEngineResponse&> onResponse(this, &ContentCatalog::OnContentEngineResponse);
    AddContentRequest(std::make_shared<ContentEngineRequest>(m_context.gameManagerService, onResponse));
}

void ContentCatalog::OnContentEngineResponse(const ContentEngineResponse& response) {
    if (response.WasError) return;
    m_events = AddChildContent<ContentEventCatalog>(response.liveOps.gameEvents);
    m_items = AddChildContent<ContentOTACatalog>(response.liveOps.ota);
}

ContentCatalogModel ContentCatalog::GetData() const {
    ContentCatalogModel model(m_userId);
    if (!AreRequestsSuccessful()) return model;
    model.DataSource = DataSource::Remote;
    model.EventCatalog = m_events->GetData();
    model.OtaCatalog = m_items->GetData();
    return model;
}

}  // namespace dlc
