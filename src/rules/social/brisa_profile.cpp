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
    // The latter ones would turn the direction of the sentence in which the name stands.
    static const RE2 s_breaksAndTurns(R"([\p{Cc}\p{Zl}\p{Zp}\x{202A}-\x{202E}\x{2066}-\x{2069}])");
    // Burmese names have up to five marks on a letter.
    static const RE2 s_pileOfMarks(R"((\p{Inherited}{3}|\p{M}{5})\p{M}+)");
    RE2::GlobalReplace(&name, s_breaksAndTurns, " ");
    RE2::GlobalReplace(&name, s_pileOfMarks, R"(\1)");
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
