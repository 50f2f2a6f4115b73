#pragma once

#include <fmt/core.h>
#include <gmock/gmock.h>

#include "log_lines.h"
#include "rules/board/headless_player.h"

// A new player on the first board. The test fails when an error is left in the log.
class BoardRules : public testing::Test {
protected:
    BoardRules() { Restart(); }
    void TearDown() override { EXPECT_THAT(log.errors, testing::IsEmpty()); }

    // Starts the game anew without saving, as after the battery was taken out.
    void Restart() { game.emplace(phone); }
    void Configure(config::GameConfigurationBoolEnum key) {
        AppService<config::GameConfigurationService>().AddOverride({.Name = "Test", .Priority = 2000, .Bools = {{key, true}}});
    }
    void GiveDeedsButOne() {
        for (int tile = 2; tile < game->Info().TileCount(); ++tile) {
            if (const auto property = game->Info().TryGetPropertyInfo(tile))
                game->Account().PropertyPortfolio().TryAddProperty(*property, "");
        }
    }

    LogLines log;
    const TempFolder phone;
    std::optional<HeadlessBoard> game;
};

// Writes down what the tiles tell, as "Entered 3".
class TileDiary : public engine::Living {
public:
    explicit TileDiary(HeadlessBoard& game) { game.Scene().tiles.TileInteractionEvent.Add(this, &TileDiary::OnInteraction); }

    std::vector<std::string> lines;
    std::function<void(const std::string&)> afterLine;

private:
    void OnInteraction(const board::ITileInfo& tile, const std::string& behaviour) {
        lines.push_back(fmt::format("{} {}", behaviour, tile.IndexOnBoard()));
        if (afterLine) afterLine(lines.back());
    }
};
