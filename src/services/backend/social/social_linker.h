#pragma once

#include <optional>
#include <vector>

#include "services/backend/social/link_connector.h"

namespace backend {

// One network's link at the backend. Keeps the last check of whose account it is, which the functions for switching the player go
// by.
class SocialLinker {
public:
    // One network may go by several names: it counts as linked when the backend lists one of them so.
    SocialLinker(GmLinkConnector& connector, const GMSocialService& socialService, std::vector<SocialNetwork> networks)
        : m_connector(connector), m_socialService(socialService), m_networks(std::move(networks)) {}
    virtual ~SocialLinker() = default;

    virtual bool IsLinked() const;
    virtual engine::Task<ResponseType> Link(SocialAuth auth) { return m_connector.Link(std::move(auth)); }
    virtual engine::Task<ResponseType> Unlink() { return m_connector.Unlink(); }
    virtual engine::Task<GetRelinkingPlayersResult> Relink(SocialAuth auth) { return m_connector.Relink(std::move(auth)); }

    std::optional<GetRelinkingPlayersResult> LastRelinkingPlayersResult;

    // Switch the device to the player whom the last check has found; without a check they answer ClientError.
    virtual engine::Task<ResponseType> SwitchPlayerWithLocalState(SocialAuth auth);
    virtual engine::Task<ResponseType> SwitchPlayerWithLocalStateKeepGmId();
    virtual engine::Task<ResponseType> SwitchPlayerWithRemoteState();

private:
    GmLinkConnector& m_connector;
    const GMSocialService& m_socialService;
    const std::vector<SocialNetwork> m_networks;
};

template <SocialNetwork... Networks>
class SocialLinkerOf : public SocialLinker {
public:
    SocialLinkerOf(GmLinkConnector& connector, const GMSocialService& socialService)
        : SocialLinker(connector, socialService, {Networks...}) {}
};

using AppleSocialLinker = SocialLinkerOf<SocialNetwork::AppleID>;
using FacebookSocialLinker = SocialLinkerOf<SocialNetwork::Facebook, SocialNetwork::FacebookLimited>;
using PlayGamesLinker = SocialLinkerOf<SocialNetwork::PlayGames>;

}  // namespace backend
