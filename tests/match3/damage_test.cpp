// What gets through to an entity, what it does there, and who is credited with it.
#include <gtest/gtest.h>

#include "match3/core/entities/children.h"
#include "match3/dynamics/damage/adjacent_match_damage.h"
#include "match3/dynamics/damage/credit_indicators.h"
#include "match3/dynamics/damage/credit_takers.h"
#include "match3/dynamics/damage/damage_filter.h"
#include "match3/life_board.h"

namespace match3 {
namespace {

using Acceptor = DamageableSpecification::AcceptorTypes;
using Reason = DamageReasonEnum;
using Scope = DamageScopeEnum;
using test::LifeBoard;

// Reads the first health alone, which is enough because GiveHealth sets up a single one. The
// entity must have a health module.
int HealthOf(const IEntity& entity) { return entity.Health()->GetRemainingHealths().front(); }

// Initial and maximum health are equal, so a piece starts full and what is missing later is the
// damage it took.
void GiveHealth(EntitySpecification& type, int points) {
    auto health = std::make_shared<HealthSpecification>();
    health->initial = health->maximum = points;
    type.health = HealthModuleSpecification{{health}};
}

// Strikes each kind of filter twice with the same damage. All of them get the same scopes and
// reasons, so a row of the table differs from the others only by the kind of filter or by the
// blow.
TEST(Match3Damage, FiltersKnowWhatConcernsThem) {
    LifeBoard board({"1"});
    const auto create = [&]<class Specification>(Specification specification) {
        specification.mask = Scope::Location | Scope::Adjacent;
        specification.allowedReasons = Reason::Special | Reason::Match;
        // Only the colour filter has this member; the check at compile time lets one lambda serve
        // all the specifications.
        if constexpr (requires { specification.matchColour; }) specification.matchColour = MatchColorEnum::Red;
        return CreateSpecificDamageFilter(board.hitter.Entity(), &specification);
    };
    const auto plain = [&](Scope scope, Reason reason) -> EntityDamageBase& {
        return board.match.New<EntityDamage>(board.hitter, scope, -1, reason);
    };
    const auto colour = [&](MatchColorEnum colour) -> EntityDamageBase& {
        return board.match.New<ColourEntityDamage>(board.hitter, Scope::Adjacent, -1, Reason::Match, colour);
    };
    struct Case {
        const char* name;
        Maybe<ISpecificDamageFilter> filter;
        EntityDamageBase& damage;
        bool first, second;  // whether the first blow gets through, and whether the second does
    };
    // The scopes of a blow must all lie within the mask: Location with Grid is refused although
    // Location alone would pass. The unique filter and the colour filter let the same damage
    // through once. A blow without a colour passes the colour filter like one of the right colour,
    // and an entity without a parent refuses what it could take only from a parent.
    const Case cases[] = {
        {"plain", create(SpecificDamageFilterSpecification()), plain(Scope::Location, Reason::Special), true, true},
        {"scope", create(SpecificDamageFilterSpecification()), plain(Scope::Location | Scope::Grid, Reason::Special), false, false},
        {"reason", create(SpecificDamageFilterSpecification()), plain(Scope::Location, Reason::Removal), false, false},
        {"unique", create(UniqueSpecificDamageFilterSpecification()), plain(Scope::Location, Reason::Special), true, false},
        {"other colour", create(ColourMatchDamageFilterSpecification()), colour(MatchColorEnum::Blue), false, false},
        {"same colour", create(ColourMatchDamageFilterSpecification()), colour(MatchColorEnum::Red), true, false},
        {"no colour", create(ColourMatchDamageFilterSpecification()), plain(Scope::Location, Reason::Special), true, false},
        {"no parent", create(ReceiveAnyDamageFromParentDamageFilterSpecification()), plain(Scope::Location, Reason::Special), false, false},
    };
    for (const Case& one : cases) {
        // Asking changes the filter, which may remember the damage it has let through. The two
        // calls are therefore two blows, and their order matters.
        EXPECT_EQ(one.filter->ShouldAllowSpecificDamage({one.damage, nullptr}).allowed, one.first) << one.name;
        EXPECT_EQ(one.filter->ShouldAllowSpecificDamage({one.damage, nullptr}).allowed, one.second) << one.name;
    }
}

// A tile under a token: one hit costs it one point, whether it feels the hit or the token's removal.
TEST(Match3Damage, ATileIsHitOnceThroughThePieceAboveIt) {
    // The tile starts with 5 points, so 4 means that one of the two possible blows, the hit and
    // the removal of the token, has reached it.
    struct Case {
        Reason reason;
        bool isForSpecialsOnly, isUnlimited;
        int remaining, afterwards;  // the tile's health when the token has gone, and after one more hit
    };
    // In the first row the hit and the removal together take one point, 5 to 4, and the later hit
    // makes it 3. When the tile takes specials only, a match leaves it at 5, and the later hit,
    // whose reason it accepts, makes it 4. Unlimited damage counts both times, 5 to 3, and then
    // comes 2.
    const Case cases[] = {
        {Reason::Special, false, false, 4, 3}, {Reason::Match, false, false, 4, 3},  {Reason::Special, true, false, 4, 3},
        {Reason::Match, true, false, 5, 4},    {Reason::Special, false, true, 3, 2},  // unlimited damage passes everything, and so does the
                                                                                      // removal that it causes
    };
    for (const Case& one : cases) {
        LifeBoard board({"1"});
        EntitySpecification& token = board.Type("Token");
        board.AddDamageable(token, Acceptor::Lifecycle);
        // The token's end sends damage into its cell, which is the second way by which one hit
        // could reach the tile.
        token.lifecycle.emplace().causesDamageOnRemoval = true;
        // With no animation of its destruction to wait for, the token is gone within the two
        // frames below.
        token.lifecycle->defaultDestructionAnimationViewDriver.active = false;
        EntitySpecification& tile = board.Type("Tile");
        tile.layer = -100;
        GiveHealth(tile, 5);
        board.AddDamageable<TileDamageFilterSpecification>(tile, Acceptor::Health);
        if (one.isForSpecialsOnly) {
            auto filter = std::make_shared<TileDamageFilterSpecification>();
            filter->mask = Scope::Location;
            filter->allowedReasons = Reason::Special | Reason::InGameBoost;
            // The damageable is copied before its filter is replaced, and the copy then becomes
            // the tile's only one, so the usual filter can't let the blow in beside it.
            auto damageable = std::make_shared<DamageableSpecification>(*tile.damage->damageables.front());
            damageable->specificDamageFilter = filter;
            tile.damage->damageables = {damageable};
        }
        IEntity& under = board.Place("Tile", {0, 0});
        IEntity& above = board.Place("Token", {0, 0});
        board.Frames(2);
        board.At(0, 0).ApplyDamage(board.Damage(one.reason, one.isUnlimited));
        board.Frames(2);
        EXPECT_FALSE(above.Valid());
        EXPECT_EQ(HealthOf(under), one.remaining);
        board.At(0, 0).ApplyDamage(board.Damage());
        EXPECT_EQ(HealthOf(under), one.afterwards);
    }
}

// Strikes a parent with three children and looks at which of them lost a point. The children stand
// in cells 0 to 2 and the parent beside them in cell 3.
TEST(Match3Damage, AParentPassesItToOneOfItsChildren) {
    using Distribution = ChildDamageDistributionEnum;
    struct Case {
        Distribution distribution;
        std::vector<int> refusing;
        bool isUnlimited;
        std::vector<int> hit;
    };
    // A refusing child is one with no health left. The first-child rule moves on to the next child
    // that can take the blow, and the random rule chooses among those that can. The endmost rule
    // is no mirror of the first: with children 1 and 2 spent, child 0 is still spared. Unlimited
    // damage reaches all children even where the distribution names none.
    const Case cases[] = {
        {Distribution::TargetFirstChild, {}, false, {0}},
        {Distribution::TargetFirstChild, {0}, false, {1}},
        {Distribution::TargetEndmostChild, {}, false, {2}},
        {Distribution::TargetEndmostChild, {1, 2}, false, {}},
        {Distribution::TargetRandomChild, {0, 2}, false, {1}},
        {Distribution::None, {}, false, {}},
        {Distribution::None, {}, true, {0, 1, 2}},
    };
    for (const Case& one : cases) {
        LifeBoard board({"1111"});
        GiveHealth(board.Type("Child"), 5);
        board.AddDamageable(board.Type("Child"), Acceptor::Health);
        DamageSpecification& damage = board.Type("Parent").damage.emplace();
        damage.passDamageDownToChildren = true;
        damage.childDamageDistribution = one.distribution;
        IEntity& parent = board.Place("Parent", {3, 0});
        const EntityChildrenSpecification specification;
        auto& family = board.match.New<IChildrenModule>(parent, specification);
        parent.SetChildren(family);
        std::vector<IEntity*> children;
        for (int x = 0; x < 3; ++x) {
            children.push_back(&board.Place("Child", {x, 0}));
            // The link is made on both sides, since the child has to know its parent and the
            // family its child.
            children.back()->SetParent(parent);
            family.Add(*children.back(), {}, 0);
        }
        // Taking all 5 points leaves the child at 0, so it can't be mistaken for a hit one, which
        // has 4.
        for (const int child : one.refusing) children[child]->Health()->TryModifyHealth(-5);
        board.Damage(Reason::Special, one.isUnlimited).TryApplyToEntity(parent);
        board.Damage(Reason::Special, one.isUnlimited).TryApplyToEntity(parent);  // damage of the same source counts only once
        std::vector<int> hit;
        for (int x = 0; x < 3; ++x) {
            // Exactly one point must be missing. A child that took both blows would have 3 and
            // drop out of the list.
            if (HealthOf(*children[x]) == 4) hit.push_back(x);
        }
        EXPECT_EQ(hit, one.hit);
    }
}

// Follows one token through five blows. Those before the cover, after the cover and after the lock
// get through, 9 to 6; the one under the cover and the one under the lock don't.
TEST(Match3Damage, NothingGetsThroughALockOrACover) {
    LifeBoard board({"1"});
    EntitySpecification& piece = board.Type("Token");
    GiveHealth(piece, 9);
    board.AddDamageable(piece, Acceptor::Health);
    piece.damage->inhibitingModifiers = {"Damage", "Unknown"};
    // The first list holds the modifiers that a type gives to others, the second those it accepts.
    // The cover gives Damage and the token accepts it, and because the token also names it as
    // inhibiting, the cover shields it.
    piece.modifier = EntityModifierSpecification{{}, {"Damage"}};
    board.Type("Cover").modifier = EntityModifierSpecification{{"Damage"}, {}};
    board.Type("Cover").layer = 100;

    IEntity& token = board.Place("Token", {0, 0});
    EXPECT_EQ(board.log.warnings.size(), 1u);  // a warning about the unknown key
    EXPECT_TRUE(board.Damage().TryApplyToEntity(token));
    IEntity& cover = board.Place("Cover", {0, 0});
    EXPECT_FALSE(board.Damage().TryApplyToEntity(token));
    // The shield must fall with the cover at once; no frame is run before the next blow.
    cover.TryDestroy();
    EXPECT_TRUE(board.Damage().TryApplyToEntity(token));

    // A lock is told apart by its address alone, so an empty class will do. The same object has to
    // be used for adding and removing.
    class Locker : public IEntityLocker {
    } locker;
    token.Damage()->AddLocker(locker);
    // A lock turns damage away before it is noted, so the last damage seen must still be the one
    // from before.
    const Maybe<EntityDamageBase> seen = token.Damage()->LastSeenDamage();
    EXPECT_FALSE(board.Damage().TryApplyToEntity(token));
    EXPECT_EQ(token.Damage()->LastSeenDamage(), seen);
    token.Damage()->RemoveLocker(locker);
    EXPECT_TRUE(board.Damage().TryApplyToEntity(token));
    EXPECT_EQ(HealthOf(token), 6);
}

// Both blows cost a point, 9 to 7, but the first reports that it wasn't taken. That answer comes
// when the blow has no reason beyond the flagged ones; Match together with Special counts as
// taken.
TEST(Match3Damage, SomeReasonsActButCountAsNotTaken) {
    LifeBoard board({"1"});
    EntitySpecification& piece = board.Type("Token");
    GiveHealth(piece, 9);
    board.AddDamageable(piece, Acceptor::Health).propagateDamageFlags = Reason::Match;
    IEntity& token = board.Place("Token", {0, 0});
    EXPECT_FALSE(board.Damage(Reason::Match).TryApplyToEntity(token));
    EXPECT_TRUE(board.Damage(Reason::Match | Reason::Special).TryApplyToEntity(token));
    EXPECT_EQ(HealthOf(token), 7);
}

// The last string is the row y = 0, so the hole is at (1, 0), right below the matched cell (1, 1),
// and is left out. The matched cells are each other's neighbours and therefore in the list
// themselves. Each cell comes once, ordered by row and then by column.
TEST(Match3Damage, AMatchHitsItsNeighboursWithOneDamage) {
    LifeBoard board({"111", "111", "101"});
    const auto cells = AdjacentMatchDamageApplicator::CollectNonUniqueAdjacentLocations({{0, 1}, {1, 1}}, board.grid);
    const std::vector<IGridLocation*> expected = {&board.At(0, 0), &board.At(0, 1), &board.At(1, 1),
                                                  &board.At(2, 1), &board.At(0, 2), &board.At(1, 2)};
    EXPECT_EQ(cells, expected);
}

// Two credit takers strike the same token before it ends, and the later one must get the credit.
TEST(Match3Credit, GoesToWhoHitLast) {
    LifeBoard board({"1"});
    board.AddDamageable(board.Type("Token"), Acceptor::Lifecycle);
    IEntity& token = board.Place("Token", {0, 0});
    // The token's lifecycle works with this very object, which therefore has to live until the
    // frame in which the token ends.
    EntitySingleCredit credit(token);
    token.Lifecycle()->TrySetCredit(credit);
    IEntity& remover = board.hitter.Entity();
    EntitySingleTypeSingleCountCreditTaker early(remover, "Token"), late(remover, "Token"), other(remover, "Other"),
        tooLate(remover, "Token");
    // The second taker is a combination that passes the credit on to late and other. Since other
    // counts a different type, it stays at 0 although it is asked too.
    for (IEntityCreditTaker* taker : {static_cast<IEntityCreditTaker*>(&early), &CombinedEntityCreditTaker::CombineWithExisting(
                                                                                    board.match, late, Maybe<IEntityCreditTaker>(other))}) {
        board.hitter.taker = taker;
        // The token can't end before the next frame, so a later credit taker still replaces this one.
        EXPECT_TRUE(board.Damage().TryApplyToEntity(token));
    }
    board.Frame();
    EXPECT_TRUE(credit.Given());
    // Credit is given once. After that a new taker changes nothing, and giving again reports
    // failure.
    credit.TryTakeCredit(tooLate);
    EXPECT_FALSE(credit.TryGiveCredit());
    EXPECT_EQ(early.Count(), 0);
    EXPECT_EQ(late.Count(), 1);
    EXPECT_EQ(other.Count(), 0);
    EXPECT_EQ(tooLate.Count(), 0);
}

// An indicator without a picture, which only notes what the credit taker tells it. The count is
// read from the taker itself, so SetCreditTaker must have been called before Count.
class Indicator : public IEntityBehaviourModule, public ICreditIndicator {
public:
    using IEntityBehaviourModule::IEntityBehaviourModule;
    void SetCreditTaker(IEntityCreditTakerSingleCount& taker) override { m_taker = taker; }
    void SetHold(bool hold) override { isHeld = hold; }
    int Count() const { return m_taker->Count(); }

