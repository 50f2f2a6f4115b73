// How entities begin, live and end.
#include <gtest/gtest.h>
#include <list>

#include "match3/dynamics/damage/credit_indicators.h"
#include "match3/dynamics/damage/credit_takers.h"
#include "match3/dynamics/lifecycle/destruction.h"
#include "match3/dynamics/movement/claim.h"
#include "match3/dynamics/spawning/spawn_travel.h"
#include "match3/life_board.h"

namespace match3 {
namespace {

using Flags = EntityLifecycleEndFlagsEnum;
using test::LifeBoard;

// Counts calls from events of either signature in one counter, so a test can check for an exact
// number of calls whichever events it listens to.
class Hearer : public engine::Living {
public:
    void OnEntity(IEntity&) { ++heard; }
    void OnLifecycle(IEntityLifecycleModule&) { ++heard; }
    int heard = 0;
};

EVDAnimationSpecification Animation(const char* name, float duration = 1) {
    EVDAnimationSpecification animation;
    animation.animationName = name;
    animation.animationDuration = duration;
    return animation;
}

// Each case gives a token the same set of end delegates, so only the flags and the claim decide
// which one plays. The delegates go in mixed order, the general one first, and no row expects
// "Default": a more fitting delegate has to win over it.
TEST(Match3Lifecycle, EndsInTheWayThatItsFlagsAskFor) {
    struct Case {
        Flags flags;
        bool isClaimed;
        const char* played;
    };
    // A claim changes the picture for the same flags: Destroy plays "Match" without a claim and
    // "Claim" with one. Credit beside Destroy changes nothing that is seen. The row without flags
    // expects an empty name.
    const Case cases[] = {
        {Flags::Destroy, false, "Match"},
        {Flags::Destroy, true, "Claim"},
        {Flags::ColourBombDestroy, false, "Bomb"},
        {Flags::ColourBombDestroy, true, "BombClaim"},
        {Flags::ColourBombComboDestroy, true, "BombClaim"},
        {Flags::InGameBoostDestroy, false, "Boost"},
        {Flags::InGameBoostDestroy, true, "Claim"},
        {Flags::Destroy | Flags::Credit, false, "Match"},
        {Flags::None, false, ""},
    };
    for (const Case& one : cases) {
        LifeBoard board({"1"});
        LifecycleSpecification& settings = board.Type("Token").lifecycle.emplace();
        settings.entityClaimInitialAnimationViewDriver = Animation("Claim");
        settings.entityClaimInitialDuration = 1;
        settings.entityColourBombTargetClaimAnimationViewDriver = Animation("BombClaim");
        IEntity& token = board.Place("Token", {0, 0});
        IEntityLifecycleModule& lifecycle = *token.Lifecycle();
        // A list keeps its elements in place while it grows, so the driver handed to one delegate
        // keeps its address when the next is pushed. A vector could move them.
        std::list<EVDAnimationSpecification> drivers;
        // The type_identity argument carries nothing but the delegate's type, which lets the
        // lambda deduce it without an explicit template argument.
        const auto add = [&]<class Delegate>(std::type_identity<Delegate>, const char* name) {
            drivers.push_back(Animation(name));
            lifecycle.TryAddEndDelegate(board.match.New<Delegate>(drivers.back(), EntityViewAnimation(name, 1, false), 0.25f));
        };
        add(std::type_identity<EntityDestructionLifecycleDelegate>(), "Default");
        add(std::type_identity<EntityInGameBoostDestructionLifecycleDelegate>(), "Boost");
        lifecycle.TryAddEndDelegate(board.match.New<EntityMatchClaimLifecycleDelegate>(settings));
        add(std::type_identity<EntityColourBombDestructionLifecycleDelegate>(), "Bomb");
        lifecycle.TryAddEndDelegate(board.match.New<EntityColourBombClaimLifecycleDelegate>(settings));
        lifecycle.TryAddEndDelegate(board.match.New<EntityColourBombComboClaimLifecycleDelegate>(settings));
        add(std::type_identity<EntityMatchDestructionLifecycleDelegate>(), "Match");
        EntitySingleTypeSingleCountCreditTaker nothing(token, "");
        lifecycle.TryAddEndDelegate(board.match.New<EntityCreditLifecycleDelegate>(token, nothing, "", false));

        // The claim and the flags have to be set before the end is asked for, as they choose the
        // way in which the token ends.
        if (one.isClaimed)
            lifecycle.TrySetClaimInformation(board.match.New<EntityClaimInformation>(EntityClaimInformation{token, nullptr}));
        lifecycle.AddLifecycleEndFlags(one.flags);
        lifecycle.TryEndLifecycle();
        board.Frame();
        // A token that is already gone counts as playing nothing, so an empty name stands for both
        // outcomes. The number printed on a failure is that of the flags; rows that differ only in
        // the claim print the same one.
        EXPECT_EQ(token.Valid() ? LifeBoard::Playing(token) : "", one.played) << static_cast<int>(one.flags);
    }
}

TEST(Match3Lifecycle, FreesItsCellBeforeItIsGone) {
    LifeBoard board({"1"});
    board.Type("Token");
    IEntity& token = board.Place("Token", {0, 0});
    const EVDAnimationSpecification driver = Animation("Destroy");
    token.Lifecycle()->TryAddEndDelegate(
        board.match.New<EntityDestructionLifecycleDelegate>(driver, EntityViewAnimation("Destroy", 1, false), 0.25f));
    // The flags only say how the token is to end. A frame later it is still alive, and it ends
    // only when TryEndLifecycle is called.
    token.Lifecycle()->AddLifecycleEndFlags(Flags::Destroy);
    board.Frame();
    EXPECT_TRUE(token.Lifecycle()->Alive().Value());
    EXPECT_EQ(board.grid.ActivityLevel(), GridActivityLevelEnum::Positive);
    // Clears the level that the first frame left behind, so that the second frame shows what a
    // living, idle token adds: nothing. It also has no departure time yet.
    board.grid.ResetActivityLevel();
    board.Frame();
    EXPECT_EQ(board.grid.ActivityLevel(), GridActivityLevelEnum::None);
    EXPECT_EQ(token.Lifecycle()->TryGetEstimatedGridDepartureTime(), std::nullopt);

    EXPECT_EQ(token.Lifecycle()->TryEndLifecycle(), EntityLifecycleEndRequestResultEnum::AcceptedImmediate);
    // The two times differ: the token leaves its cell after the 0.25 given to the delegate, but
    // exists until its animation of length 1 is over.
    EXPECT_EQ(token.Lifecycle()->TryGetEstimatedGridDepartureTime(), 0.25);
    EXPECT_EQ(token.Lifecycle()->TryGetEstimatedDestructionTime(), 1);
    // Two frames fall short of 0.25 and the third passes it. From then on the cell is free while
    // the token is still seen.
    board.Frames(2);
    EXPECT_TRUE(token.AttachedToGrid());
    board.Frames(1);
    EXPECT_FALSE(token.AttachedToGrid());
    // Ten frames after the request the token still exists and keeps the grid active, though it is
    // no longer in its cell. Two more frames take it past its end.
    board.Frames(7);
    EXPECT_TRUE(token.Valid());
    EXPECT_EQ(board.grid.ActivityLevel(), GridActivityLevelEnum::Positive);
    board.Frames(2);
    EXPECT_FALSE(token.Valid());
}

TEST(Match3Lifecycle, EndsOnceHoweverOftenItIsAsked) {
    LifeBoard board({"1"});
    board.Type("Token").lifecycle.emplace().causesDamageOnRemoval = true;
    board.AddDamageable(board.Type("Token"), DamageableSpecification::AcceptorTypes::Lifecycle);
    IEntity& token = board.Place("Token", {0, 0});
    Hearer hearer;
    // Has to listen before the damage is done, since the damage already ends the token. The later
    // TryEndLifecycle is one more request and must not raise the event again.
    token.Lifecycle()->LifecycleWillEndEvent.Add(&hearer, &Hearer::OnLifecycle);
    board.Frame();
    // The token's removal causes damage in its cell. After unlimited damage that is unlimited, too, and reaches the token itself.
    board.Damage(DamageReasonEnum::Special, true).TryApplyToEntity(token);
    token.Lifecycle()->TryEndLifecycle();
    EXPECT_EQ(hearer.heard, 1);
    EXPECT_TRUE(token.Lifecycle()->Ending());
}

// A board with a claimed token in cell (2,0). The cell's centre is at x = 2.5 and the claim's
// target at x = -2.5, so the way is five cells long.
class Claimed : public LifeBoard {
public:
    Claimed() : LifeBoard({"111"}) {
        LifecycleSpecification& settings = Type("Token").lifecycle.emplace();
        settings.entityClaimInitialAnimationViewDriver.active = false;
        settings.entityClaimTravelBaseDuration = 0.5f;
        settings.entityClaimTravelAdditionalDistanceDuration = 0.1f;
        Type("Token").position.positionViewDriver.additive = 1;
        settings.entityClaimTravelControlPointOffset = {1, 1};
        settings.entityClaimTravelControlPointMirrorTarget = true;
        token = &Place("Token", {2, 0});
        // The callback captures this fixture's address, so a copy of the fixture would still count
        // into the first one.
        claim = &match.New<EntityClaimInformation>(
            EntityClaimInformation{*token, nullptr, {-2.5f, 0.5f}, "Red", 1, [this](const EntityClaimInformation&) { ++counted; }});
        EXPECT_TRUE(token->Lifecycle()->TrySetClaimInformation(*claim));
        // A token takes one claim only: a second is refused, even when it is the same object.
        EXPECT_FALSE(token->Lifecycle()->TrySetClaimInformation(*claim));
    }
    // Brings the additive position up to date before reading it, so the result belongs to the
    // present moment. The token must have a main view with a position.
    NumberVector3 Picture() {
        EVDMAdditiveVector3& position = *token->View()->Main()->Position();
        position.Update();
        return position.CurrentValue();
    }

