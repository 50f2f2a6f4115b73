#pragma once

#include "services/backend/core/authenticator.h"
#include "services/backend/core/data_store.h"
#include "services/backend/core/service_base.h"

namespace backend {

struct GameManagerSetup;

// All that calls in one player's name go through: the session, the routes learned in it, and the answers that it got.
class PlayerSession {
public:
    PlayerSession(const GameManagerSetup& setup, GMCAuthenticator::ReAuthFunction reAuth);

    // These two do nothing when the link that they need is missing.
    void AddPlayerRoute(const std::string& url);
    void AddInventoryRoute(const ResponseLinks& player);

    PlayerLife player;
    GMCAuthenticator authenticator;
    RouteDispatcher dispatcher;
    DataStore responses;
    ServiceBase service{dispatcher, responses, player};
};

}  // namespace backend
