#include "rules/social/avatar_provider_service.h"

#include "engine/data/fields.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/json.h"

namespace social {

void AvatarProviderService::Init() {
    m_cas.ReadText("DATA/AvatarInfo.json", [this](const std::string& text) {
        if (!text.empty()) m_avatarNames = foundation::Json::Deserialize<std::vector<std::string>>(text);
    });
}

}  // namespace social
