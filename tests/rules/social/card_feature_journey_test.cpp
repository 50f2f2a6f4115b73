#include <gmock/gmock.h>

#include "board_journey.h"
#include "darkness.h"
#include "engine/draw/image.h"
#include "game/hud/medallions/medallion_reward_ceremony.h"
#include "game/hud/world_hud.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "game/world/pos_or_neg/pos_or_neg_board_manager.h"
#include "game/world/pos_or_neg/pos_or_neg_game_feature.h"
#include "game/world/pos_or_neg/pos_or_neg_popup_view.h"
#include "kit/foundation/json.h"
#include "rules/analytics/sessions/session_model.h"
#include "rules/social/bots/bot_service.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_service.h"
#include "sent_events.h"

namespace {

class SocialJourneyWithCards : public BoardJourney {
protected:
    using Action = social::PosOrNegSocialFeatureActions;
    static constexpr auto k_card = account::InventoryTypeEnum::SocialFeatureCard;
    static constexpr auto k_money = account::InventoryTypeEnum::Money;
    static constexpr int k_lampHouse = 14;

    SocialJourneyWithCards() { setup.firstScene = "SocialFeatureDemo"; }

    void StartWithCards(int cards) {
        StartOnBoard([&](account::GameAccount&) { Game().Set(k_card, cards); });
    }
    social::PosOrNegSocialFeatureService& Feature() { return Service<social::PosOrNegSocialFeatureService>(); }
    std::string Bot(int index) { return Service<social::BotService>().BotProvider().Bots()[index]->GUID; }
    int Faces() { return Game().Engine().GetStage().FindAll<world::PosOrNegSocialFeatureTileAttachmentMono>().Count(); }
    void ClearStatuses() {
        for (const auto& record : engine::List(Feature().GameAccountSocialFeature().ActiveActionHistory().Records()))
            Feature().TileStatusProvider().ConsumeStatus(record.TileIndex);
    }
};

TEST_F(SocialJourneyWithCards, ABotsFaceStandsOnTheUtilityUntilThePlayerLandsThereAndIsPaid) {
    StartOnBoard(
        [this](account::GameAccount& account) {
            account.GameAccountSocialFeature().SetTileStatus(k_lampHouse, Action::Positive, Bot(1));
            account.GameAccountSocialFeature().RecordLastAttackSessionCount();
        },
        10);
    ASSERT_EQ(Faces(), 1);
    SavePicture("FaceOnTile");
    const int money = Game().Count(k_money);

    ASSERT_TRUE(Roll(4));
    ASSERT_TRUE(Until([this] { return Sees("Oscar Hootley") && Sees("made this deal"); }));
    Wait(4);
    EXPECT_EQ(Screen(), "FSRegularUtilityTile");
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Game().Count(k_money), money + 60);
    EXPECT_EQ(Faces(), 0);

    // The medallion leads a player without a card to a popup that tells how to get some.
    ASSERT_TRUE(Tap("SocialFeature"));
    ASSERT_TRUE(WaitFor("FSPosOrNegSocialFeatureOutOfCurrency"));
    EXPECT_TRUE(Until([this] { return Sees("Win level 35 for more cards!"); }));
    ASSERT_TRUE(Tap("Info"));
    ASSERT_TRUE(WaitFor("FSPosOrNegSocialFeatureInfoPopup"));
    Wait(0.5f);
    EXPECT_NEAR(Darkness(*World().stage), 0.69f, 0.05f) << "the popup below has darkened the board already";
    ASSERT_TRUE(Tap("Close"));
    ASSERT_TRUE(Tap("PlayerSelectToggle"));
    ASSERT_TRUE(Until([this] { return Sees("Helped your") && CanTap("PlayerSelected"); }));
    Wait(0.5f);
    SavePicture("PastDeals");
}

TEST_F(SocialJourneyWithCards, CardsFromALevelFlyIntoTheMedallionAsCards) {
    StartOnBoard();
    hud::MedallionCeremonyItems items;
    items.Add(std::make_shared<hud::MedallionCeremonyInventoryItem>(events::MedallionCeremonyType::CardFeature, k_card, 2));
    World().worldHUDService->View().GenericMedallionRewardCeremony().PlayCeremony(items);
    const auto flying = [this] {
        std::vector<std::string> pictures;
        for (const auto* icon : Stage().FindAll<presentation::CurrencyStreamMono>())
            if (icon->Object().IsActiveInHierarchy())
                pictures.push_back(icon->Object().FindChild("Item")->Find<engine::Image>()->GetSprite()->Name());
        return pictures;
    };
    ASSERT_TRUE(Until([&] { return !flying().empty(); }));
    SavePicture("Flying");
    const auto atlas = Stage().Find<rewards::InventoryStreamServiceMono>()->InventoryAtlas;
    EXPECT_THAT(flying(), testing::Each(atlas->TryGetSprite("SocialFeatureCard")->Name()));
}

