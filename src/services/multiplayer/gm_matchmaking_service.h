/*
 * Declares the JSON bodies of matchmaking and the service that exchanges them. A player registers
 * a record, changes its integers through operations, and searches a group for opponents with
 * filters. Answers hold their content in an optional data member, which callers have to check
 * along with the error flag. MatchmakingService knows only the interface, so another
 * implementation can take the place of the one here.
 */
#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "engine/base/task.h"
#include "engine/data/value.h"
#include "services/backend/core/responses.h"
#include "services/multiplayer/filter_parameters.h"

namespace backend {
class IOnlineAuthenticator;
class ServiceBase;
}  // namespace backend

// Matchmaking: each player keeps a record of numbers in a group, and others search by them.
namespace multiplayer {

// The twenty integers of a record.
class MatchmakingParameters {
public:
    // The value of a parameter; an error for one that is no integer.
    int& operator[](ParamName name);
    // The cast only reuses the range check of the other overload. That one writes nothing, and the
    // result is a copy, so a const object stays unchanged.
    int operator[](ParamName name) const { return const_cast<MatchmakingParameters&>(*this)[name]; }

    void Describe(engine::Fields& f);
    bool operator==(const MatchmakingParameters&) const = default;

private:
    // All start at zero. The size has to match the run of parameters that IsIntParam accepts, or
    // an index computed from a name could fall outside the array.
    std::array<int, 20> m_intParams{};
};

struct RegisterOpponentRequestData {
    std::string group;
    MatchmakingParameters intParams;  // in JSON they aren't an object of their own, but stand among the other members
    std::optional<std::string> strParam01;
    bool boolParam01 = false;

    void Describe(engine::Fields& f);
    bool operator==(const RegisterOpponentRequestData&) const = default;
};

struct RegisterOpponentRequestModel {
    RegisterOpponentRequestData data;

    void Describe(engine::Fields& f);
};

struct MatchmakingOperation {
    // MatchmakingService fills both from enum names, such as "increment" and "intParam03", so
    // those enumerators can't be renamed freely.
    std::string op, field;
    int value = 0;

    void Describe(engine::Fields& f);
};

struct MatchmakingOpponentUpdateData {
    engine::List<MatchmakingOperation> operations;

    void Describe(engine::Fields& f);
};

struct MatchmakingOpponentUpdateRequestModel {
    MatchmakingOpponentUpdateData data;

    void Describe(engine::Fields& f);
};

// The registered data and the ids stand in one flat JSON object. The defaulted comparison covers
// the base's members too.
struct MatchmakingOpponentData : RegisterOpponentRequestData {
    std::string id, playerId;

    void Describe(engine::Fields& f);
    bool operator==(const MatchmakingOpponentData&) const = default;
};

struct MatchmakingOpponentResponse : backend::BaseResponse {
    // Register and Update send their bodies in this type and also accept the answer in it.
    static constexpr const char* k_contentType = "application/vnd.quorvel.matchmaking.opponent.v1+json";

    std::optional<MatchmakingOpponentData> data;

    void Describe(engine::Fields& f);
};

struct MatchmakingOpponentResult {
    struct PlayerProfile {
        engine::Value data;  // whatever the opponent's game has written as the profile

        void Describe(engine::Fields& f);
        bool operator==(const PlayerProfile&) const = default;
    };

    std::string id, playerId;
    std::optional<PlayerProfile> playerProfile;
    // Unlike in a registered record, the integers are an object of their own here, under
    // "parameters".
    MatchmakingParameters parameters;

    void Describe(engine::Fields& f);
    bool operator==(const MatchmakingOpponentResult&) const = default;
};

struct MatchmakingOpponentResultsData {
    // A missing list differs from an empty one: TryGetOpponents takes the first for a failure and
    // the second for a search that found nobody.
    std::optional<engine::List<MatchmakingOpponentResult>> opponents;

    void Describe(engine::Fields& f);
};

struct MatchmakingOpponentResultsResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.matchmaking.opponent-results.v1+json";

    std::optional<MatchmakingOpponentResultsData> data;

    void Describe(engine::Fields& f);
};

// The requests of matchmaking. Without a connection nothing is sent, and there is no response.
class IGMMatchmakingService {
public:
    template <class Response>
    using Answer = engine::Task<std::optional<Response>>;

    virtual ~IGMMatchmakingService() = default;

    // Arguments come by value because the implementation is a coroutine: after a suspension, a
    // reference could point to an object that is gone.
    virtual Answer<MatchmakingOpponentResponse> Register(RegisterOpponentRequestData opponentData) = 0;
    virtual Answer<MatchmakingOpponentResponse> Update(std::string id, std::string operation, std::string field, int value) = 0;
    virtual Answer<MatchmakingOpponentResultsResponse> GetOpponents(std::string group, int size, FilterParameters filterParameters) = 0;
};

class GMMatchmakingService : public engine::Living, public IGMMatchmakingService {
public:
    GMMatchmakingService(backend::ServiceBase& gmService, const backend::IOnlineAuthenticator& onlineAuthenticator)
        : m_gmService(gmService), m_onlineAuthenticator(onlineAuthenticator) {}

    Answer<MatchmakingOpponentResponse> Register(RegisterOpponentRequestData opponentData) override;
    Answer<MatchmakingOpponentResponse> Update(std::string id, std::string operation, std::string field, int value) override;
    Answer<MatchmakingOpponentResultsResponse> GetOpponents(std::string group, int size, FilterParameters filterParameters) override;

private:
    // Both are held by reference, so they have to outlive this service.
    backend::ServiceBase& m_gmService;
    const backend::IOnlineAuthenticator& m_onlineAuthenticator;
};

}  // namespace multiplayer
