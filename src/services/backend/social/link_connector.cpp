/*
 * Passes each operation on to the social service, with the connector's own network added. Link,
 * Unlink and SwitchPlayerWithLocalState wait for the answer and record the new link through
 * SaveOnSuccess. Relink and the other two switches return the service's task as it is, so this
 * class records nothing for them.
 */
#include "services/backend/social/link_connector.h"

#include "services/backend/social/social_service.h"

namespace backend {

using engine::Task;

Task<ResponseType> GmLinkConnector::Link(SocialAuth auth) {
    co_return SaveOnSuccess((co_await m_socialService.LinkSocial(auth, m_network)).response, true);
}

Task<ResponseType> GmLinkConnector::Unlink() {
    co_return SaveOnSuccess((co_await m_socialService.UnlinkSocial(m_network)).response, false);
}

Task<GetRelinkingPlayersResult> GmLinkConnector::Relink(SocialAuth auth) { return m_socialService.GetRelinkingPlayers(auth, m_network); }

Task<ResponseType> GmLinkConnector::SwitchPlayerWithLocalState(GetRelinkingPlayersResult relink, SocialAuth auth) {
    co_return SaveOnSuccess((co_await m_socialService.SwitchPlayerWithLocalState(relink, auth, m_network)).response, true);
}

Task<ResponseType> GmLinkConnector::SwitchPlayerWithRemoteState(GetRelinkingPlayersResult relink) {
    return m_socialService.SwitchPlayerWithRemoteState(relink, m_network);
}

Task<ResponseType> GmLinkConnector::SwitchPlayerWithLocalStateKeepGmId(GetRelinkingPlayersResult relink) {
    return m_socialService.SwitchPlayerWithLocalStateKeepGmId(relink, m_network);
}

bool GmLinkConnector::LoadLinking() const { return m_socialService.IsSocialNetworkLinked(m_network); }

// Passes the result through unchanged. With anything but Success the remembered flag stays: after
// a failed Unlink the network still counts as linked.
ResponseType GmLinkConnector::SaveOnSuccess(ResponseType result, bool isLinked) {
    if (result == ResponseType::Success) m_socialService.SetLinked(m_network, isLinked);
    return result;
}

}  // namespace backend