TEST_F(SocialJourneyWithCards, WhoLeavesBeforeHePicksKeepsHisCard) {
    StartWithCards(1);
    ASSERT_TRUE(Tap("SocialFeature"));
    ASSERT_TRUE(Tap("Deal"));
    Wait(1);
    EXPECT_EQ(Game().Count(k_card), 0);
    Game().PutAway();
    Start();
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Game().Count(k_card), 1);
}

TEST_F(SocialJourneyWithCards, EachVisitSpendsOneCardPaysOnceAndLeavesItsTargetAlone) {
    StartWithCards(5);
    struct Witness : engine::Living {
        void OnAction(const std::string& guid, const std::string&, Action) { targets.push_back(guid); }
        void OnReward(const account::RewardContextProvider&, const account::RewardHandler::Items&) { ++payouts; }
        std::vector<std::string> targets;
        int payouts = 0;
    } witness;
    Feature().ActionPerformed.Add(&witness, &Witness::OnAction);
    Service<account::RewardHandler>().RewardHandled.Add(&witness, &Witness::OnReward);

    // For the fifth card, all four bots are cooling down.
    for (int cards = 5; cards > 0; --cards) {
        ASSERT_TRUE(Tap("SocialFeature"));
        ASSERT_TRUE(Tap("Pick"));  // picks a card before they are dealt, which does nothing
        ASSERT_TRUE(Tap("Deal"));
        Wait(2);
        SavePicture("Dealt");
        ASSERT_TRUE(Game().Press("Close"));
        ASSERT_TRUE(Game().Press("Deal"));
        witness.payouts = 0;
        ASSERT_TRUE(Tap("Pick"));
        ASSERT_TRUE(Until([this] { return CanTap("Continue"); }));
        const bool wasCaught = Game().Engine().GetStage().Find<world::FMPosOrNegSocialFeaturePopup>()->NegativeParticleEffect->IsActive();
        SavePicture(wasCaught ? "Caught" : "Paid");
        ASSERT_TRUE(Game().Press("Deal"));
        ASSERT_TRUE(Tap("Continue"));
        ASSERT_TRUE(WaitFor(k_idle));
        EXPECT_EQ(Game().Count(k_card), cards - 1);
        EXPECT_EQ(witness.payouts, wasCaught ? 0 : 1);
        EXPECT_EQ(Account().DeferredInventory().GetQuantity(k_money), Game().Count(k_money));
    }
    EXPECT_EQ(std::set(witness.targets.begin(), witness.targets.end()).size(), 5u);
    EXPECT_TRUE(HasSent(Game(), {"card_feature"}));
    EXPECT_TRUE(Until([this] { return Sees("0/5"); }));
}

TEST_F(SocialJourneyWithCards, ThePlayerChoosesTheTargetAndNeedsAConnection) {
    StartWithCards(1);
    ASSERT_TRUE(Tap("SocialFeature"));
    ASSERT_TRUE(Tap("PlayerSelectToggle"));
    Wait(1);
    SavePicture("Recommended");
    std::vector<world::FIPosOrNegSocialFeaturePlayerSelect*> rows;
    for (auto* row : Game().Engine().GetStage().FindAll<world::FIPosOrNegSocialFeaturePlayerSelect>()) {
        if (row->IsActiveAndEnabled() && !Sees("Make a deal with " + row->Participant->Name())) rows.push_back(row);
    }
    ASSERT_FALSE(rows.empty());
    rows.front()->ForcePress();
    ASSERT_TRUE(Until([&] { return Sees("Make a deal with " + rows.front()->Participant->Name()); }));
    ASSERT_TRUE(Tap("Close"));
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Game().Count(k_card), 1);

    Game().Network().SetOnline(false);
    Wait(3);
    ASSERT_TRUE(Tap("SocialFeature"));
    Wait(1);
    EXPECT_EQ(Screen(), k_idle);
}

