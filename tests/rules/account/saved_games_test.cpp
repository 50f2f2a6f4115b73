#include "rules/account/saved_game.h"
#include "rules/board/board_fixture.h"

namespace account {
namespace {

using engine::Value;

// The path of the first member that is lost or changed; empty when there is none. New members are allowed.
std::string FindLoss(const Value& before, const Value& now, const std::string& path = "") {
    if (before.IsObject() && now.IsObject()) {
        for (const auto& [name, value] : before.AsObject()) {
            const Value* const member = now.Find(name);
            const std::string loss = member ? FindLoss(value, *member, path + "." + name) : path + "." + name;
            if (!loss.empty()) return loss;
        }
        return "";
    }
    if (!before.IsArray() || !now.IsArray()) return before == now ? "" : path;
    if (before.AsArray().size() != now.AsArray().size()) return path;
    for (std::size_t i = 0; i < before.AsArray().size(); ++i) {
        if (const std::string loss = FindLoss(before.AsArray()[i], now.AsArray()[i], fmt::format("{}[{}]", path, i)); !loss.empty())
            return loss;
    }
    return "";
}

const std::string k_savedGames = "tests/rules/account/saved_games";

// Games of players who have come far, each saved by a version of the game that players have had. If a member is renamed, all these
// players lose what is stored under its old name.
class SavedGame : public BoardRules, public testing::WithParamInterface<std::string> {};

TEST_P(SavedGame, IsReadWithAllThatThePlayerHas) {
    const Value file = engine::ParseJson(engine::ReadFile(k_savedGames + "/" + GetParam()).value());
    const auto data = std::make_shared<GameAccountData>();
    engine::DataReader reader;
    engine::ReadMembers(*data, *file.Find("Account"), reader);
    EXPECT_EQ(FindLoss(*file.Find("Account"), engine::WriteMembers(*data)), "");
    const std::shared_ptr<GameAccount> account = game->Accounts().CreateGameAccountFromData(data);
    EXPECT_EQ(FindLoss(*file.Find("Has"), WhatHeHas(*account, AppService<board::BoardInfoService>())), "");
}

INSTANTIATE_TEST_SUITE_P(, SavedGame, testing::ValuesIn(engine::FolderListing(k_savedGames).files), [](const auto& each) {
    std::string name = "Of" + each.param.substr(0, each.param.find('.'));
    std::ranges::replace(name, '-', '_');
    return name;
});

}  // namespace
}  // namespace account
