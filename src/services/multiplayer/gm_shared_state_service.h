/*
 * Models shared states as JSON bodies and declares the service that exchanges them. What a caller
 * hands over as an engine::Value is sent as sharedStateData, and answers carry it under
 * attributes, next to the state's id, its times and its links to players. A list answer brings the
 * page chosen by offset and limit, with the total in its metadata. Updates and deletions need the
 * id of a state, which the answers supply.
 */
#pragma once

#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/base/living.h"
#include "engine/base/ordered.h"
#include "engine/base/task.h"
#include "engine/data/value.h"
#include "services/backend/core/responses.h"

namespace backend {
class IOnlineAuthenticator;
class ServiceBase;
}  // namespace backend

// Shared states: small records that one player's game writes into a channel, for those of others to read. Here they stay plain JSON, so
// that one which makes no sense doesn't spoil the page that it stands on.
namespace multiplayer {

// Used only for sending. Answers are laid out differently, with the record under attributes and
// the players under relationships.
struct SharedStateCreateRequestModel {
    static constexpr const char* ContentType = "application/vnd.quorvel.player-shared-states.state.v1+json";

    std::string channel;
    std::optional<std::string> externalId;
    engine::Value sharedStateData;
    std::optional<engine::List<std::string>> playerLinkExternalIds;
    // CreateSharedState puts its playerIds here and leaves playerLinkExternalIds unset.
    engine::List<std::string> linkedPlayers;

    void Describe(engine::Fields& f);
};

struct SharedStateResponsePlayerLinkMetaData {
    std::string playerId;
    std::optional<std::string> playerExternalID;
    engine::DateTime createdAt, updatedAt;

    void Describe(engine::Fields& f);
    bool operator==(const SharedStateResponsePlayerLinkMetaData&) const = default;
};

struct SharedStateResponsePlayerLinkData {
    // GetPlayerIds doesn't read this id; the player's is in meta.
    std::string type, id;
    SharedStateResponsePlayerLinkMetaData meta;

    void Describe(engine::Fields& f);
    bool operator==(const SharedStateResponsePlayerLinkData&) const = default;
};

// Adds the data level of the JSON, so a player's id lies at playerLinks[i].data.meta.playerId.
struct SharedStateResponsePlayerLink {
    SharedStateResponsePlayerLinkData data;

    void Describe(engine::Fields& f);
    bool operator==(const SharedStateResponsePlayerLink&) const = default;
};

struct SharedStateResponseRelationships {
    engine::List<SharedStateResponsePlayerLink> playerLinks;

    engine::List<std::string> GetPlayerIds() const;
    void Describe(engine::Fields& f);
    bool operator==(const SharedStateResponseRelationships&) const = default;
};

struct SharedStateResponseAttributes {
    std::optional<std::string> externalId;
    // Nothing here checks this value, so whoever reads it has to expect any JSON, null included.
    engine::Value sharedStateData;

    void Describe(engine::Fields& f);
    bool operator==(const SharedStateResponseAttributes&) const = default;
};

struct SharedStateResponseMetaData {
    engine::DateTime createdAt, updatedAt;

    void Describe(engine::Fields& f);
    bool operator==(const SharedStateResponseMetaData&) const = default;
};

// One shared state. Parts that the backend leaves out are empty.
struct SharedStateResponseData {
    SharedStateResponseAttributes attributes;
    std::string id;
    SharedStateResponseMetaData meta;
    SharedStateResponseRelationships relationships;

    void Describe(engine::Fields& f);
    bool operator==(const SharedStateResponseData&) const = default;
};

struct SharedStateResponse : backend::BaseResponse {
    // A single state is accepted in the same type in which creations and updates are sent, so
    // changing that constant changes both directions.
    static constexpr const char* AcceptHeader = SharedStateCreateRequestModel::ContentType;

    // Has to be checked before use, as an answer may come without a state.
    std::optional<SharedStateResponseData> data;

    void Describe(engine::Fields& f);
};

struct SharedStateListResponseMetadata {
    int totalItems = 0;  // the number of states on all pages together

    void Describe(engine::Fields& f);
};

struct SharedStateListResponse : backend::BaseResponse {
    static constexpr const char* AcceptHeader = "application/vnd.quorvel.player-shared-states.state-list.v1+json";

    // Not optional, unlike the data of a single state, so an empty list alone can't tell a page
    // without states from an answer without data.
    engine::List<SharedStateResponseData> data;
    std::optional<std::string> type;
    // A name can be present with no link behind it, so test the value and not just the key.
    engine::OrderedMap<std::string, std::optional<std::string>> links;
    SharedStateListResponseMetadata meta;

    void Describe(engine::Fields& f);
};

// The requests of shared states. Without a connection nothing is sent, and there is no response.
class IGMSharedStateService {
public:
    template <class Response>
    using Answer = engine::Task<std::optional<Response>>;

    virtual ~IGMSharedStateService() = default;

    // The arguments come by value because the implementation is a coroutine, which may still need
    // them after the caller's own objects are gone.
    virtual Answer<SharedStateResponse> CreateSharedState(std::string channel, engine::List<std::string> playerIds, engine::Value data) = 0;
    virtual Answer<SharedStateListResponse> GetSharedStateList(std::string channel, int pageOffset, int pageLimit,
                                                               bool getDeletedStates) = 0;
    // Replaces the record as a whole.
    virtual Answer<SharedStateResponse> UpdateSharedState(std::string stateId, engine::Value data) = 0;
    virtual Answer<backend::SimpleResponse> DeleteSharedState(std::string stateId) = 0;
};

// Adds no state of its own: requests share only the two references, and both objects have to
// outlive the service.
class GMSharedStateService : public engine::Living, public IGMSharedStateService {
public:
    GMSharedStateService(backend::ServiceBase& gmService, const backend::IOnlineAuthenticator& onlineAuthenticator)
        : m_gmService(gmService), m_onlineAuthenticator(onlineAuthenticator) {}

    Answer<SharedStateResponse> CreateSharedState(std::string channel, engine::List<std::string> playerIds, engine::Value data) override;
    Answer<SharedStateListResponse> GetSharedStateList(std::string channel, int pageOffset, int pageLimit, bool getDeletedStates) override;
    Answer<SharedStateResponse> UpdateSharedState(std::string stateId, engine::Value data) override;
    Answer<backend::SimpleResponse> DeleteSharedState(std::string stateId) override;

private:
    backend::ServiceBase& m_gmService;
    const backend::IOnlineAuthenticator& m_onlineAuthenticator;
};

}  // namespace multiplayer
