#include "rules/social/brisa_profile.h"

#include <gtest/gtest.h>

namespace {

TEST(PublicProfile, ANameIsShownAsOneShortLine) {
    const std::pair<std::string, std::string> cases[] = {
        {"JollyOtter", "JollyOtter"},
        {"Eve\n\nWins", "Eve  Wins"},
        {" \n ", ""},
        {"Eve\u2028\u2029\u0085Wins", "Eve   Wins"},
        {"e\u0301\u0302\u0303\u0304\u0305\u0306ve", "e\u0301\u0302\u0303ve"},
        {"\u0e01\u0e47\u0e47\u0e47\u0e47\u0e47\u0e47\u0e47", "\u0e01\u0e47\u0e47\u0e47\u0e47\u0e47"},
        {"\u1000\u103b\u1031\u102c\u103a", "\u1000\u103b\u1031\u102c\u103a"},
        {"Eve\u202eWins", "Eve Wins"},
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
