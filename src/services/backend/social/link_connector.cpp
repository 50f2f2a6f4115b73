#include "services/backend/social/link_connector.h"

#include <array>

#include "services/backend/social/social_service.h"

namespace backend {

using engine::Task;

namespace {

bool AuthData::* LinkFlagOf(SocialNetwork network) {
    constexpr std::array k_flags{&AuthData::facebookLinked, &AuthData::appleLinked, &AuthData::facebookLimitedLinked,
                                 &AuthData::playGamesLinked, &AuthData::zendryAuthLinked};
    return k_flags.at(static_cast<std::size_t>(network));
}

}  // namespace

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
    co_return SaveOnSuccess(co_await m_socialService.SwitchPlayerWithRemoteState(relink), true);
}

Task<ResponseType> GmLinkConnector::SwitchPlayerWithLocalStateKeepGmId(GetRelinkingPlayersResult relink) {
    co_return SaveOnSuccess(co_await m_socialService.SwitchPlayerWithLocalStateKeepGmId(relink), true);
}

bool GmLinkConnector::LoadLinking() const { return m_socialService.Credentials().Get().*LinkFlagOf(m_network); }

void GmLinkConnector::SaveLinking(bool isLinked) {
    AuthData stored = m_socialService.Credentials().Get();
    stored.*LinkFlagOf(m_network) = isLinked;
    m_socialService.Credentials().Set(stored);
}

ResponseType GmLinkConnector::SaveOnSuccess(ResponseType result, bool isLinked) {
    if (result == ResponseType::Success) SaveLinking(isLinked);
    return result;
}

}  // namespace backend
