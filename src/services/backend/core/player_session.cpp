#include "services/backend/core/player_session.h"

#include "services/backend/game_manager_service.h"

namespace backend {

PlayerSession::PlayerSession(const GameManagerSetup& setup, GMCAuthenticator::ReAuthFunction reAuth)
    : authenticator(std::move(reAuth), setup.config, setup.sessionAuthFactory, setup.time),
      dispatcher(authenticator, setup.connectivity, setup.requestProvider, setup.clock, Routes(setup.baseDomain), player) {}

void PlayerSession::AddPlayerRoute(const std::string& url) {
    if (url.empty()) return;
    service.Routes().AddFromUrl(RouteKeys::GetPlayer, MethodType::GET, url, AuthType::SessionAuth, {PlayerModel::k_contentType});
}

void PlayerSession::AddInventoryRoute(const ResponseLinks& player) {
    const std::string url = FindHref(player.links, "inventory");
    if (url.empty()) return;
    service.Routes().AddFromUrl(RouteKeys::GetInventoryDefinitions, MethodType::GET, url, AuthType::SessionAuth,
                                {"application/vnd.quorvel.inventory.definitions.v1+json"});
}

}  // namespace backend