TEST_F(SocialJourneyWithCards, OnlyTheOldestStatusesCountAndRobbersWaitSomeSessions) {
    StartWithCards(5);
    ClearStatuses();
    auto& tiles = Feature().TileStatusProvider();
    for (const auto& [tile, action] :
         {std::pair(5, Action::Negative), {5, Action::Positive}, {12, Action::Positive}, {25, Action::Positive}})
        tiles.SetTileStatus(tile, action, Bot(0));
    EXPECT_EQ(tiles.GetTileStatus(12).action, Action::Positive);
    EXPECT_EQ(tiles.GetTileStatus(25).action, Action::None);
    EXPECT_EQ(tiles.ConsumeStatus(5).action, Action::Negative);
    EXPECT_EQ(tiles.GetTileStatus(25).action, Action::None);
    EXPECT_EQ(tiles.ConsumeStatus(5).action, Action::Positive);
    EXPECT_EQ(tiles.GetTileStatus(25).action, Action::Positive);

    const int robbedIn = Account().Facet<analytics::GameAccountSessionModel>().SessionCount();
    for (const auto& [sessionsLater, waiting] : {std::pair(1, 2), {2, 3}}) {
        Account().Facet<analytics::GameAccountSessionModel>().SetSessionCount(robbedIn + sessionsLater);
        social::SocialFeatureAttackMonitor::RefreshBotAttackers(Service<social::BotService>(), Feature(),
                                                                Service<account::GameAccountService>(), Game().Engine().Random());
        EXPECT_EQ(Feature().GameAccountSocialFeature().ActiveActionHistory().Records().Count(), waiting);
    }

    auto& levels = *Service<config::GameFeatureRegistryService>().TryGetGameFeature<world::PosOrNegSocialFeatureGameFeatureImpl>();
    const match_scene::LevelParameters hard{.difficulty = match_scene::LevelDifficultyEnum::Hard};
    EXPECT_TRUE(levels.TryGetValidMatchRewards(hard).empty());
    Game().Set(k_card, 4);
    EXPECT_EQ(account::InventoryUtils::Count(levels.TryGetValidMatchRewards(hard), k_card), 2);
}

TEST(SocialFeatureHistory, ASavedOneStillKeepsTheNewestTwenty) {
    account::PosOrNegSocialFeatureHistoryData saved;
    for (int tile = 0; tile < 20; ++tile) saved.ResolvedHistory.RecordAction({"bot", engine::DateTime::Utc(2026, 1, 1 + tile, 0), tile});
    account::PosOrNegSocialFeatureHistoryData loaded;
    foundation::Json::Populate(foundation::Json::Serialize(saved), loaded);
    loaded.ResolvedHistory.RecordAction({"bot", engine::DateTime::Utc(2026, 2, 1, 0), 99});
    loaded.ResolvedHistory.RecordAction({"", engine::DateTime::Utc(2026, 2, 2, 0), 7});
    EXPECT_EQ(loaded.ResolvedHistory.Records().front().TileIndex, 1);
    EXPECT_EQ(loaded.ResolvedHistory.Records().back().TileIndex, 99);
}

TEST(SocialFeatureRewards, ACardPaysByItsActionAndItsLuck) {
    using enum social::PosOrNegSocialFeatureActions;
    const auto table = [](int coins) {
        return R"({"WeightedJsonInventoryItems": [{"Weight": 1, "Items": [{"InventoryType": "Money", "Amount": )" + std::to_string(coins) +
               "}]}]}";
    };
    const auto settings = foundation::Json::Deserialize<social::PosOrNegSocialFeatureGameSettings>(
        R"({"RewardsJson": {"RewardsDict": {"14": {"UnaffectedRewards": )" + table(50) + R"(, "NegativeRewards": )" + table(0) +
        R"(, "PositiveRewards": )" + table(150) + "}}}}");
    const struct {
        int tile;
        social::PosOrNegSocialFeatureActions action, result;
        int coins;
    } k_cases[] = {{14, Negative, Positive, 150}, {14, Negative, Negative, 0}, {14, Positive, Positive, 50}, {15, Positive, Positive, 0}};
    engine::Random random(1);
    for (const auto& [tile, action, result, coins] : k_cases)
        EXPECT_EQ(
            account::InventoryUtils::Count(settings.Rewards().GetRewards(tile, action, result, random), account::InventoryTypeEnum::Money),
            coins);
    EXPECT_FALSE(settings.Prerequisites) << "so the feature is locked";
}

TEST_F(SocialJourneyWithCards, ATesterHasTilesRobbedAndBoosted) {
    server.SetSwitch("debug-menu", true);
    StartWithCards(0);
    ASSERT_TRUE(OpenPage("Social tiles"));
    ASSERT_TRUE(Tap("Positive"));  // the button of the first tile in the list
    EXPECT_TRUE(Sees("tile 34"));
    SavePicture("SocialTilesPage");
    EXPECT_EQ(Feature().TileStatusProvider().GetTileStatus(k_lampHouse).action, Action::Positive);
    ASSERT_TRUE(Tap("None"));
    EXPECT_EQ(Feature().TileStatusProvider().GetTileStatus(k_lampHouse).action, Action::None);

    ClearStatuses();
    Account().Ints().Set("SocialFeature_LASC", 0);  // as if nobody had attacked lately
    ASSERT_TRUE(OpenPage("Bot attacks"));
    ASSERT_TRUE(Tap("RefreshBotAttacks"));
    EXPECT_EQ(Feature().GameAccountSocialFeature().ActiveActionHistory().Records().Count(), 1);
}

}  // namespace
