#pragma once

#include "services/dlc/content_engine/catalog_models.h"
#include "services/dlc/content_engine/content_requests.h"

// One fetch of the catalog is a tree of requests, which grows as the answers come.
namespace dlc {

class ContentBase : public engine::Living {
public:
    struct Context {
        ContentRequestManager& requestManager;
        backend::IContentEngineGmSdk& gameManagerService;
        std::string eventsAcceptHeader;
    };

    explicit ContentBase(Context context) : m_context(std::move(context)) {}

    bool AreAllRequestsCompleted() const;
    // Whether the node's own requests have succeeded.
    bool AreRequestsSuccessful() const;
    bool AreChildrenRequestsSuccessful() const;
    bool AreAllRequestsSuccessful() const { return AreRequestsSuccessful() && AreChildrenRequestsSuccessful(); }

protected:
    template <class Child, class Source>
    Child* AddChildContent(const Source& source) {
        return static_cast<Child*>(m_childContent.emplace_back(std::make_unique<Child>(m_context, source)).get());
    }
    void AddContentRequest(std::shared_ptr<IContentRequest> request);
    void ForgetRequests() { m_contentRequests.clear(); }

    const Context m_context;

private:
    std::vector<std::unique_ptr<ContentBase>> m_childContent;
    std::vector<std::shared_ptr<IContentRequest>> m_contentRequests;
};

class ContentEvent : public ContentBase {
public:
    ContentEvent(Context context, const GameEventReferenceModel& reference);
    EventModel GetData() const;
    // Whether the event couldn't be fetched, but the backend may give it another time.
    bool IsMissing() const { return !AreRequestsSuccessful() && !m_isRefused; }
    const std::string& Id() const { return m_data.ContentId; }
    // Begins the event's requests, from the first one on.
    void Ask();

private:
    void OnEventContentResponse(const EventContentResponse& response);
    void OnEventPlayerDataResponse(const EventPlayerDataResponse& response);

    EventModel m_data;
    bool m_isRefused = false;
};

class ContentOTA : public ContentBase {
public:
    ContentOTA(Context context, const OTAReferenceModel& reference);
    const OTAModel& GetData() const { return m_data; }

private:
    void OnContentRequestCallback(const OTAContentResponse& response);

    OTAModel m_data;
};

// The events of a catalog. Of references with the same id the first counts, as it does among the items.
class ContentEventCatalog : public ContentBase {
public:
    ContentEventCatalog(Context context, const std::vector<GameEventReferenceModel>& references);
    // The events, with those that failed, which are still on offer.
    EventCatalogModel GetData() const;
    // The events that have failed and are worth asking for again.
    std::vector<ContentEvent*> MissingEvents() const;

private:
    engine::OrderedMap<std::string, ContentEvent*> m_events;
};

class ContentOTACatalog : public ContentBase {
public:
    ContentOTACatalog(Context context, const std::vector<OTAReferenceModel>& references);
    // The items, without the settings that are meant for others.
    OTACatalogModel GetData() const;

private:
    engine::OrderedMap<std::string, const ContentOTA*> m_items;
};

// The root of the tree. Making it begins the fetch.
class ContentCatalog : public ContentBase {
public:
    explicit ContentCatalog(Context context);
    // The catalog, once all requests are completed.
    ContentCatalogModel GetData() const;
    std::vector<ContentEvent*> MissingEvents() const { return m_events ? m_events->MissingEvents() : std::vector<ContentEvent*>(); }

private:
    void OnContentEngineResponse(const ContentEngineResponse& response);

    const std::string m_userId;
    engine::Maybe<const ContentEventCatalog> m_events;
    engine::Maybe<const ContentOTACatalog> m_items;
};

}  // namespace dlc
