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

    // Add the routes whose addresses the backend has told. Without an address they do nothing.
    void AddPlayerRoute(const std::string& url);
    void AddInventoryRoute(const ResponseLinks& player);

    PlayerLife player;
    GMCAuthenticator authenticator;
    RouteDispatcher dispatcher;
    DataStore responses;
    ServiceBase service{dispatcher, responses, player};
};

}  // namespace backend
