#include <gmock/gmock.h>

#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "fake_events.h"
#include "game/world/building_rewards.h"
#include "game/world/city/building_spatial_position_manager.h"
#include "kit/foundation/json.h"
#include "kit/framework/signals/signal_service.h"
#include "log_lines.h"
#include "rules/account/player_device.h"
#include "rules/account/rewards/match_game_rewards.h"
#include "rules/account/rewards/reward_cards.h"
#include "rules/events/end_of_content_event.h"
#include "rules/events/event_items.h"
#include "rules/match_scene/levels/level_parameters.h"

namespace account {
namespace {

using enum InventoryTypeEnum;
using match_scene::LevelDifficultyEnum;
using testing::ElementsAre;
using testing::HasSubstr;

class RewardStrategies : public testing::Test {
protected:
    bool Give(inventory::ItemPtr item) { return game.rewards.TryHandleReward(std::move(item), RewardHandlingContext::DebugContext); }

    const LogLines log;
    PlayerDevice device;
    GameRun game{device};
};

class DigEvent : public engine::Living, public events::IEvent, public events::IEventWithCurrency {
public:
    std::vector<std::string> collected;
    std::string Id() const override { return "Event"; }
    InventoryTypeEnum CurrencyType() const override { return MinigameDigToken; }
    events::EventStateCategory StateCategory() const override { return events::EventStateCategory::Active; }
    void CollectItemById(const std::string& id, int amount) override { collected.push_back(id + ":" + std::to_string(amount)); }
};

TEST_F(RewardStrategies, NothingIsTakenAwayByAMinusInTheSettings) {
    Give(std::make_shared<InventoryItem>(Money, 10));
    Give(std::make_shared<TimedInventoryItem>(Lives, 60));
    const int money = game.Count(Money);
    Give(std::make_shared<InventoryItem>(Money, -3));
    Give(std::make_shared<TimedInventoryItem>(Lives, -60));
    EXPECT_EQ(game.Count(Money), money);
    EXPECT_EQ(game.Account().Inventory().TryGetTimer(Lives)->Duration(), engine::TimeSpan::Seconds(60));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("can't take anything away")));
}

TEST_F(RewardStrategies, EventsCollectTheirOwn) {
    DigEvent dig;
    FakeEvents running;
    running.AddEvent(dig);
    const framework::SignalService signals;
    game.rewards.AddStrategy(std::make_shared<EventCurrencyRewardHandlerStrategy>(running, signals));
    EXPECT_TRUE(Give(std::make_shared<events::EventCurrencyItem>(dig, "dig-tokens", 5, 2)));
    EXPECT_FALSE(Give(std::make_shared<events::EventCurrencyItem>(nullptr, MinigameDigToken, "dig-tokens", 5)));
    EXPECT_THAT(dig.collected, ElementsAre("dig-tokens:10"));
    EXPECT_EQ(game.Count(MinigameDigToken), 0);
}

class CoinCard : public IRewardCard {
public:
    std::string Name() const override { return "Coins"; }
    inventory::ItemPtr Item() const override { return std::make_shared<InventoryItem>(Money, 10); }
};

class CoinDeck : public IRewardCardDeckService {
public:
    std::optional<Cards> TryDrawCards(const std::string& deckName, int count) override {
        if (deckName != "Coins") return std::nullopt;
        Cards cards;
        for (int i = 0; i < count; ++i) cards.Add(std::make_shared<CoinCard>());
        return cards;
    }
};

class PouchListener : public engine::Living {
public:
    std::string packSize, boardId;
    void OnAwarded(const ShardRewardPackAwardedSignal& signal) {
        packSize = signal.PackSize;
        boardId = signal.BoardId;
    }
};

