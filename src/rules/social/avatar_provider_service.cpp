#include "rules/social/avatar_provider_service.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/json.h"
#include "rules/social/brisa_profile.h"

namespace social {

void AvatarProviderService::Init() {
    m_cas.ReadText("DATA/AvatarInfo.json", [this](const std::string& text) {
        if (!text.empty()) m_avatarNames = foundation::Json::Deserialize<std::vector<std::string>>(text);
    });
}

// The name comes from a profile, so only letters, digits and "_" get into the path.
std::string AvatarProviderService::ChosenPicturePath(const std::string& avatarName, const content::ContentAbstractionSystem& cas) {
    const bool isPlain = std::ranges::all_of(avatarName, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
    const std::string path = PicturePath(avatarName);
    return isPlain && cas.CanLoadResourceAsAsset(path) ? path : PicturePath(ProfileAvatarUtils::k_defaultAvatarName);
}

}  // namespace social
