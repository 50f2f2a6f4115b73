#include "fake_events.h"
#include "rules/account/reward_cards/event_reward_card_provider.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/board_fixture.h"

namespace account {
namespace {

using events::ShardKey;
using events::ShardTypeEnum;

class Shards : public BoardRules {
protected:
    std::shared_ptr<events::Shard> Receive(ShardTypeEnum type, const ShardKey& key, int count) {
        const auto shard = std::make_shared<events::Shard>(type, key, count);
        EXPECT_TRUE(AppService<RewardHandler>().TryHandleReward(shard, RewardHandlingContext::ActionCardContext));
        return shard;
    }
    ShardSystemService& System() { return AppService<ShardSystemService>(); }
    RewardCardDeckService& Decks() { return AppService<RewardCardDeckService>(); }
    int Progress(const char* deck) { return RewardCardCollectionState(game->Accounts()).GetDeckProgressIndex(deck); }
    void SaveAndRestart() {
        game->Account().SaveOnDevice();
        Restart();
    }

    const ShardKey coins{"Money", 250};  // needs fifteen shards for a set
    const ShardKey cat{"Token_Cat", 1};  // needs ten shards for a set
};

TEST_F(Shards, FullSetsAreRedeemedAndTheRestIsKeptAcrossRestarts) {
    Receive(ShardTypeEnum::InventoryItem, coins, 47);
    EXPECT_EQ(game->Account().ShardsSystem().ShardInventory().GetDeferredShardsCount(coins), 0);
    SaveAndRestart();
    EXPECT_EQ(game->Account().ShardsSystem().ShardInventory().GetDeferredShardsCount(coins), 47);
    EXPECT_EQ(System().TotalClaimableCount(), 3);

    const int money = game->Count(InventoryTypeEnum::Money);
    EXPECT_TRUE(System().ShardRedemptionHandler().TryRedeemSingle(coins));
    EXPECT_EQ(game->Count(InventoryTypeEnum::Money), money + 250);
    EXPECT_EQ(System().ShardRedemptionHandler().RedeemAllAvailable(coins), 2);
    EXPECT_EQ(game->Count(InventoryTypeEnum::Money), money + 750);
    EXPECT_EQ(System().GetShardsCount(coins), 2);
    EXPECT_FALSE(System().CanClaim(coins) || System().ShardRedemptionHandler().TryRedeemSingle(coins));

    const auto lives = System().ShardToRewardItemConverter().ConvertToRewardableItem(
        events::Shard(ShardTypeEnum::InventoryItem, {"Infinite_Lives", 1800}, 13));
    EXPECT_EQ(dynamic_cast<TimedInventoryItem&>(*lives).Amount(), 3600);
}

TEST_F(Shards, ASetOfLessThanNoneIsAsLargeAsAnyOther) {
    ShardSystemSettings settings;
    settings.DefaultConsumeRequirement = 15;
    for (const auto& [stated, needed] : {std::pair(5, 5), {0, 0}, {-5, 15}}) {
        settings.Requirements = {{coins, stated}};
        EXPECT_EQ(settings.GetCountRequirement(coins), needed);
    }
}

TEST_F(Shards, AFigureTakesNoMoreThanItNeedsAndThenLeavesTheDecks) {
    const auto catCards = [&] {
        Decks().ResetDeck("BoardPouch");
        return std::ranges::count_if(Decks().TryGetDeck("BoardPouch")->Remaining(),
                                     [&](const auto& card) { return RewardCardPackQueries::ContainsShard(*card, cat); });
    };
    EXPECT_EQ(catCards(), 2);
    Receive(ShardTypeEnum::Consumable, cat, 8);
    EXPECT_EQ(catCards(), 1);
    EXPECT_EQ(Receive(ShardTypeEnum::Consumable, cat, 5)->Count(), 2);
    EXPECT_EQ(Receive(ShardTypeEnum::Consumable, cat, 3)->Count(), 0);

    ASSERT_TRUE(System().ShardRedemptionHandler().TryRedeemSingle(cat));
    EXPECT_TRUE(game->Account().PlayerToken().HasPlayerToken("Cat"));
    EXPECT_EQ(catCards(), 0);

    // Events may still give shards of the cat. They make no second cat.
    Receive(ShardTypeEnum::Consumable, cat, 10);
    EXPECT_EQ(System().GetShardsCount(cat), 10);
    EXPECT_FALSE(System().CanClaim(cat));
    EXPECT_EQ(System().TotalClaimableCount(), 0);
}

TEST_F(Shards, ADeckGoesOnAfterARestartAndAPouchThatSpansAShuffleIsShownWhole) {
    const int size = Decks().TryGetDeckInfo("BoardPouch")->Remaining().Count();
    Decks().TryDrawCards("BoardPouch", size - 3);
    SaveAndRestart();
    Decks().TryDrawCards("BoardPouch", 1);
    EXPECT_EQ(Decks().TryGetDeck("BoardPouch")->Remaining().Count(), 2);
    EXPECT_EQ(Progress("BoardPouch"), size - 2);

    const auto next = Decks().TryGetNextNRewardsFromDeck("BoardPouch", 5).value();
    const auto drawn = Decks().TryDrawCards("BoardPouch", 5).value();
    EXPECT_THAT(next, testing::ElementsAre(drawn[0]->Item(), drawn[1]->Item()));
    const auto shown = Decks().TryGetLastNRewardsFromDeck("BoardPouch", 5).value();
    EXPECT_EQ(shown.size(), 5u);
    EXPECT_EQ(shown.back(), drawn[0]->Item());
    EXPECT_EQ(Progress("BoardPouch"), 5);
    EXPECT_FALSE(Decks().TryDrawCards("NoSuchDeck", 1));
}

TEST_F(Shards, EachPlayerGetsTheTutorialsPouchesOnceAndWhole) {
    for (const int catsBefore : {9, 0}) {
        game->NewPlayer(1);
        Receive(ShardTypeEnum::Consumable, cat, catsBefore);
        for (const bool isOfTutorial : {true, true, false}) {
            const auto choice = AppService<BoardRewardCardDeckService>().TryGetRewardCardPack().value();
            ASSERT_EQ(choice.tutorialPackUsed, isOfTutorial);
            if (isOfTutorial)
                EXPECT_TRUE(
                    AppService<RewardHandler>().TryHandleReward(choice.ToRewardCardItem(), RewardHandlingContext::ActionCardContext));
        }
        EXPECT_EQ(System().GetShardsCount(cat), std::min(catsBefore + 6, 10));
    }
}

TEST_F(Shards, TheDeckOfAnEventEndsWithItThoughTheNextRunHasOneOfThatName) {
    struct Event : events::IEvent, IRewardCardPackEvent {
        events::EventStateCategory state = events::EventStateCategory::Active;
        RewardCardPackPtr pack;

        std::string Id() const override { return "Event"; }
        events::EventStateCategory StateCategory() const override { return state; }
        RewardCardPackPtr TryGetPack(const std::string&) const override { return pack; }
    } event, nextWeeks;
    event.pack = Decks().TryGetPack("BoardPouch");
    nextWeeks.pack = Decks().TryGetPack("BigBoardPouch");
    nextWeeks.state = events::EventStateCategory::Loading;
    FakeEvents events;
    events.AddEvent(nextWeeks);
    events.AddEvent(event);
    RewardCardDeckFactory factory(1);
    EventRewardCardProvider provider(events, factory);

    const RewardCardDeckPtr deck = provider.TryGetDeck("BoardPouch");
    provider.PurgeInvalidDecks();
    EXPECT_EQ(provider.TryGetDeck("BoardPouch"), deck);
    EXPECT_EQ(provider.TryGetPack("BoardPouch"), event.pack);
    event.pack = nullptr;
    nextWeeks.state = events::EventStateCategory::Active;
    EXPECT_EQ(provider.TryGetDeck("BoardPouch"), deck);
    provider.PurgeInvalidDecks();
    EXPECT_EQ(provider.TryGetPack("BoardPouch"), nextWeeks.pack);
    nextWeeks.pack = nullptr;
    provider.PurgeInvalidDecks();
    EXPECT_FALSE(provider.TryGetDeck("BoardPouch"));
}

}  // namespace
}  // namespace account
