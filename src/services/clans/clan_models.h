/*
 * Holds the data that clan services exchange with the backend. The inner structs carry the fields
 * of one resource, and the answer types wrap them in Document or LinkedDocument, which add an
 * optional data, and in the second case links, to what backend::BaseResponse brings. Each answer
 * type names its media type in k_contentType, which GMClanService offers as the accepted type.
 * ClanPostModel and PostGiftRequestModel go the other way, and their constant labels the body that
 * is sent.
 */
#pragma once

#include <cstdint>

#include "engine/base/date_time.h"
#include "engine/data/value.h"
#include "services/backend/core/responses.h"

// The backend's documents about clans, their members ("assignments"), requests to join, and requests for gifts.
namespace clans {

using OptionalText = std::optional<std::string>;

// ClanPostModel takes its content type from here, so a change affects both creating and updating a
// clan.
struct ClansGenericRequestModel {
    static constexpr const char* k_contentType = "application/vnd.api+json";
};

struct ClanDataModel {
    OptionalText description;
    bool flagged = false;
    std::string gameCode, id;
    OptionalText image, language, locale;
    int maxMembers = 0;
    int minimumLevel = 0;
    bool myClan = false;
    OptionalText name;
    int numMembers = 0;
    std::string owner;
    bool playerBanned = false;
    std::optional<std::uint64_t> playerBanEndTime;  // seconds since 1970
    bool requireApproval = false;
    int score = 0;
    std::string type;
    int weeklyHelps = 0;

    std::optional<engine::DateTime> PlayerBanEndTime() const;

    void Describe(engine::Fields& f);
    // The defaulted comparison covers every member, so a field added to the struct takes part in
    // it without further work.
    bool operator==(const ClanDataModel&) const = default;
};

// What an owner decides about a clan.
struct ClanPostModel {
    static constexpr const char* k_contentType = ClansGenericRequestModel::k_contentType;

    // An optional can be absent as well as empty. minimumLevel below has no such state: it is 0
    // when nobody has set it.
    OptionalText name, description, language, locale, image;
    std::optional<bool> requireApproval;
    int minimumLevel = 0;

    // Lets a fetched clan be edited and sent back through GMClanService::UpdateClan. The clan's id
    // has no field here, so that method passes it separately for the path; score, owner and
    // numMembers have none either and are left behind.
    static ClanPostModel From(const ClanDataModel& clan);

    void Describe(engine::Fields& f);
};

struct PlayerProfileModel {
    // Kept as a free Value, so this struct fixes no shape for the profile's content.
    engine::Value data;
    bool flagged = false;

    void Describe(engine::Fields& f);
    std::string ToString() const;
    bool operator==(const PlayerProfileModel&) const = default;
};
using RequesterProfileDataModel = PlayerProfileModel;

struct ClanAssignmentDataModel {
    std::string id, clan, player;
    bool isOwner = false;
    bool isFirstClan = false;
    int joinedAt = 0;
    // An assignment can come without a profile, so check this before reading it.
    std::optional<PlayerProfileModel> playerProfile;
    std::string type;
    int weeklyHelps = 0;

    void Describe(engine::Fields& f);
    bool operator==(const ClanAssignmentDataModel&) const = default;
};

struct ClanRequestDataModel {
    std::string id, clan, requester, type;

    void Describe(engine::Fields& f);
    bool operator==(const ClanRequestDataModel&) const = default;
};

struct PlayerRequestDataModel {
    std::string clan, id, requester;
    std::optional<RequesterProfileDataModel> requesterProfile;
    std::string type;

    void Describe(engine::Fields& f);
    std::string ToString() const;
};

struct GetGiftRequestAttributesModel {
    std::string clanId;
    // A field of its own, not computed from contributors here; whoever fills the struct by hand
    // must keep the two in step.
    int contributorCount = 0;
    std::vector<std::string> contributors;
    std::uint64_t createdAt = 0;
    engine::Value giftData;
    std::string playerId;

    void Describe(engine::Fields& f);
};

struct GetGiftRequestDataModel {
    GetGiftRequestAttributesModel attributes;
    std::string id, type;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct PostGiftRequestAttributesModel {
    int max_contributors = 0;
    engine::Value gift_data;

    void Describe(engine::Fields& f);
};

struct PostGiftRequestDataModel {
    PostGiftRequestAttributesModel attributes;

    void Describe(engine::Fields& f);
};

// The nesting mirrors the body: a caller sets data.attributes.max_contributors and
// data.attributes.gift_data. Unlike Document::data, the data here is no optional, so it always
// exists.
struct PostGiftRequestModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.clan-gift-request.v2+json";

    PostGiftRequestDataModel data;

    void Describe(engine::Fields& f);
};

// An answer that wraps its content in "data".
template <class T>
struct Document : backend::BaseResponse {
    // Empty when the answer brought no content. GMClanService hands this very type to its callers,
    // which is why its results are optionals.
    std::optional<T> data;

    void Describe(engine::Fields& f);
};

template <class T>
struct LinkedDocument : Document<T> {
    std::vector<backend::GenericLink> links;

    // Document<T> is a dependent base, so the definition must reach the inherited data through
    // this-> or Document<T>::.
    void Describe(engine::Fields& f);
};

struct ClanModel : Document<ClanDataModel> {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.clan.v1+json";
};
// The entries are whole ClanModel documents, each with an optional data of its own, whereas the
// assignment and request lists hold the bare data structs. ClansOf in the clan service removes
// this extra layer.
struct ClanListModel : Document<std::vector<ClanModel>> {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.clan-list.v1+json";
};
struct ClanAssignmentModel : Document<ClanAssignmentDataModel> {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.clan-assignment.v1+json";
};
struct ClanAssignmentListModel : Document<std::vector<ClanAssignmentDataModel>> {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.clan-assignment-list.v2+json";
};
struct ClanRequestModel : Document<ClanRequestDataModel> {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.clan-request.v1+json";
};
struct ClanRequestListModel : Document<std::vector<ClanRequestDataModel>> {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.clan-request-list.v1+json";
};
struct ClanRequestsByPlayerModel : Document<std::vector<PlayerRequestDataModel>> {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.player-request-list.v1+json";
};
// Shares its media type with the model that is posted, so changing that constant alters both the
// body's label and the accepted answer.
struct GetGiftRequestModel : LinkedDocument<GetGiftRequestDataModel> {
    static constexpr const char* k_contentType = PostGiftRequestModel::k_contentType;
};
struct GetListOfGiftRequestsModel : LinkedDocument<std::vector<GetGiftRequestDataModel>> {
    static constexpr const char* k_contentType = "application/vnd.quorvel.clans.clan-gift-request-list.v2+json";
};

}  // namespace clans
