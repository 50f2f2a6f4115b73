#include "stand_ins/server/rivals.h"

#include <cmath>
#include <fmt/core.h>
#include <numbers>

#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/data/fields.h"
#include "stand_ins/server/server.h"

namespace stand_ins {

namespace {

std::uint64_t SeedOfBoard(const std::string& board) {
    std::uint64_t seed = 0;
    for (const unsigned char letter : board) seed = seed * 131 + letter;
    return seed;
}

Array NamesOfRivals(const Value& looks) {
    Array names;
    for (const Value& first : Required(looks, "first-words").AsArray()) {
        for (const Value& second : Required(looks, "second-words").AsArray()) names.push_back(first.AsText() + " " + second.AsText());
    }
    return names;
}

// The profile of the one rival who has signed in at a network, with the name and photograph of his account there.
Value SignedInRival(Server& server, const Value& looks) {
    return Object{{"AvatarName", "SocialPicture"},
                  {"PlayerName", ""},
                  {"SocialFirstName", Required(looks, "first-name")},
                  {"SocialPictureUrl", server.Content().Publish("rivals/" + RequiredText(looks, "picture")).link},
                  {"IsUsingFirstName", true}};
}

}  // namespace

void RivalsInfo::Describe(engine::Fields& f) { f("count", count)("points-per-day", pointsPerDay)("head-start-hours", headStartHours); }

std::vector<Rival> Rival::Of(Server& server, const std::string& board, const RivalsInfo& info, engine::TimeSpan played) {
    constexpr int k_placeOfSignedInRival = 1;
    constexpr double k_pointsOfOneSitting = 40;  // how many points the best rival makes in one sitting
    const double days = (played.TotalSeconds() / 3600 + info.headStartHours) / 24;
    const double best = days * info.pointsPerDay;
    const Value looks = server.Content().ReadJson("rivals/looks.json");
    Array names = NamesOfRivals(looks);
    engine::Random chance(SeedOfBoard(board));

    std::vector<Rival> rivals;
    for (int place = 0; place < info.count && !names.empty(); ++place) {
        const Value profile =
            Object{{"AvatarName", chance.Choose(Required(looks, "avatars").AsArray())}, {"PlayerName", chance.Take(names)}};
        // Rivals play in spells, each in a rhythm of his own, so that they overtake each other. No score ever falls.
        const double pace = std::pow(1 - static_cast<double>(place) / info.count, 2);
        const double rhythm = 2 * std::numbers::pi / k_pointsOfOneSitting, phase = chance.Unit() * 2 * std::numbers::pi;
        const double effort = best + (std::sin(best * rhythm + phase) - std::sin(phase)) / rhythm * 0.8;
        rivals.push_back({fmt::format("rival-{:03}", place), place == k_placeOfSignedInRival ? SignedInRival(server, looks) : profile,
                          1 + engine::ToInt<int>(pace * effort)});
    }
    return rivals;
}

}  // namespace stand_ins