TEST_F(RewardStrategies, APouchGivesWhatItsCardsCarry) {
    framework::SignalService signals;
    PouchListener listener;
    signals.Subscribe<ShardRewardPackAwardedSignal>(&listener, &PouchListener::OnAwarded);
    CoinDeck decks;
    game.rewards.AddStrategy(std::make_shared<RewardCardsRewardItemStrategy>(game.accounts, decks, game.rewards, game.boards, signals));

    EXPECT_FALSE(Give(std::make_shared<RewardCardsRewardItem>("Shells", 3)));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Unable to draw 3 cards for deck Shells")));
    EXPECT_TRUE(Give(foundation::Json::Deserialize<inventory::ItemPtr>(
        R"({"ItemType": "RewardCardsRewardItem", "DeckName": "Coins", "Amount": 3, "PackSize": "Mega"})")));
    EXPECT_EQ(game.Count(Money), 30);
    EXPECT_EQ(listener.packSize, "Mega");
    EXPECT_EQ(listener.boardId, "Sea_Port");
}

TEST_F(RewardStrategies, AnErrorOverOneCardOfAPouchCostsNoOther) {
    struct Mistake : engine::Living {
        int heard = 0;
        void OnReward(const RewardContextProvider&, const RewardHandler::Items&) {
            if (++heard == 1) throw engine::Error("a listener's mistake");
        }
    } mistake;
    const framework::SignalService signals;
    CoinDeck decks;
    game.rewards.AddStrategy(std::make_shared<RewardCardsRewardItemStrategy>(game.accounts, decks, game.rewards, game.boards, signals));
    game.rewards.RewardHandled.Add(&mistake, &Mistake::OnReward);
    EXPECT_TRUE(Give(std::make_shared<RewardCardsRewardItem>("Coins", 3)));
    EXPECT_EQ(game.Count(Money), 30);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("a listener's mistake")));
}

TEST_F(RewardStrategies, BuildingsRiseNextToThePlayersFigure) {
    using enum board::PropertyGroupColorEnum;
    engine::SceneObject& city = device.engine.GetStage().Create("City");
    world::BuildingSpatialPositionManager buildings;
    const auto add = [&](float x, int viewIndex, bool isBuilt) {
        engine::SceneObject& building = device.engine.GetStage().Create("Building", &city);
        building.SetActive(isBuilt);
        buildings.Add({building, {x, 0, 0}, viewIndex, Blue});
    };
    add(9, 0, false);
    add(1, 1, true);
    add(-2, 2, false);
    add(3, 3, false);
    game.rewards.AddStrategy(std::make_shared<world::BuildingRewardHandlerStrategy>(game.accounts, buildings, city));

    EXPECT_TRUE(Give(std::make_shared<world::BuildingRewardItem>(2)));
    std::vector<bool> owned;
    for (int view = 0; view < 4; ++view) owned.push_back(game.Account().BuildingPortfolio().IsBuildingOwned(Blue, view));
    EXPECT_THAT(owned, ElementsAre(false, false, true, true));
    EXPECT_FALSE(Give(std::make_shared<world::BuildingRewardItem>(0)));
}

TEST(MatchGameRewardsFromAfar, AreThoseOfTheLevelsDifficulty) {
    const auto model = foundation::Json::Deserialize<MatchGameRewardsLevelVariantDataModel>(R"({"MatchGameRewardsLevelVariants": {
        "2": {"JsonInventoryItems": [{"InventoryType": "Money", "Amount": 100}]},
        "12": {"JsonInventoryItems": [{"InventoryType": "Dice", "Amount": 4}]}}})");
    EXPECT_FALSE(model.SelectActiveVariant({LevelDifficultyEnum::Relief}));
    EXPECT_EQ(InventoryUtils::Count(model.SelectActiveVariant({LevelDifficultyEnum::Regular})->Rewards, Money), 100);
    EXPECT_EQ(InventoryUtils::Count(model.SelectActiveVariant({LevelDifficultyEnum::SuperHard})->Rewards, Dice), 4);
}

}  // namespace
}  // namespace account
