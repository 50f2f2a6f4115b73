#include "rules/social/brisa_profile.h"

#include <fmt/format.h>
#include <re2/re2.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "kit/foundation/utils/text_utils.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace social {

// The name as it can be shown: its owner may have written anything, so it is cut to one short line.
std::string BrisaProfile::GetDisplayName() const {
    constexpr std::size_t k_mostCharacters = 32, k_mostBytesOfCharacter = 4;
    const std::string& written =
        IsUsingFirstName && SocialFirstName && !engine::Trim(*SocialFirstName).empty() ? *SocialFirstName : PlayerName;
    std::string name = foundation::Truncate(written.substr(0, k_mostCharacters * k_mostBytesOfCharacter), k_mostCharacters, "");
    if (name.size() < written.size()) name += "…";
    static const RE2 s_lineEnd(R"([\p{Cc}\p{Zl}\p{Zp}])"), s_pileOfAccents(R"((\p{Inherited}{3})\p{Inherited}+)");
    RE2::GlobalReplace(&name, s_lineEnd, " ");
    RE2::GlobalReplace(&name, s_pileOfAccents, R"(\1)");
    return engine::Trim(name).empty() ? std::string() : name;
}

std::string BrisaProfile::GetDisplayName(const presentation::GameLocalisationService& texts) const {
    const std::string name = GetDisplayName();
    return name.empty() ? texts.GetLocalisedTextFromKey("Info[SocialLog_SomePlayer]") : name;
}

std::string BrisaProfile::GetString() const {
    return fmt::format(R"(Avatar: "{}"  PlayerName: "{}"  FirstName: "{}")", AvatarName, PlayerName, SocialFirstName.value_or(""));
}

void BrisaProfile::Describe(engine::Fields& f) {
    f("AvatarName", AvatarName)("PlayerName", PlayerName)("PlayerNameIndex1", PlayerNameIndex1)("PlayerNameIndex2", PlayerNameIndex2);
    f("SocialFirstName", SocialFirstName)("SocialPictureUrl", SocialPictureUrl)("IsUsingFirstName", IsUsingFirstName);
}

}  // namespace social
