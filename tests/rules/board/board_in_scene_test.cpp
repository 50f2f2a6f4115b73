#include <cstdlib>
#include <fmt/core.h>

#include "event_journey.h"
#include "game/events/core/event_contracts.h"
#include "game/framework/game_transition_service.h"
#include "game/world/autobot/board_auto_bot.h"
#include "game/world/flow/card_flows.h"
#include "rules/account/facets/ftue_sequences.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/board/board_info_service.h"
#include "rules/board/cards/card_services.h"
#include "rules/board/data/biasing_settings.h"
#include "rules/board/rewards/corner_rewards.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/social/mischief/mischief_social_feature_service.h"

namespace {

using account::InventoryTypeEnum;

class BoardRulesInTheScene : public BoardJourney {
protected:
    bool IsShownBalanceReal() {
        return std::ranges::all_of(engine::EnumValues<InventoryTypeEnum>(),
                                   [this](auto type) { return Account().DeferredInventory().GetQuantity(type) == Game().Count(type); });
    }

    // Plays a card from where the token stands, until the board waits for the next roll.
    testing::AssertionResult Play(const board::CardHandler& handler, engine::Maybe<const board::ICard> card) {
        world::WorldSceneMono::Instance()->GetFlowStack().Push(*world::TryHandleCard(World(), handler, card));
        // A gift that the card has shown flies to its counter over the idle board.
        constexpr int k_framesToBegin = 30;
        Game().RunUntil([this] { return Screen() != k_idle; }, k_framesToBegin);
        return FinishTurn();
    }
    testing::AssertionResult PlayChance(const char* cardId) {
        Account().CreateFixedFTUESequences({.ChanceCardNameSequence = {cardId}});
        Account().FixedFTUESequences()->Reset();
        board::ChanceCardService& chance = *World().chanceCardService;
        return Play(chance.ChanceCardHandler(), chance.ChanceCardProvider().BeginDrawCard(board::ChanceTileColourEnum::Pink).Result());
    }
};

TEST_F(BoardRulesInTheScene, EachKindOfCardBecomesItsFlow) {
    StartOnBoard({}, 3);
    ASSERT_TRUE(PlayChance("Tailwind"));
    EXPECT_EQ(TokenTile(), 6);
    ASSERT_TRUE(PlayChance("BalloonRide"));
    EXPECT_EQ(TokenTile(), 18);
    ASSERT_TRUE(PlayChance("WetCement"));
    EXPECT_EQ(TokenTile(), 10);

    const int money = Game().Count(InventoryTypeEnum::Money);
    ASSERT_TRUE(PlayChance("BakeSale"));
    EXPECT_EQ(Game().Count(InventoryTypeEnum::Money), money + 20);

    board::TreasureCrateCardService& crates = *World().treasureCrateCardService;
    ASSERT_TRUE(Play(crates.TreasureCrateCardHandler(), crates.TreasureCrateCardProvider().ResolveNonWeightedDeck()->Cards().back()));
    EXPECT_EQ(Account().ShardsSystem().ShardInventory().Shards().size(), 1u);
    EXPECT_TRUE(Until([this] { return IsShownBalanceReal(); }));
    EXPECT_EQ(World().goSpinnerRewardsProviderService->TryGetRewards().value().Items().size(), 8u);
}

TEST_F(BoardRulesInTheScene, TheAutoBotPlaysOnToTheNextBoardAndWinsLevelsWhenItsDiceRunOut) {
    StartOnBoard([this](account::GameAccount&) { Game().Set(InventoryTypeEnum::Dice, 2); });
    for (int tile = 9; tile < 40; ++tile) {
        if (const auto property = World().boardService->CurrentBoardInfo()->TryGetPropertyInfo(tile)) {
            Account().PropertyPortfolio().TryAddProperty(*property, "");
        }
    }
    const int level = Account().MatchGameProgress().GetLevelIndex();
    world::BoardAutoBot& bot = world::BoardAutoBot::Create(Game().Engine().GetStage());
    world::BoardAutoBot::SetExclusivePropertyMode(true);
    bot.SetEnabled(true);

    ASSERT_TRUE(Until([&] { return Account().Board().GetBoardIndex() == 1 && Screen() == "FSRolling"; }, 20 * k_patience));
    bot.SetEnabled(false);
    ASSERT_TRUE(FinishTurn());
    EXPECT_GT(Account().MatchGameProgress().GetLevelIndex(), level);
    EXPECT_TRUE(Until([this] { return IsShownBalanceReal(); }));
}

using BoardRulesDuringEvents = EventJourney;

TEST_F(BoardRulesDuringEvents, TheAutoBotLeavesWhatLiveEventsOpenByThemselves) {
    GoToNextMonday();
    clock.Advance(engine::TimeSpan::Days(5));
    server.StartCalendar();
    Reschedule("WindingWay", {{"first-day", 10}});
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(40); });
    ASSERT_TRUE(WaitForEvents());
    ASSERT_TRUE(FinishTurn());
    world::BoardAutoBot& bot = world::BoardAutoBot::Create(Stage());

    for (const char* name : {"BalloonParade", "GrandGallery", "LightningDash", "MayorsCup", "PropellerPursuit", "WindingWay"}) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(WaitUntilIn(name, events::EventStateCategory::Active));
        const auto& introduction = dynamic_cast<const events::IEventIntroducable&>(*Find(name)).IntroductionFlowStateBuilder();
        world::WorldSceneMono::Instance()->GetFlowStack().Push(*introduction.TryCreateState(World(), *Find(name)));
        ASSERT_TRUE(Until([&] { return Screen() != k_idle; }));
        bot.SetEnabled(true);
        EXPECT_TRUE(Until([&] { return Screen() == k_idle; }, 300));
        bot.SetEnabled(false);
        ASSERT_TRUE(FinishTurn());
    }
}

