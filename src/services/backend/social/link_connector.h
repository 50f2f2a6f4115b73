#pragma once

#include "services/backend/social/relinking.h"
#include "services/backend/social/social_network.h"

namespace backend {

class GMSocialService;

// The social service's operations for one network. It remembers on the device whether that network is linked.
class GmLinkConnector : public engine::Living {
public:
    GmLinkConnector(GMSocialService& socialService, SocialNetwork network) : m_socialService(socialService), m_network(network) {}

    engine::Task<ResponseType> Link(SocialAuth auth);
    engine::Task<ResponseType> Unlink();
    engine::Task<GetRelinkingPlayersResult> Relink(SocialAuth auth);
    engine::Task<ResponseType> SwitchPlayerWithLocalState(GetRelinkingPlayersResult relink, SocialAuth auth);
    engine::Task<ResponseType> SwitchPlayerWithRemoteState(GetRelinkingPlayersResult relink);
    engine::Task<ResponseType> SwitchPlayerWithLocalStateKeepGmId(GetRelinkingPlayersResult relink);

    // Whether the network is linked, as the device knows it, offline too.
    bool LoadLinking() const;

private:
    ResponseType SaveOnSuccess(ResponseType result, bool isLinked);

    GMSocialService& m_socialService;
    const SocialNetwork m_network;
};

template <SocialNetwork Network>
class GmLinkConnectorOf : public GmLinkConnector {
public:
    explicit GmLinkConnectorOf(GMSocialService& socialService) : GmLinkConnector(socialService, Network) {}
};

using GmFacebook = GmLinkConnectorOf<SocialNetwork::Facebook>;
using GmApple = GmLinkConnectorOf<SocialNetwork::AppleID>;
using GmFacebookLimited = GmLinkConnectorOf<SocialNetwork::FacebookLimited>;
using GmPlayGames = GmLinkConnectorOf<SocialNetwork::PlayGames>;
using GmZendryAuth = GmLinkConnectorOf<SocialNetwork::Zendry>;

}  // namespace backend
