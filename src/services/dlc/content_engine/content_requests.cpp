#include "services/dlc/content_engine/content_requests.h"

#include "engine/base/main_loop.h"
#include "services/dlc/content_engine/content_engine_log.h"

namespace dlc {

void ContentRequestManager::EnqueueRequest(std::shared_ptr<IContentRequest> request) {
    CollectCompleted();
    const bool isQueued = IsAlreadyInQueue(*request);
    if (!isQueued && !m_activeRequests.Contains(request->Id)) return m_requestQueue.push_back(std::move(request));
    ContentEngineLog().ErrorFormat("[ContentEngineService] Impossible to enqueue new request: request '{}' already present {}", request->Id,
                                   isQueued ? "in queue" : "among the active requests");
    request->State = RequestState::ResultFailure;
}

bool ContentRequestManager::IsAlreadyInQueue(const IContentRequest& request) const {
    return std::ranges::any_of(m_requestQueue, [&](const auto& queued) { return queued->Id == request.Id; });
}

void ContentRequestManager::CancelRequests() {
    std::stop_source cancelled = std::exchange(m_cancellation, {});
    cancelled.request_stop();
    m_activeRequests.Clear();
    for (const auto& request : std::exchange(m_requestQueue, {})) request->RequestContentAsync(cancelled.get_token());
}

engine::Task<> ContentRequestManager::ManageActiveRequests() {
    for (;;) {
        CollectCompleted();
        while (!m_requestQueue.empty() && (MaxRequestSlotsCount <= 0 || ActiveRequestsCount() < MaxRequestSlotsCount)) {
            const std::shared_ptr<IContentRequest> request = std::move(m_requestQueue.front());
            m_requestQueue.pop_front();
            m_activeRequests.Set(request->Id, request);
            request->RequestContentAsync(m_cancellation.get_token());
        }
        co_await engine::NextFrame();
    }
}

void ContentRequestManager::CollectCompleted() {
    m_activeRequests.RemoveIf([](const auto& entry) { return entry.second->IsRequestCompleted(); });
}

}  // namespace dlc
