#include "engine/assets/asset_reader.h"
#include "rules/account/facets/ftue_sequences.h"
#include "rules/board/board_fixture.h"

namespace board {
namespace {

using account::InventoryTypeEnum;

class BoardRulesOfCards : public BoardRules {
protected:
    struct Drawn {
        engine::Maybe<const ICard> card;
        const CardHandler& handler;
    };

    Drawn DrawOn(const ITileInfo& tile) {
        HeadlessScene& scene = game->Scene();
        if (const auto chance = tile.As<IChanceTileInfo>()) {
            return {scene.chance.ChanceCardProvider().BeginDrawCard(chance->ChanceColour()).Result(), scene.chance.ChanceCardHandler()};
        }
        if (tile.Type() == TileTypeEnum::TreasureCrate) {
            return {scene.crates.TreasureCrateCardProvider().BeginDrawCard().Result(), scene.crates.TreasureCrateCardHandler()};
        }
        return {scene.railways.TryGetRandomCard(BoardUtils::GetStationIndexFromTileIndex(tile.IndexOnBoard())).Result(),
                scene.railways.CardHandler()};
    }

    std::set<std::string> IdsOn(const ITileInfo& tile) {
        std::set<std::string> ids;
        const auto add = [&ids](const auto& deck) {
            for (const ICard* card : deck.Cards()) ids.insert(card->CardId());
        };
        HeadlessScene& scene = game->Scene();
        if (const auto chance = tile.As<IChanceTileInfo>()) add(*scene.chance.ChanceCardProvider().TryGetDeck(chance->ChanceColour()));
        if (tile.Type() == TileTypeEnum::TreasureCrate) add(*scene.crates.TreasureCrateCardProvider().ResolveNonWeightedDeck());
        if (tile.Type() == TileTypeEnum::Railway) add(*scene.decks->RailwayCardDecks[tile.IndexOnBoard() / 10]);
        return ids;
    }

    std::string TextOf(const std::string& key) {
        return AppService<presentation::GameLocalisationService>().LocalisationManager().TextLocalisationManager().LookupString(key);
    }

    // How much the player holds of a reward's kind: a number, or seconds for timed ones.
    int Held(const inventory::ItemBase& item) {
        const InventoryTypeEnum type = dynamic_cast<const account::IInventoryItem&>(item).InventoryType();
        if (!dynamic_cast<const account::TimedInventoryItem*>(&item)) return game->Count(type);
        return game->Account().Board().TimedInventoryAccruedCurrentBoard.GetRecord(type);
    }

    // Compares what the card did with the words that the player reads on it, as far as they tell.
    void ExpectToDoWhatItSays(const Drawn& drawn, int from) {
        const std::string says = TextOf(drawn.card->As<CardSO>()->ActionLocaKey());
        SCOPED_TRACE(drawn.card->CardId() + ": " + says);
        const CardOutcome outcome = drawn.handler.TryHandle(drawn.card).value();
        const auto typeOf = [&](int tile) { return game->Info().GetTileInfo(tile % 40)->Type(); };

        if (int tiles = 0; std::sscanf(says.c_str(), "Move %d", &tiles) == 1) {
            EXPECT_EQ(std::get<CardMove>(outcome).moveAmount, tiles);
        } else if (std::sscanf(says.c_str(), "Hop %d", &tiles) == 1) {
            EXPECT_EQ(std::get<CardTeleport>(outcome).targetTileIndex, (from - tiles + 40) % 40);
        } else if (says.starts_with("Walk to the next")) {
            int steps = 1;
            while (typeOf(from + steps) != (says.ends_with("stop") ? TileTypeEnum::Railway : TileTypeEnum::Property)) ++steps;
            EXPECT_EQ(std::get<CardMove>(outcome).moveAmount, steps);
        } else if (says.ends_with("Start")) {
            EXPECT_EQ(std::get<CardTeleport>(outcome).targetTileIndex, 0);
        } else if (says.ends_with("roadworks")) {
            EXPECT_TRUE(std::holds_alternative<CardGoToJail>(outcome));
        } else if (const auto ticket = drawn.card->As<TeleportToTileChanceCardSO>()) {
            EXPECT_EQ(std::get<CardTeleport>(outcome).targetTileIndex, ticket->DestinationTileId());
            EXPECT_EQ(typeOf(ticket->DestinationTileId()), TileTypeEnum::Property);
        } else if (const auto gift = drawn.card->As<IRewardCard>()) {
            const inventory::ItemBase& reward = *gift->Rewards()[0];
            const int before = Held(reward);
            HeadlessPlayer(*game).Follow(outcome);
            EXPECT_EQ(Held(reward) - before, dynamic_cast<const account::IInventoryItem&>(reward).Amount());
        } else {
            EXPECT_EQ(std::get<CardRewardCeremony>(outcome).rewards.Count(), drawn.card->As<BoardDeckDrawCard>()->DrawCount);
            EXPECT_FALSE(game->Account().ShardsSystem().ShardInventory().Shards().empty());
            HeadlessPlayer(*game).Follow(outcome);
        }
        HeadlessPlayer(*game).RequireShownBalanceToBeReal();
    }

