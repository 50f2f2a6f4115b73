#include "services/backend/social/social_linker.h"

#include <algorithm>

#include "services/backend/social/social_service.h"

namespace backend {

bool SocialLinker::IsLinked() const {
    return std::ranges::any_of(m_networks, [this](SocialNetwork network) { return m_socialService.IsSocialNetworkLinked(network); });
}

engine::Task<ResponseType> SocialLinker::SwitchPlayerWithLocalState(SocialAuth auth) {
    if (!LastRelinkingPlayersResult) return engine::CompletedTask(ResponseType::ClientError);
    return m_connector.SwitchPlayerWithLocalState(*LastRelinkingPlayersResult, std::move(auth));
}

engine::Task<ResponseType> SocialLinker::SwitchPlayerWithLocalStateKeepGmId() {
    if (!LastRelinkingPlayersResult) return engine::CompletedTask(ResponseType::ClientError);
    return m_connector.SwitchPlayerWithLocalStateKeepGmId(*LastRelinkingPlayersResult);
}

engine::Task<ResponseType> SocialLinker::SwitchPlayerWithRemoteState() {
    if (!LastRelinkingPlayersResult) return engine::CompletedTask(ResponseType::ClientError);
    return m_connector.SwitchPlayerWithRemoteState(*LastRelinkingPlayersResult);
}

}  // namespace backend
