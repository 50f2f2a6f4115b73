#include "game/social/game_social_service.h"

#include "engine/base/enum_names.h"
#include "game/account/saving/conflict_options.h"
#include "kit/foundation/log_utils.h"
#include "services/backend/social/social_linking_provider.h"

namespace social {

bool GameSocialService::IsSocialNetworkLinked() const { return m_provider && m_provider->IsLinked(); }

engine::Task<backend::ResponseType> GameSocialService::ResolveSocialLinkingConflict(backend::SocialNetwork network,
                                                                                    const account::ConflictOptionBase& option) {
    using enum account::GameAccountConflictOptionLocalityEnum;
    if (!m_provider || m_provider->SocialNetwork() != network) return engine::CompletedTask(backend::ResponseType::ClientError);
    if (option.Locality == Local) return m_provider->SwitchWithLocalKeepGmIdRelinkingState();
    if (option.Locality == Remote) return m_provider->SwitchWithRemoteRelinkingState();
    foundation::LogUtils::WarningLog("social linking conflict resolution option had unprocessable locality " +
                                     engine::EnumName(option.Locality));
    return engine::CompletedTask(backend::ResponseType::ClientError);
}

}  // namespace social
