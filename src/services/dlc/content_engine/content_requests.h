#pragma once

#include <deque>
#include <memory>
#include <stop_token>

#include "engine/base/listeners.h"
#include "engine/base/waits.h"
#include "services/dlc/content_engine/gm_content_engine_service.h"

namespace dlc {

enum class RequestState { WaitingForRequest, Requesting, ResultSuccess, ResultFailure };

// One call to the backend, made once at the most.
class IContentRequest : public engine::Living {
public:
    const std::string Id;
    RequestState State = RequestState::WaitingForRequest;

    explicit IContentRequest(std::string id) : Id(std::move(id)) {}

    virtual engine::Task<> RequestContentAsync(std::stop_token cancellation) = 0;
    bool IsRequestCompleted() const { return State == RequestState::ResultSuccess || State == RequestState::ResultFailure; }
};

template <class T>
class ContentRequest : public IContentRequest {
public:
    static constexpr int k_gameManagerUnavailableErrorCode = 2147483646;
    static constexpr int k_requestCancelledErrorCode = 2147483645;

    // The callback hears of every end, after the state has been set.
    ContentRequest(std::string id, backend::IContentEngineGmSdk& gameManagerService, engine::Callback<const T&> onRequestCompleted)
        : IContentRequest(std::move(id)), m_gameManagerService(gameManagerService), m_onRequestCompleted(onRequestCompleted) {}

    engine::Task<> RequestContentAsync(std::stop_token cancellation) override {
        if (State != RequestState::WaitingForRequest) co_return;
        T response = GetErrorResponseForGameManagerUnavailable();
        if (!cancellation.stop_requested() && CanPerformRequest()) {
            State = RequestState::Requesting;
            const engine::Task<T> answer = OnRequestContentAsync(m_gameManagerService.ContentEngineService());
            co_await engine::WhenAny(answer);  // no answer comes when the device's player changes during the wait
            response = answer.Status() == engine::TaskStatus::Done ? answer.Result() : GetErrorResponseForRequestCancellation();
        }
        if (cancellation.stop_requested()) response = GetErrorResponseForRequestCancellation();
        State = response.WasError ? RequestState::ResultFailure : RequestState::ResultSuccess;
        m_onRequestCompleted(response);
    }

private:
    virtual engine::Task<T> OnRequestContentAsync(GmContentEngineService& backend) = 0;

    bool CanPerformRequest() const { return !m_gameManagerService.IsOffline() && m_gameManagerService.Authenticated(); }
    static T GetErrorResponseForGameManagerUnavailable() {
        return backend::BaseResponse::BuildErrorResponse<T>(
            k_gameManagerUnavailableErrorCode,
            "Impossible to perform the request, GameManagerService it not authenticated or the connection is not available");
    }
    static T GetErrorResponseForRequestCancellation() {
        return backend::BaseResponse::BuildErrorResponse<T>(
            k_requestCancelledErrorCode, "Impossible to perform the request, request cancelled by the Content Engine Service");
    }

    backend::IContentEngineGmSdk& m_gameManagerService;
    const engine::Callback<const T&> m_onRequestCompleted;
};

class ContentEngineRequest : public ContentRequest<ContentEngineResponse> {
public:
    ContentEngineRequest(backend::IContentEngineGmSdk& gameManagerService,
                         engine::Callback<const ContentEngineResponse&> onRequestCompleted)
        : ContentRequest("content-engine-request", gameManagerService, onRequestCompleted) {}

private:
    engine::Task<ContentEngineResponse> OnRequestContentAsync(GmContentEngineService& backend) override { return backend.GetContent(); }
};

// This request and the next two have their address as id.
class EventContentRequest : public ContentRequest<EventContentResponse> {
public:
    EventContentRequest(std::string url, std::string eventsAcceptHeader, backend::IContentEngineGmSdk& gameManagerService,
                        engine::Callback<const EventContentResponse&> onRequestCompleted)
        : ContentRequest(std::move(url), gameManagerService, onRequestCompleted), m_eventsAcceptHeader(std::move(eventsAcceptHeader)) {}

private:
    engine::Task<EventContentResponse> OnRequestContentAsync(GmContentEngineService& backend) override {
        return backend.GetEventContent(Id, m_eventsAcceptHeader);
    }

    const std::string m_eventsAcceptHeader;
};

class EventPlayerDataRequest : public ContentRequest<EventPlayerDataResponse> {
public:
    using ContentRequest::ContentRequest;

private:
    engine::Task<EventPlayerDataResponse> OnRequestContentAsync(GmContentEngineService& backend) override {
        return backend.GetPlayerData(Id);
    }
};

class OTAContentRequest : public ContentRequest<OTAContentResponse> {
public:
    using ContentRequest::ContentRequest;

private:
    engine::Task<OTAContentResponse> OnRequestContentAsync(GmContentEngineService& backend) override { return backend.GetOTAContent(Id); }
};

// Starts the requests that wait, once a frame, as far as there are slots.
class ContentRequestManager : public engine::Living {
public:
    int MaxRequestSlotsCount = 20;  // no limit for 0

    ContentRequestManager() { ManageActiveRequests(); }

    // Adds a request. One whose id is under way already is refused, and counts as failed.
    void EnqueueRequest(std::shared_ptr<IContentRequest> request);
    bool IsAlreadyInQueue(const IContentRequest& request) const;
    // Drops all requests: those that wait fail now, those under way when their answer comes.
    void CancelRequests();

    int QueuedRequestsCount() const { return static_cast<int>(m_requestQueue.size()); }
    int ActiveRequestsCount() const { return m_activeRequests.Count(); }

private:
    engine::Task<> ManageActiveRequests();
    void CollectCompleted();

    std::deque<std::shared_ptr<IContentRequest>> m_requestQueue;
    engine::OrderedMap<std::string, std::shared_ptr<IContentRequest>> m_activeRequests;
    std::stop_source m_cancellation;
};

}  // namespace dlc