    void ExpectEveryCardToBeDrawnAndToWork() {
        for (int index = 0; index < 40; ++index) {
            const ITileInfo& tile = *game->Info().GetTileInfo(index);
            game->PutTokenOn(index);
            game->Account().Board().Stats.SetStat(account::CurrentActiveBoardStatsEnum::ActionCardShardsRewarded, 0);
            game->Scene().actions.DebugBiasingLevel = BiasingLevelEnum::Disabled;
            std::set<std::string> missing = IdsOn(tile);
            for (int draw = 0; draw < 1000 && !missing.empty(); ++draw) {
                // The pouch has no weight of its own. Only the biasing draws it, which knows whether the player collects shards.
                if (missing == std::set<std::string>{"LittlePouch"}) game->Scene().actions.DebugBiasingLevel = BiasingLevelEnum::Full;
                const Drawn drawn = DrawOn(tile);
                m_cardsTried += missing.contains(drawn.card->CardId());
                if (missing.erase(drawn.card->CardId()) || game->Scene().actions.IsActive()) ExpectToDoWhatItSays(drawn, index);
            }
            EXPECT_THAT(missing, testing::IsEmpty()) << "on tile " << index;
        }
    }

    int m_cardsTried = 0;
};

TEST_F(BoardRulesOfCards, EveryCardOfEveryDeckIsDrawnAndDoesWhatItSays) {
    Configure(config::GameConfigurationBoolEnum::ShardSystemEnabled);
    game->Account().Board().SetBoardIndex(1);
    game->Account().MatchGameProgress().SetLevelIndex(30);
    ExpectEveryCardToBeDrawnAndToWork();
    game->Account().Board().SetEndOfContentBoardActive(true);
    ExpectEveryCardToBeDrawnAndToWork();
    EXPECT_GT(m_cardsTried, 100);
}

TEST_F(BoardRulesOfCards, ACrateGivesNoBoostBeforeThePlayerKnowsIt) {
    const ITileInfo& crate = *game->Info().GetTileInfo(4);
    const auto drawn = [&] {
        std::set<std::string> ids;
        for (int draw = 0; draw < 30; ++draw) ids.insert(DrawOn(crate).card->CardId());
        return ids;
    };
    // The player is so late on the board that he is due a line bomb, and has already got all the money that the board is meant to
    // give.
    game->Account().Ints().Set("StrtOfB_LvlIdx", -10);
    game->Account().Board().InventoryAccruedCurrentBoard.Record(InventoryTypeEnum::Money, 100'000);
    game->Account().Board().InventoryAccruedCurrentBoard.Record(InventoryTypeEnum::InGameBoostDamageSingle, 10);
    game->Account().Board().InventoryAccruedCurrentBoard.Record(InventoryTypeEnum::InGameBoostShuffle, 10);
    game->Account().Board().TimedInventoryAccruedCurrentBoard.Record(InventoryTypeEnum::Lives, 100'000);
    game->Account().MatchGameProgress().SetLevelIndex(7);
    EXPECT_FALSE(drawn().contains("Leftovers"));
    game->Account().MatchGameProgress().SetLevelIndex(8);
    EXPECT_THAT(drawn(), testing::ElementsAre("Leftovers"));
}

TEST_F(BoardRulesOfCards, TheTutorialsCardsComeFirstAndOneThatTheDeckLacksIsSkipped) {
    game->Account().CreateFixedFTUESequences({.ChanceCardNameSequence = {"WetCement", "NoSuchCard", "WetCement"}});
    const ITileInfo& pink = *game->Info().GetTileInfo(3);
    EXPECT_EQ(DrawOn(pink).card->CardId(), "WetCement");
    EXPECT_TRUE(DrawOn(pink).card);
    EXPECT_EQ(DrawOn(pink).card->CardId(), "WetCement");
    EXPECT_FALSE(game->Scene().railways.TryGetRandomCard(4).Result());
}

TEST_F(BoardRulesOfCards, AWalkBackwardsBecomesATeleportAndCardsWithoutWeightAreNotDrawn) {
    const auto card = std::make_shared<MoveByTilesChanceCardSO>();
    engine::AssetReader reader(game->Engine());
    card->Read(engine::ParseJson(R"({"MoveAmount": -3})"), reader);
    EXPECT_EQ(std::get<CardTeleport>(game->Scene().chance.ChanceCardHandler().TryHandle(*card).value()).targetTileIndex, 37);

    WeightedCards<ICard> deck;
    deck.AddItem({card, 0});
    EXPECT_FALSE(DrawByWeight(deck, game->Engine().Random()));
}

}  // namespace
}  // namespace board
