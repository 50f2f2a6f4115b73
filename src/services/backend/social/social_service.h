#pragma once

#include "services/backend/social/relinking.h"
#include "services/backend/social/social_link_repository.h"

namespace backend {

// Links social accounts to the player, and moves the device over to the player whom such an account belongs to.
class GMSocialService : public engine::Living {
public:
    explicit GMSocialService(GameManagerService& root);

    engine::Task<> GetSocialLinks();
    bool IsSocialLinkAvailable(SocialNetwork network) const { return m_links.IsSocialLinkAvailable(network); }
    // Whether the network is linked, as far as the device knows: without a connection, and at first with one, the backend hasn't
    // told it anew.
    bool IsSocialNetworkLinked(SocialNetwork network) const { return m_links.IsSocialNetworkLinked(network); }
    void SetLinked(SocialNetwork network, bool isLinked) { m_links.SetLinked(network, isLinked); }

    // Opens a session for the account's player, who is the present one when the account is new. The device's own session stays.
    engine::Task<LoginResponseModel> SocialLogin(const SocialAuth& auth, SocialNetwork network);
    engine::Task<GetRelinkingPlayersResult> GetRelinkingPlayers(SocialAuth auth, SocialNetwork network);

    engine::Task<GmResponse> LinkSocial(SocialAuth auth, SocialNetwork network);
    engine::Task<GmResponse> UnlinkSocial(SocialNetwork network);

    // The three ways out when the account is another player's: become that player with that player's progress; become that
    // player with this device's progress; stay, and take the link away from that player.
    engine::Task<ResponseType> SwitchPlayerWithRemoteState(GetRelinkingPlayersResult relink, SocialNetwork network);
    engine::Task<ResponseType> SwitchPlayerWithLocalStateKeepGmId(GetRelinkingPlayersResult relink, SocialNetwork network);
    engine::Task<GmResponse> SwitchPlayerWithLocalState(GetRelinkingPlayersResult relink, SocialAuth auth, SocialNetwork network);

private:
    AuthDataStore& Credentials();
    engine::Task<ResponseType> AssumeOtherPlayer(const GetRelinkingPlayersResult& relink, SocialNetwork network,
                                                 std::function<void()> takeOverData);

    GameManagerService& m_root;
    SocialLinkRepository m_links;
    RelinkPlayersDataProvider m_relinkPlayersDataProvider;
};

}  // namespace backend
