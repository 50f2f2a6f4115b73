#include "services/backend/social/social_service.h"

#include "services/backend/core/player_session.h"
#include "services/backend/game_manager_service.h"

namespace backend {

using engine::Task;

namespace {

const GmResponse k_offlineResponse{ResponseType::Offline, "Offline"};

std::string SocialLinkUrl(const AuthData& player, SocialNetwork network) {
    return player.playerUrl + "/social-link/" + SocialNetworkToString(network);
}

Task<ResponseLinks> DeleteSocialLink(ServiceBase& asPlayer, const AuthData& player, SocialNetwork network) {
    asPlayer.Routes().AddFromUrl(RouteKeys::DeleteUnlinkSocial, MethodType::DELETE, SocialLinkUrl(player, network), AuthType::SessionAuth,
                                 {});
    return asPlayer.PerformManagedRoute(RouteKeys::DeleteUnlinkSocial);
}

}  // namespace

GMSocialService::GMSocialService(GameManagerService& root)
    : m_root(root), m_links(root.Base(), root.Credentials()), m_relinkPlayersDataProvider(root) {}

AuthDataStore& GMSocialService::Credentials() { return m_root.Credentials(); }

Task<> GMSocialService::GetSocialLinks() { return m_links.GetSocialLinks(m_root.Id()); }

Task<LoginResponseModel> GMSocialService::SocialLogin(const SocialAuth& auth, SocialNetwork network) {
    auto route = m_root.Base().Route(RouteKeys::PostLoginAsSocialPlayer, MethodType::POST, "/players/login");
    route.AddAcceptHeaders({LoginResponseModel::k_contentType}).WithOutboundContentType(LoginRequestModel::k_contentType);
    route.WithBody(engine::WriteJson(SocialLoginModelFactory::Create(m_root.GetConfigProvider(), network, auth)));
    return m_root.Base().PerformManagedRoute<LoginResponseModel>(route.Build());
}

Task<GetRelinkingPlayersResult> GMSocialService::GetRelinkingPlayers(SocialAuth auth, SocialNetwork network) {
    if (!m_root.AuthenticatedAndOnline()) co_return GetRelinkingPlayersResult::Error(Credentials().Get(), k_offlineResponse.message);
    if (!IsSocialLinkAvailable(network)) co_await GetSocialLinks();  // the links are missing when the connect couldn't fetch them
    const LoginResponseModel login = co_await SocialLogin(auth, network);
    if (login.WasError) co_return GetRelinkingPlayersResult::Error(Credentials().Get(), login.ErrorMessage);
    co_return co_await m_relinkPlayersDataProvider.GetRelinkResult(Credentials().Get(), login);
}

Task<GmResponse> GMSocialService::LinkSocial(SocialAuth auth, SocialNetwork network) {
    if (!IsSocialLinkAvailable(network))
        co_return GmResponse{ResponseType::NetworkError, "Network unavailable: " + SocialNetworkToString(network)};
    if (!m_root.AuthenticatedAndOnline()) co_return k_offlineResponse;

    auto route = m_root.Base().Route(RouteKeys::PutLinkOrUpdateSocialNetwork, MethodType::PUT, "");
    route.WithUrl(SocialLinkUrl(Credentials().Get(), network)).WithBody(engine::WriteJson(SocialLinkModelFactory::Create(network, auth)));
    route.AddAcceptHeaders({SocialLinkModelFactory::k_contentType}).WithOutboundContentType(SocialLinkModelFactory::k_contentType);
    const ResponseLinks answer = co_await m_root.Base().PerformManagedRoute<ResponseLinks>(route.Build());
    if (answer.WasError) {
        co_return GmResponse{answer.StatusCode == 422 ? ResponseType::UnprocessableEntity : ResponseType::NetworkError,
                             answer.ErrorMessage};
    }
    co_await GetSocialLinks();
    co_return GmResponse();
}

Task<GmResponse> GMSocialService::UnlinkSocial(SocialNetwork network) {
    if (!m_root.AuthenticatedAndOnline()) co_return k_offlineResponse;
    const ResponseLinks answer = co_await DeleteSocialLink(m_root.Base(), Credentials().Get(), network);
    if (answer.WasError) co_return GmResponse{ResponseType::NetworkError, answer.ErrorMessage};
    co_await GetSocialLinks();
    co_return GmResponse();
}

Task<ResponseType> GMSocialService::AssumeOtherPlayer(const GetRelinkingPlayersResult& relink, SocialNetwork network,
                                                      std::function<void()> takeOverData) {
    // After a failed check there is no player to become: without credentials the device would log in as a new player.
    if (!relink.playerChanging) return engine::CompletedTask(ResponseType::ClientError);
    return m_root.AssumePlayer(AuthData::FromLogin(relink.remoteAuth, m_root.HttpDomain()), [this, network, takeOverData] {
        // stored together with the new player, as the game may end before the backend tells which networks are linked
        SetLinked(network, true);
        takeOverData();
    });
}

Task<ResponseType> GMSocialService::SwitchPlayerWithRemoteState(GetRelinkingPlayersResult relink, SocialNetwork network) {
    return AssumeOtherPlayer(relink, network, [this, relink] { m_root.SwitchPlayerServiceStatesWithRemote(relink); });
}

Task<ResponseType> GMSocialService::SwitchPlayerWithLocalStateKeepGmId(GetRelinkingPlayersResult relink, SocialNetwork network) {
    const auto sending = std::make_shared<std::optional<Task<>>>();
    const ResponseType result = co_await AssumeOtherPlayer(
        relink, network, [this, relink, sending] { sending->emplace(m_root.SwitchPlayerServiceStatesWithLocalKeepGmId(relink)); });
    if (result == ResponseType::Success) co_await engine::WhenAny(**sending);
    co_return result;
}

Task<GmResponse> GMSocialService::SwitchPlayerWithLocalState(GetRelinkingPlayersResult relink, SocialAuth auth, SocialNetwork network) {
    const std::unique_ptr<PlayerSession> other = m_root.OpenSession(relink.remoteAuth);
    // Either player may have no such link, so errors of the first two calls are ignored.
    co_await DeleteSocialLink(other->service, AuthData::FromLogin(relink.remoteAuth, m_root.HttpDomain()), network);
    co_await DeleteSocialLink(m_root.Base(), relink.localAuth, network);
    co_return co_await LinkSocial(auth, network);
}

}  // namespace backend
