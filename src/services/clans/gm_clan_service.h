#pragma once

#include "services/backend/core/online_client.h"
#include "services/clans/clan_models.h"
#include "services/clans/clan_queries.h"

namespace clans {

// Clans at the backend: groups of players with an owner, who lets others in, and members who ask each other for gifts.
class GMClanService : public backend::OnlineClient {
public:
    template <class T>
    using Result = engine::Task<backend::DataResponse<std::optional<T>>>;
    using Done = engine::Task<backend::DataResponse<bool>>;
    using Id = const std::string&;

    using OnlineClient::OnlineClient;

    Result<ClanDataModel> GetClan(Id clanUuid);
    Result<std::vector<ClanDataModel>> GetRecommendedClans(const ClanQuery& parameters);
    Result<std::vector<ClanDataModel>> GetRecommendedClans(std::string language, std::string locale, std::optional<int> playerLevel = {});
    Result<std::vector<ClanDataModel>> SearchClans(const ClansSearchParameters& parameters);
    Result<ClanDataModel> CreateClan(const ClanPostModel& clan);
    Result<ClanDataModel> UpdateClan(const ClanPostModel& clan, Id clanUuid);
    Result<ClanDataModel> UpdateClan(const ClanDataModel& clan) { return UpdateClan(ClanPostModel::From(clan), clan.id); }

    // A player's membership in a clan; where there is none, the answer is 404 at once.
    Result<ClanAssignmentDataModel> GetClanAssignment(Id clanUuid, Id assignmentUuid);
    Result<ClanAssignmentDataModel> GetClanAssignmentForPlayer(Id playerUuid);
    Result<ClanAssignmentDataModel> GetMyClanAssignment() { return GetClanAssignmentForPlayer(m_online.Id()); }
    Result<std::vector<ClanAssignmentDataModel>> GetClanAssignmentsForClan(Id clanUuid);

    Result<ClanAssignmentDataModel> JoinClan(Id clanUuid);
    Done PromotePlayerToOwner(Id clanUuid, Id assignmentUuid);
    Done KickPlayer(Id clanUuid, Id assignmentUuid, bool isPermanent);
    Done LeaveClan(Id clanUuid);

    Result<ClanRequestDataModel> RequestToJoinClan(Id clanUuid);
    Result<ClanRequestDataModel> GetClanRequest(Id clanUuid, Id requestUuid);
    Result<std::vector<PlayerRequestDataModel>> GetRequestsByPlayer();
    Result<std::vector<ClanRequestDataModel>> GetRequestsByClan(Id clanUuid);
    Result<ClanAssignmentDataModel> AcceptClanRequest(Id clanUuid, Id requestUuid);
    Done DeclineClanRequest(Id clanUuid, Id requestUuid);

    Result<GetGiftRequestModel> PostGiftRequest(const PostGiftRequestModel& giftRequestModel, Id clanUuid);
    Result<GetListOfGiftRequestsModel> GetListOfGiftRequests(Id clanUuid);
    Done PutFulfilGiftRequest(Id clanUuid, Id giftRequestUuid);

private:
    using Route = backend::RouteDefinition::Builder;

    // A route below "/clans".
    Route To(backend::RouteKeys key, backend::MethodType method, const std::string& path) const;
    // Sends a route, and takes from the answer what the caller is to get.
    template <class Model, class T>
    engine::Task<backend::DataResponse<T>> Ask(Route route, T (*take)(const Model&));
    template <class Model>
    auto AskForData(Route route);
    Done Tell(Route route);
};

}  // namespace clans