TEST_F(BoardRulesInTheScene, ARollThatCannotBeDecidedCostsNothing) {
    StartOnBoard({}, 3);
    AllowError("Rolling the dice");
    World().mischiefSocialFeatureService->SetExtraDieAvailable(true);
    World().boardService->BoardActionService().SetBoardService(nullptr);
    ASSERT_TRUE(Tap("Roll"));
    ASSERT_TRUE(WaitFor("FSRolling"));
    EXPECT_EQ(Game().Count(InventoryTypeEnum::Dice), k_dice - 1);
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Game().Count(InventoryTypeEnum::Dice), k_dice);
    EXPECT_EQ(TokenTile(), 3);

    World().boardService->BoardActionService().SetBoardService(*World().boardService);
    ASSERT_FALSE(World().mischiefSocialFeatureService->IsActive()) << "the studio has switched it off since";
    for (const int dice : {3, 2}) {
        ASSERT_TRUE(PlayTurn(5));
        EXPECT_EQ(World().boardService->DiceRoller().DiceAmount(), dice);
    }
}

// A player who has won all levels is taken to the league's board, also from a board that isn't complete.
TEST_F(BoardRulesInTheScene, WhenTheLeagueBeginsItsBoardIsShownBeforeTheNextRoll) {
    server.StartCalendar();
    StartOnBoard([&](account::GameAccount& account) {
        account.Board().SetBoardIndex(2);
        account.Board().MarkCurrentBoardAsSeen();
        account.MatchGameProgress().SetLevelIndex(1000);
    });
    ASSERT_TRUE(Until([this] { return Account().Board().EndOfContentBoardActive(); }));
    ASSERT_TRUE(FinishTurn());
    Wait(0.5f);
    ASSERT_TRUE(FinishTurn());
    EXPECT_TRUE(World().boardService->CurrentBoardInfo()->IsContextEndOfContent());
    EXPECT_TRUE(World().boardService->IsCurrentBoardShown());
}

// The bot plays the first board as one player. With BOARD_SEEDS it plays all boards as so many players. Every second player has
// live events, and every fourth meets the other kinds of tiles from the start and not only after some levels.
class BoardRulesForTheAutoBot : public BoardRulesInTheScene, public testing::WithParamInterface<int> {
public:
    static int Seeds() { return IsLongRun() ? std::atoi(std::getenv("BOARD_SEEDS")) : 1; }

protected:
    static bool IsLongRun() { return std::getenv("BOARD_SEEDS"); }

    static bool IsTopStateActive() {
        return world::WorldSceneMono::Instance()->GetFlowStack().Top()->CurrentState() == framework::FlowState::State::Active;
    }
    void SwitchOnTheOtherKindsOfTiles() {
        using enum config::GameConfigurationStringEnum;
        config::GameConfigurationOverrideInfo all{.Name = "Test", .Priority = 2000};
        for (const auto tile :
             {GoTileBehaviourVariation, JailTileBehaviourVariation, TaxTilesBehaviourVariation, FreeParkingTileBehaviourVariation}) {
            all.Strings.Set(tile, "NewVariation");
        }
        Service<config::GameConfigurationService>().AddOverride(all);
    }
    // Experiments are chosen when the game starts.
    world::BoardAutoBot& StartWithBot() {
        Start();
        EXPECT_TRUE(Until([] { return static_cast<bool>(world::WorldSceneMono::Instance()); }));
        if (GetParam() % 4 == 0) SwitchOnTheOtherKindsOfTiles();
        Game().Engine().Time().SetScale(8);
        return world::BoardAutoBot::Create(Game().Engine().GetStage());
    }
    int Level() { return Account().MatchGameProgress().GetLevelIndex(); }
    int BoardsCompleted() { return Account().Board().GetBoardIndex() + Account().Board().GetBoardsCompleted(); }