    IEntity* token;
    EntityClaimInformation* claim;
    int counted = 0;
};

TEST(Match3Claim, CountsWhenThePieceArrives) {
    Claimed board;
    board.token->Lifecycle()->TryAddEndDelegate(board.match.New<EntityMatchClaimLifecycleDelegate>(*board.Type("Token").lifecycle));
    board.token->Lifecycle()->TryEndLifecycle();
    board.Frame();
    // The piece gives up its cell as its flight begins, not when it arrives.
    EXPECT_FALSE(board.token->AttachedToGrid());
    EXPECT_TRUE(board.token->FlowLock().Locked.Value());
    board.Frames(4);
    EXPECT_LT(board.Picture().x, 2);
    // Start and target both lie at y = 0.5, so a height above 0.6 can only come from the control
    // point that bends the path.
    EXPECT_GT(board.Picture().y, 0.6f);
    board.Frames(5);  // the flight takes half a second, and a tenth for each of five cells
    EXPECT_EQ(board.counted, 0);
    // The first ten frames ended just short of the arrival. These take the piece past it, and the
    // count must be exactly one.
    board.Frames(3);
    EXPECT_EQ(board.Picture(), NumberVector3(-2.5f, 0.5f, 0));
    EXPECT_EQ(board.counted, 1);
    EXPECT_FALSE(board.token->Valid());
}

// Here the token has no end delegate, so nothing shows a flight. The claim must be counted all the
// same, or the player would lose it.
TEST(Match3Claim, CountsAlsoWhenNothingFlies) {
    Claimed board;
    board.token->Lifecycle()->TryEndLifecycle();
    board.Frames(3);
    EXPECT_EQ(board.counted, 1);
    EXPECT_FALSE(board.token->Valid());
}

class Generated : public LifeBoard {
public:
    Generated() : LifeBoard({"111"}) {
        AddDamageable(Type("Token"), DamageableSpecification::AcceptorTypes::Lifecycle);
        none.active = false;
    }
    // Creates a token that belongs to the grid but stands in no cell; entering the cell is left to
    // the delegate. The delegate goes in twice, to begin the token's life and to lock its damage,
    // so its type must serve as both.
    template <class Delegate>
    IEntity& Send(Delegate& delegate, GridCoordinates cell) {
        IEntity& token = *factory.TryCreateEntity("Token");
        token.TryAssociateToGrid(grid);
        token.Position().TrySetUnattachedCoordinates(cell);
        token.Lifecycle()->TryAddBeginDelegate(delegate);
        token.Lifecycle()->AddLifecycleBeginFlags(EntityLifecycleBeginFlagsEnum::Spawn);
        token.Damage()->AddLocker(delegate);
        return token;
    }

