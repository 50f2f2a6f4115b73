/*
 * Lists, creates and collects gift assignments through the backend's managed routes, and maps
 * their JSON members. Each of the three calls asks the authenticator first and answers with a
 * finished offline response if the player isn't authenticated and online, so no request leaves in
 * that case. Otherwise it builds a route with the accepted content type, passes it to the shared
 * service and returns that service's task.
 */
#include "services/inventory/clients/gm_gift_service.h"

#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/records/lenient_list.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/service_base.h"

namespace inventory {

namespace {

constexpr const char* k_assignmentsEndpoint = "/gifts/assignments";

// Wraps the offline answer in a finished task, so callers can await it like a real request.
template <class Response>
engine::Task<Response> OfflineGiftResponse() {
    return engine::CompletedTask(backend::BaseResponse::Offline<Response>());
}

}  // namespace

void GiftCreateAssignmentsModel::Describe(engine::Fields& f) { f("recipients", recipients)("platform", platform)("payload", payload); }

void SenderProfileDataModel::Describe(engine::Fields& f) {
    f("player_id", player_id)("clan_id", clan_id)("clan_name", clan_name)("data", data);
}

void GiftSenderDataModel::Describe(engine::Fields& f) { f("id", id)("profile", profile); }

void GiftAssignmentDataModel::Describe(engine::Fields& f) {
    f("id", id)("collected", collected)("sender", sender)("gift_data", gift_data)("links", links);
}

void GiftAssignmentsListResponse::Describe(engine::Fields& f) { f("assigned", assigned, foundation::LenientList(assigned)); }

void CreatedGiftAssignmentDataModel::Describe(engine::Fields& f) {
    // These keys are hyphenated, unlike player_id and gift_data in the list of assignments, so
    // they can't be carried over from one answer to the other.
    f("id", id)("player-id", playerId)("collected", collected)("links", links);
}

void GiftAssignmentsCreatedResponse::Describe(engine::Fields& f) { f("not-found", notFound)("gifts", gifts); }

engine::Task<GiftAssignmentsListResponse> GMGiftService::GetGiftAssignments() {
    using Response = GiftAssignmentsListResponse;
    if (!m_authenticator.AuthenticatedAndOnline()) return OfflineGiftResponse<Response>();
    auto route = m_service.Route(backend::RouteKeys::GetGiftAssignments, backend::MethodType::GET, k_assignmentsEndpoint);
    return m_service.PerformManagedRoute<Response>(route.AddAcceptHeaders({Response::k_contentType}).Build());
}

engine::Task<GiftAssignmentsCreatedResponse> GMGiftService::CreateGiftAssignments(std::string platform, std::vector<std::string> recipients,
                                                                                  engine::Value payload) {
    using Response = GiftAssignmentsCreatedResponse;
    if (!m_authenticator.AuthenticatedAndOnline()) return OfflineGiftResponse<Response>();
    // Filled by position, so the order must match the members of GiftCreateAssignmentsModel.
    const GiftCreateAssignmentsModel request{std::move(recipients), std::move(platform), std::move(payload)};
    auto route = m_service.Route(backend::RouteKeys::PostCreateGiftAssignments, backend::MethodType::POST, k_assignmentsEndpoint);
    route.AddAcceptHeaders({Response::k_contentType});
    // The body is sent under the same content type as the answer is asked for.
    return m_service.PerformManagedRoute<Response>(route.Build(), {Response::k_contentType, foundation::Json::Serialize(request)});
}

// The uuid may be a reference because this isn't a coroutine: the path is built before the method
// returns its task.
engine::Task<GiftCollectedResponse> GMGiftService::DeleteGiftAssignment(const std::string& uuid) {
    if (!m_authenticator.AuthenticatedAndOnline()) return OfflineGiftResponse<GiftCollectedResponse>();
    auto route = m_service.Route(backend::RouteKeys::DeleteGiftAssignment, backend::MethodType::DELETE,
                                 "/gifts/assignment/" + foundation::PathSegment(uuid));
    return m_service.PerformManagedRoute<GiftCollectedResponse>(route.AddAcceptHeaders({"application/json"}).Build());
}

}  // namespace inventory
