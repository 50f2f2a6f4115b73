#include "game/social/brisa_profile.h"

#include <fmt/format.h>

#include "engine/data/fields.h"

namespace social {

std::string BrisaProfile::GetDisplayName() const {
    return IsUsingFirstName && SocialFirstName && !SocialFirstName->empty() ? *SocialFirstName : PlayerName;
}

std::string BrisaProfile::GetString() const {
    return fmt::format(R"(Avatar: "{}"  PlayerName: "{}"  FirstName: "{}")", AvatarName, PlayerName, SocialFirstName.value_or(""));
}

void BrisaProfile::Describe(engine::Fields& f) {
    f("AvatarName", AvatarName)("PlayerName", PlayerName)("PlayerNameIndex1", PlayerNameIndex1)("PlayerNameIndex2", PlayerNameIndex2);
    f("SocialFirstName", SocialFirstName)("SocialPictureUrl", SocialPictureUrl)("IsUsingFirstName", IsUsingFirstName);
}

}  // namespace social