    LifecycleSpecification settings;
    EVDAnimationSpecification none;
    EVDIntSpecification order;
    EVDLayerSpecification layer;
    Hearer hearer;
};

TEST(Match3GeneratedFlight, EntersItsCellOnArrival) {
    Generated board;
    using Linear = GeneratedEntityLinearTravelSpawnLifecycleDelegate;
    using Curved = GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate;
    // Both flights take two seconds: the straight one goes half of its way in a second, the curved one goes four cells at two cells
    // a second.
    Linear& linear = board.match.New<Linear>(GeneratedEntityTravel{board.settings, board.none, board.none, {3, 0}, 0.5f}, true);
    Curved& curved = board.match.New<Curved>(GeneratedEntityTravel{board.settings, board.none, board.none, {4, 0}, 2},
                                             Curved::Settings{{2, 0}, nullptr, 0, board.order, 1, board.layer});
    linear.OnSequenceCompleteEvent.Add(&board.hearer, &Hearer::OnEntity);
    curved.OnTravelDelegateComplete.Add(&board.hearer, &Hearer::OnEntity);
    IEntity* const tokens[] = {&board.Send(linear, {0, 0}), &board.Send(curved, {1, 0})};
    // Eighteen frames are less than the two seconds of flight, and the six after them go beyond.
    // Until arrival the tokens are outside the grid and can't be damaged.
    board.Frames(18);
    for (const IEntity* token : tokens) {
        EXPECT_FALSE(token->AttachedToGrid());
        EXPECT_TRUE(token->Damage()->IsDamageLocked());
    }
    board.Frames(6);
    for (const IEntity* token : tokens) {
        EXPECT_TRUE(token->AttachedToGrid());
        EXPECT_FALSE(token->Damage()->IsDamageLocked());
        EXPECT_TRUE(token->Lifecycle()->Alive().Value());
    }
    // The two delegates report through different events to the same counter, so two means one call
    // from each.
    EXPECT_EQ(board.hearer.heard, 2);
}

TEST(Match3GeneratedFlight, WaitsUntilItCanEnter) {
    Generated board;
    auto& delegate = board.match.New<GeneratedEntityLinearTravelSpawnLifecycleDelegate>(
        GeneratedEntityTravel{board.settings, board.none, board.none}, true);
    delegate.OnSequenceCompleteEvent.Add(&board.hearer, &Hearer::OnEntity);
    IEntity& token = board.Send(delegate, {9, 0});  // to a place beyond the board
    board.Frames(5);
    EXPECT_FALSE(token.AttachedToGrid());
    // The flight is long over, but the token can't enter a cell that doesn't exist. With a cell on
    // the board as its place, it enters in the next frame and reports this once.
    token.Position().TrySetUnattachedCoordinates({1, 0});
    board.Frame();
    EXPECT_TRUE(token.AttachedToGrid());
    EXPECT_EQ(board.hearer.heard, 1);
}

TEST(Match3GeneratedFlight, ReplacesAPieceWhenItArrives) {
    Generated board;
    IEntity& replaced = board.Place("Token", {1, 0});
    // This delegate holds the old piece in its cell for 0.25 and then lets it go: two frames are
    // too few, the third is enough.
    auto& wait = board.match.New<EntityDelayedReplaceLifecycleEndDelegate>(0.25f);
    replaced.Lifecycle()->TryAddEndDelegate(wait);
    replaced.Lifecycle()->AddLifecycleEndFlags(Flags::Destroy);
    replaced.Lifecycle()->TryEndLifecycle();
    board.Frames(2);
    EXPECT_TRUE(replaced.AttachedToGrid());
    board.Frame();
    EXPECT_FALSE(replaced.Valid());
}

}  // namespace
}  // namespace match3