    // Closes the popups that the bot leaves to its tester: the studio's messages, the sweepstakes' reminder, and the start of the
    // league.
    void TapWhatTheBotLeavesToItsTester() {
        constexpr std::pair<const char*, const char*> k_popups[] = {
            {"FSOfferDerivedNotice", "Continue"}, {"FSSweepStakesFeatureReminder", "Close"}, {"FSEndOfContentStartPopup", "Play"}};
        for (const auto& [screen, button] : k_popups) {
            if (Screen() == screen && IsTopStateActive()) Tap(button);  // a popup that isn't active yet is closed in a later frame
        }
        if (Screen() == k_idle && IsTopStateActive() && IsInvitedToTheLeague()) EXPECT_TRUE(Tap("LevelEntryButtonPressed"));
    }
    // Whether the player has no dice and can get some only in the league, which he is invited to.
    bool IsInvitedToTheLeague() {
        const account::EndOfContentService& endOfContent = *World().endOfContentService;
        return Game().Count(InventoryTypeEnum::Dice) == 0 && endOfContent.HasEndOfContentEvent() &&
               !endOfContent.IsPlayerParticipatingInEndOfContent();
    }

    testing::AssertionResult Reach(const std::set<std::string>& wanted, std::vector<std::string>& screens) {
        const auto isThere = [&] {
            TapWhatTheBotLeavesToItsTester();
            if (screens.back() != Screen()) screens.push_back(Screen());
            return wanted.contains(screens.back()) && IsTopStateActive();
        };
        return Until(isThere, 4 * k_patience);
    }

    // Has the bot play one turn, and holds it until all that the turn gave has been shown.
    testing::AssertionResult PlayTurnOf(world::BoardAutoBot& bot) {
        std::vector<std::string> screens{""};
        bot.SetEnabled(true);
        testing::AssertionResult result = Reach({"FSRolling"}, screens);
        if (result) result = Reach({k_idle, "FSBoardsContentCompleted"}, screens);  // the screens on which the bot's work is done
        bot.SetEnabled(false);
        if (result && CanTap("Leave")) result = Tap("Leave");  // closes the store's request for a review
        if (result && Screen() != k_idle) result = FinishTurn();
        if (result) result = Until([this] { return IsShownBalanceReal(); }) << ", and something is never shown";
        return result << ", after " << testing::PrintToString(screens);
    }

    // The battery dies while the token walks. After the next start the player must have what he had when the dice were thrown.
    testing::AssertionResult LoseAWalkOf(world::BoardAutoBot& bot) {
        const auto belongings = [this] {
            const board::IBoardInfo& board = *Service<board::BoardInfoService>().LoadBoardInfo(Account().Board().GetBoardIndex());
            return std::pair(Game().Count(InventoryTypeEnum::Money),
                             Account().PropertyPortfolio().GetTotalNumberOfPropertiesOwnedForAllLevels(board));
        };
        std::vector<std::string> screens{""};
        bot.SetEnabled(true);
        testing::AssertionResult result = Reach({"FSRolling"}, screens);
        const auto before = belongings();
        if (result) result = Reach({"FSAvatarMove"}, screens);
        Start();
        if (result) result = Until([] { return static_cast<bool>(world::WorldSceneMono::Instance()); });
        if (result && belongings() != before) return testing::AssertionFailure() << "the lost walk has left something";
        return result << ", after " << testing::PrintToString(screens);
    }
};

TEST_P(BoardRulesForTheAutoBot, TheAutoBotPlaysWholeBoards) {
    setup.seed = GetParam();
    setup.hasShards = true;
    if (GetParam() % 2 == 0) server.StartCalendar();
    Prepare([](account::GameAccount& account) { account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0); });

    constexpr int k_boards = 6;
    for (int index = 0; index < (IsLongRun() ? k_boards : 1); ++index) {
        if (index > 0) ASSERT_TRUE(LoseAWalkOf(StartWithBot()));
        world::BoardAutoBot& bot = StartWithBot();
        const board::IBoardInfo& info = *Service<board::BoardInfoService>().LoadBoardInfo(index);
        const int target = info.BoardGameBiasingSettings().RollsUntilBoardComplete;
        int rolls = 0;
        for (; BoardsCompleted() == index; ++rolls) {
            ASSERT_LT(rolls, 2 * target) << info.ID()
                                         << " still lacks deeds: " << Account().PropertyPortfolio().PropertiesUntilCompletion(info);
            ASSERT_TRUE(PlayTurnOf(bot)) << info.ID() << ", roll " << rolls;
        }
        fmt::print("{:22} {:3} rolls ({}), {} levels won\n", info.ID(), rolls, target, Level() - 1);
    }
    EXPECT_LE(Level() - 1, World().endOfContentService->EndOfContentBarrierLevel()) << "the levels ran out first";
    world::BoardAutoBot& bot = StartWithBot();
    for (int turn = 0; turn < (IsLongRun() ? 40 : 1); ++turn) ASSERT_TRUE(PlayTurnOf(bot)) << "on the next board, roll " << turn;
}

INSTANTIATE_TEST_SUITE_P(BoardRules, BoardRulesForTheAutoBot, testing::Range(1, BoardRulesForTheAutoBot::Seeds() + 1));

}  // namespace
