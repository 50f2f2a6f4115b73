/*
 * Calls the backend's clan endpoints. The public methods build a route with To, add a body or
 * expected errors where needed, and pass it on to Ask, directly or through AskForData or Tell. Ask
 * is where requests are sent: it answers by itself when the player is offline, and otherwise lets
 * a small function pick the caller's value out of the answer. This class declares no data of its
 * own, so nothing fetched is kept between calls.
 */
#include "services/clans/gm_clan_service.h"

#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"

namespace clans {

using backend::MethodType;
using backend::RouteKeys;

namespace {

// Each id goes through PathSegment alone and the slash is added outside it, so the pieces can
// simply be joined. AssignmentPath("c1", "a2") gives "/c1/assignments/a2", and To puts "/clans" in
// front.
std::string Below(const std::string& id) { return "/" + foundation::PathSegment(id); }

std::string AssignmentPath(const std::string& clan, const std::string& id) { return Below(clan) + "/assignments" + Below(id); }

std::string RequestPath(const std::string& clan, const std::string& id) { return Below(clan) + "/requests" + Below(id); }

// Body and content type come from the same model, so they can't drift apart. The route is taken by
// value, which lets PostGiftRequest pass a const one.
template <class Model>
backend::RouteDefinition::Builder Carrying(const Model& body, backend::RouteDefinition::Builder route) {
    return route.WithBody(foundation::Json::Serialize(body)).WithOutboundContentType(Model::k_contentType);
}

// The return type is that of the member itself: DataOf<ClanModel> returns
// std::optional<ClanDataModel>. Ask deduces from it what the caller gets.
template <class Model>
decltype(Model::data) DataOf(const Model& answer) {
    return answer.data;
}

// For answers whose links matter as well as their data. The optional is there to fit Result and is
// filled even when the data inside is empty, so callers must check that too.
template <class Model>
std::optional<Model> Whole(const Model& answer) {
    return answer;
}

// No list at all gives nullopt, which differs from an empty list. Entries without data are skipped
// and the order is kept: of three entries with one lacking data, two clans remain.
std::optional<std::vector<ClanDataModel>> ClansOf(const ClanListModel& answer) {
    if (!answer.data) return std::nullopt;
    std::vector<ClanDataModel> found;
    for (const ClanModel& entry : *answer.data) {
        if (entry.data) found.push_back(*entry.data);
    }
    return found;
}

bool WasDone(const backend::SimpleResponse& answer) { return !answer.WasError; }

}  // namespace

// The path is appended as it is, so it must be empty or begin with "/" or "?". CreateClan passes
// "" to reach "/clans" itself.
auto GMClanService::To(RouteKeys key, MethodType method, const std::string& path) const -> Route {
    return m_service.Route(key, method, "/clans" + path);
}

// The route is taken by value because this is a coroutine: its copy must outlive the caller's
// while the request is under way. Both Model and T are deduced from the function given as take.
template <class Model, class T>
engine::Task<backend::DataResponse<T>> GMClanService::Ask(Route route, T (*take)(const Model&)) {
    // Nothing is sent in this case, and take is never called.
    if (!m_online.AuthenticatedAndOnline()) co_return backend::ServiceBase::BuildDefaultOfflineResponse<T>();
    // A model that names no content type still compiles; its route just gets no Accept header
    // here.
    if constexpr (requires { Model::k_contentType; }) route.AddAcceptHeaders({Model::k_contentType});
    const Model answer = co_await Perform<Model>(route);
    // The answer goes along with the value, so the response is built from more than what take
    // picked out.
    co_return backend::DataResponse<T>(take(answer), answer);
}

// The return type is deduced, so this definition must stay above its first use in GetClan.
template <class Model>
auto GMClanService::AskForData(Route route) {
    return Ask(std::move(route), DataOf<Model>);
}

// For calls where only success counts; the result is true when the answer is no error.
auto GMClanService::Tell(Route route) -> Done { return Ask(std::move(route), WasDone); }

// Like its siblings, this is a plain function, not a coroutine: the path is built from the
// references before it returns. Turned into a coroutine, it could read an id after the caller's
// string is gone.
auto GMClanService::GetClan(Id clanUuid) -> Result<ClanDataModel> {
    return AskForData<ClanModel>(To(RouteKeys::GetClan, MethodType::GET, Below(clanUuid)));
}

auto GMClanService::GetRecommendedClans(const ClanQuery& parameters) -> Result<std::vector<ClanDataModel>> {
    // QueryString leaves out the question mark, so it is added here.
    return Ask(To(RouteKeys::GetRecommendedClans, MethodType::GET, "/recommend?" + QueryString(parameters)), ClansOf);
}

auto GMClanService::GetRecommendedClans(std::string language, std::string locale, std::optional<int> playerLevel)
    -> Result<std::vector<ClanDataModel>> {
    // Language and locale are set even when empty, whereas RecommendedClansQueryBuilder drops
    // empty values. Only an absent level is left out here.
    ClanQuery parameters;
    parameters.Set("language", std::move(language));
    parameters.Set("locale", std::move(locale));
    if (playerLevel) parameters.Set("player_level", std::to_string(*playerLevel));
    return GetRecommendedClans(parameters);
}

auto GMClanService::SearchClans(const ClansSearchParameters& parameters) -> Result<std::vector<ClanDataModel>> {
    return Ask(To(RouteKeys::GetClans, MethodType::GET, "?" + parameters.BuildQueryString()), ClansOf);
}

auto GMClanService::CreateClan(const ClanPostModel& clan) -> Result<ClanDataModel> {
    return AskForData<ClanModel>(Carrying(clan, To(RouteKeys::PostCreateClan, MethodType::POST, "")));
}

auto GMClanService::UpdateClan(const ClanPostModel& clan, Id clanUuid) -> Result<ClanDataModel> {
    return AskForData<ClanModel>(Carrying(clan, To(RouteKeys::PatchClan, MethodType::PATCH, Below(clanUuid))));
}

auto GMClanService::GetClanAssignment(Id clanUuid, Id assignmentUuid) -> Result<ClanAssignmentDataModel> {
    Route route = To(RouteKeys::GetClanAssignment, MethodType::GET, AssignmentPath(clanUuid, assignmentUuid));
    // Having no membership is an ordinary outcome, so 404 is declared as expected, as in the next
    // two methods.
    return AskForData<ClanAssignmentModel>(route.AddExpectedErrors({404}));
}

auto GMClanService::GetClanAssignmentForPlayer(Id playerUuid) -> Result<ClanAssignmentDataModel> {
    // The id here is a player's, and no clan is named: for "p7" the path is
    // "/clans/assignments/p7". This lets a caller find the membership without knowing the clan.
    Route route = To(RouteKeys::GetClanAssignmentByPlayer, MethodType::GET, "/assignments" + Below(playerUuid));
    return AskForData<ClanAssignmentModel>(route.AddExpectedErrors({404}));
}

auto GMClanService::GetClanAssignmentsForClan(Id clanUuid) -> Result<std::vector<ClanAssignmentDataModel>> {
    Route route = To(RouteKeys::GetClanAssignmentsByClan, MethodType::GET, Below(clanUuid) + "/assignments");
    return AskForData<ClanAssignmentListModel>(route.AddExpectedErrors({404}));
}

auto GMClanService::JoinClan(Id clanUuid) -> Result<ClanAssignmentDataModel> {
    return AskForData<ClanAssignmentModel>(To(RouteKeys::PostJoinClan, MethodType::POST, Below(clanUuid) + "/join"));
}

auto GMClanService::PromotePlayerToOwner(Id clanUuid, Id assignmentUuid) -> Done {
    return Tell(To(RouteKeys::PatchPromoteClanPlayer, MethodType::PATCH, AssignmentPath(clanUuid, assignmentUuid) + "/promote"));
}

auto GMClanService::KickPlayer(Id clanUuid, Id assignmentUuid, bool isPermanent) -> Done {
    // The flag is written out for false too. As it starts the query, no further path may be added
    // after it.
    const std::string path = AssignmentPath(clanUuid, assignmentUuid) + "/kick?permanent=" + (isPermanent ? "true" : "false");
    return Tell(To(RouteKeys::DeletePlayerFromClan, MethodType::DELETE, path));
}

auto GMClanService::LeaveClan(Id clanUuid) -> Done {
    // Only the clan is in the path; to remove a chosen member, KickPlayer takes an assignment's
    // id.
    return Tell(To(RouteKeys::DeleteLeaveClan, MethodType::DELETE, Below(clanUuid) + "/leave"));
}

auto GMClanService::RequestToJoinClan(Id clanUuid) -> Result<ClanRequestDataModel> {
    return AskForData<ClanRequestModel>(To(RouteKeys::PostRequestJoinClan, MethodType::POST, Below(clanUuid) + "/request-to-join"));
}

auto GMClanService::GetClanRequest(Id clanUuid, Id requestUuid) -> Result<ClanRequestDataModel> {
    return AskForData<ClanRequestModel>(To(RouteKeys::GetClanRequest, MethodType::GET, RequestPath(clanUuid, requestUuid)));
}

auto GMClanService::GetRequestsByPlayer() -> Result<std::vector<PlayerRequestDataModel>> {
    // Takes the id from m_online rather than from the caller, so it asks about the player who is
    // online.
    return AskForData<ClanRequestsByPlayerModel>(
        To(RouteKeys::GetClanRequestsByPlayer, MethodType::GET, "/requests" + Below(m_online.Id())));
}

auto GMClanService::GetRequestsByClan(Id clanUuid) -> Result<std::vector<ClanRequestDataModel>> {
    return AskForData<ClanRequestListModel>(To(RouteKeys::GetRequestsByClan, MethodType::GET, Below(clanUuid) + "/requests"));
}

// Accepting answers with an assignment, while declining below tells only whether it worked.
auto GMClanService::AcceptClanRequest(Id clanUuid, Id requestUuid) -> Result<ClanAssignmentDataModel> {
    const std::string path = RequestPath(clanUuid, requestUuid) + "/accept";
    return AskForData<ClanAssignmentModel>(To(RouteKeys::PostAcceptClanRequest, MethodType::POST, path));
}

auto GMClanService::DeclineClanRequest(Id clanUuid, Id requestUuid) -> Done {
    return Tell(To(RouteKeys::PostDeclineClanRequest, MethodType::POST, RequestPath(clanUuid, requestUuid) + "/decline"));
}

auto GMClanService::PostGiftRequest(const PostGiftRequestModel& giftRequestModel, Id clanUuid) -> Result<GetGiftRequestModel> {
    const Route route = To(RouteKeys::PostGiftRequest, MethodType::POST, Below(clanUuid) + "/gift-requests");
    return Ask(Carrying(giftRequestModel, route), Whole<GetGiftRequestModel>);
}

auto GMClanService::GetListOfGiftRequests(Id clanUuid) -> Result<GetListOfGiftRequestsModel> {
    return Ask(To(RouteKeys::GetListOfGiftRequests, MethodType::GET, Below(clanUuid) + "/gift-requests"),
               Whole<GetListOfGiftRequestsModel>);
}

auto GMClanService::PutFulfilGiftRequest(Id clanUuid, Id giftRequestUuid) -> Done {
    // The path names the clan and the request but no contributor, and no body is attached.
    const std::string path = Below(clanUuid) + "/gift-requests" + Below(giftRequestUuid) + "/contributors";
    return Tell(To(RouteKeys::PutFulfilGiftRequest, MethodType::PUT, path));
}

}  // namespace clans