    bool isHeld = false;

private:
    Maybe<IEntityCreditTakerSingleCount> m_taker;
};

TEST(Match3Credit, ShowsOneIndicatorForAllThatAPieceRemoved) {
    using Stage = CreditIndicatorCreationStageEnum;
    struct Case {
        Stage stage;
        bool isShown;
        std::size_t atOnce, atTheEnd;
    };
    // An immediate indicator appears with the first credit and is held until the remover ends.
    // With LifecycleEnd there is none before that moment. When indicators are switched off, none
    // appears at either time.
    for (const Case& one : {Case{Stage::Immediate, true, 1, 1}, {Stage::LifecycleEnd, true, 0, 1}, {Stage::Immediate, false, 0, 0}}) {
        LifeBoard board({"11"});
        std::vector<Indicator*> indicators;
        board.Type("Token");
        board.Type("Indicator");
        // The former hook is copied first, because the new one replaces it and still has to call
        // it for the usual modules.
        const auto addModules = board.factory.addModules;
        board.factory.addModules = [&](IEntity& entity) {
            if (entity.EntityType() == "Indicator") entity.SetBehaviour(*indicators.emplace_back(&board.match.New<Indicator>(entity)));
            addModules(entity);
        };
        IEntity& remover = board.Place("Token", {0, 0});
        board.Frame();
        EntityIndicatorDelegateCreatingCreditTaker taker(remover, "Token", "Indicator", one.stage, true, one.isShown);
        // Both credits are given by hand, so the tokens themselves needn't be removed. Two credits
        // must raise the count to 2 and not create a second indicator.
        for (int i = 0; i < 2; ++i) {
            EntitySingleCredit credit(board.Place("Token", {1, 0}));
            credit.TryTakeCredit(taker);
            credit.TryGiveCredit();
        }
        EXPECT_EQ(indicators.size(), one.atOnce);
        if (one.atOnce > 0) EXPECT_TRUE(indicators.front()->isHeld);
        // The end of the remover releases the hold and, in the late stage, creates the indicator,
        // now with the full count.
        remover.Lifecycle()->TryEndLifecycle();
        board.Frame();
        EXPECT_FALSE(remover.Valid());
        // The lines below read the first indicator, so a wrong number has to stop the test here.
        ASSERT_EQ(indicators.size(), one.atTheEnd);
        if (one.atTheEnd > 0) EXPECT_EQ(indicators.front()->Count(), 2);
        if (one.atOnce > 0) EXPECT_FALSE(indicators.front()->isHeld);
    }
}

}  // namespace
}  // namespace match3
