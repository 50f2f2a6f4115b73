#include "rules/social/brisa_profile.h"

#include <gtest/gtest.h>

namespace {

TEST(PublicProfile, ANameIsShownAsOneShortLine) {
    const std::pair<std::string, std::string> cases[] = {
        {"JollyOtter", "JollyOtter"},
        {"Eve\n\nWins", "Eve  Wins"},
        {" \n ", ""},
        {std::string(100'000, 'W'), std::string(32, 'W') + "…"},
        {std::string(31, 'W') + "\u00e9\u00e9", std::string(31, 'W') + "\u00e9…"},
    };
    for (const auto& [written, shown] : cases) {
        social::BrisaProfile profile;
        profile.PlayerName = written;
        EXPECT_EQ(profile.GetDisplayName(), shown);
    }
}

}  // namespace
