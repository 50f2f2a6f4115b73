/*
 * Declares the JSON models of gifts and the service that lists, creates and collects them. A
 * GiftAssignmentsListResponse nests each gift's sender and the sender's profile, while creating
 * gifts sends a GiftCreateAssignmentsModel and yields a shorter record per gift. The answers
 * derive from the backend's response types, so an offline call comes back in the same type as a
 * successful one.
 */
#pragma once

#include "engine/base/ordered.h"
#include "engine/base/task.h"
#include "engine/data/value.h"
#include "services/backend/core/responses.h"

namespace backend {
// Declared only, which is enough because the service merely keeps references to both.
class IOnlineAuthenticator;
class ServiceBase;
}  // namespace backend

namespace inventory {

struct GiftCreateAssignmentsModel {
    std::vector<std::string> recipients;
    std::string platform;
    engine::Value payload;

    void Describe(engine::Fields& f);
    bool operator==(const GiftCreateAssignmentsModel&) const = default;
};

struct SenderProfileDataModel {
    std::string player_id, clan_id, clan_name;
    engine::Value data;

    void Describe(engine::Fields& f);
};

struct GiftSenderDataModel {
    std::string id;
    SenderProfileDataModel profile;

    void Describe(engine::Fields& f);
};

struct GiftAssignmentDataModel {
    std::string id;
    bool collected = false;
    GiftSenderDataModel sender;
    // Free-form data: it is carried along, and nothing here looks into it.
    engine::Value gift_data;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct GiftAssignmentsListResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.gifts.assigned-list.v3+json";

    std::vector<GiftAssignmentDataModel> assigned;

    void Describe(engine::Fields& f);
};

struct CreatedGiftAssignmentDataModel {
    std::string id, playerId;
    bool collected = false;
    // Strings by key, whereas GiftAssignmentDataModel has a list of GenericLink under the same
    // name.
    engine::OrderedMap<std::string, std::string> links;

    void Describe(engine::Fields& f);
};

struct GiftAssignmentsCreatedResponse : backend::BaseResponse {
    // Also labels the request body in CreateGiftAssignments, so a change here affects both
    // directions.
    static constexpr const char* k_contentType = "application/vnd.quorvel.gifts.assigned-list.v2+json";

    std::vector<std::string> notFound;  // the recipients whom the backend doesn't know as players
    std::vector<CreatedGiftAssignmentDataModel> gifts;

    void Describe(engine::Fields& f);
};

using GiftCollectedResponse = backend::SimpleResponse;

// Gifts from one player to others, which wait at the backend until they are collected.
class GMGiftService {
public:
    GMGiftService(backend::ServiceBase& service, const backend::IOnlineAuthenticator& authenticator)
        : m_service(service), m_authenticator(authenticator) {}

    engine::Task<GiftAssignmentsListResponse> GetGiftAssignments();
    engine::Task<GiftAssignmentsCreatedResponse> CreateGiftAssignments(std::string platform, std::vector<std::string> recipients,
                                                                       engine::Value payload);
    // Collects the gift.
    engine::Task<GiftCollectedResponse> DeleteGiftAssignment(const std::string& uuid);

private:
    // Both members are references, so their objects must outlive this service.
    backend::ServiceBase& m_service;
    const backend::IOnlineAuthenticator& m_authenticator;
};

}  // namespace inventory
