// Entities as they are specified: the factory, and the modules that say who belongs together, can be pressed or aimed at.
#include <gmock/gmock.h>

#include "match3/core/entities/children.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/objectives/target.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/behaviours/behaviour_registrar.h"
#include "match3/specials/behaviours/combined_behaviour.h"
#include "match3/test_board.h"
#include "match3/views/bridge/null_entity_view.h"

namespace match3 {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using testing::ThrowsMessage;

// A behaviour that counts its calls.
class Counting : public EntityBehaviourModule {
public:
    using EntityBehaviourModule::EntityBehaviourModule;
    void Initialise() override { ++initialised; }
    void Update() override { ++updated; }
    int initialised = 0, updated = 0;
};

// The fixture is itself an engine::Living, so that it can listen to the creations of the factory
// and the rejection requests of targets.
class EntitiesTest : public testing::Test, public engine::Living {
public:
    void OnRejected() { ++rejections; }
    int rejections = 0;

protected:
    // Adds a type of entity. All types are added before the first entity is made.
    EntitySpecification& Type(const std::string& name) {
        // The type lives behind a shared pointer, so the returned reference stays valid when the
        // vector grows.
        m_types.push_back(std::make_shared<EntitySpecification>());
        m_types.back()->entityType = name;
        return *m_types.back();
    }
    EntitySpecification& TypeWithHealth(const std::string& name, int health) {
        auto specification = std::make_shared<HealthSpecification>();
        specification->initial = specification->maximum = health;
        EntitySpecification& type = Type(name);
        type.health = HealthModuleSpecification{{specification}};
        return type;
    }
    // The first call builds the library from the types known by then, so a type added later would
    // be missing from it. From that call on, `created` records type names in the order of the
    // creation events.
    EntityFactory& Factory() {
        if (!factory) {
            std::vector<EntityLibraryEntry> entries;
            for (const auto& one : m_types) entries.push_back({one});
            m_library = std::make_unique<EntityLibrary>(std::move(entries));
            factory = board.match.New<EntityFactory>(board.match, m_views, *m_library);
            factory->EntityCreatedEvent.Add(this, &EntitiesTest::OnCreated);
        }
        return *factory;
    }
    // The type must be known to the library, because the result is dereferenced. The final 1 of
    // the data comes back as the entity's Flags().
    IEntity& Make(const std::string& type, engine::Value::Object properties = {}) {
        const EntityData data(type, {{0, 0}}, std::move(properties), 1);
        return *Factory().TryCreateEntity(type, &data, nullptr, nullptr);
    }
    // The coordinates are set between joining the grid and attaching, while the entity is still
    // unattached. Collisions are not checked, so two entities can share a cell, as the button and
    // its cover do.
    IEntity& Place(const std::string& type, GridCoordinates cell, engine::Value::Object properties = {}) {
        IEntity& entity = Make(type, std::move(properties));
        entity.TryAssociateToGrid(board.grid);
        entity.Position().TrySetUnattachedCoordinates(cell);
        entity.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
        return entity;
    }

    // Five columns and two rows. It comes before m_views, which is built from board.match, because
    // members are initialised in the order of declaration.
    test::TestBoard board{{"11111", "11111"}, std::nullopt};
    std::vector<std::string> created;
    // Empty until Factory() has run, so a test that uses it directly must make an entity first.
    Maybe<EntityFactory> factory;

private:
    void OnCreated(const EntitySpecification& specification, IEntity&) { created.push_back(specification.entityType); }

    NullEntityViewFactory m_views{board.match};
    std::vector<std::shared_ptr<EntitySpecification>> m_types;
    std::unique_ptr<EntityLibrary> m_library;
};

TEST_F(EntitiesTest, LevelsSayMoreAboutSingleEntities) {
    TypeWithHealth("Blocker", 3);
    // Three by two gives six units, numbered row by row: index 3 is the first of the second row,
    // at offset (0, 1). The level's health is kept between 1 and the maximum of the type, so 9
    // becomes 3 and, below, 0 becomes 1.
    IEntity& large = Make("Blocker", {{"Width", 3}, {"Height", 2}, {"Health", 9}});
    EXPECT_THAT(large.Units(), SizeIs(6));
    EXPECT_EQ(large.Units()[3]->Offset(), (GridCoordinates{0, 1}));
    EXPECT_EQ(large.Flags(), 1);
    EXPECT_THAT(large.Health()->GetRemainingHealths(), ElementsAre(3));
    EXPECT_THAT(Make("Blocker", {{"Health", 0}}).Health()->GetRemainingHealths(), ElementsAre(1));
    EXPECT_FALSE(large.Lifecycle()->CausesDamageOnRemoval());
}

TEST_F(EntitiesTest, BehavioursCombineWhenTheirEntityComesOntoTheBoard) {
    auto settings = std::make_shared<CombinedBehaviourExtraSO>();
    // "Unknown" is registered nowhere and is passed over, while "Counting" counts twice. That
    // leaves the two modules expected below.
    settings->behaviours = {{"Unknown", nullptr}, {"Counting", nullptr}, {"Counting", nullptr}};
    Type("Busy").behaviour = BehaviourSpecification{"CombinedBehaviourModule", settings};
    Type("Lacking").behaviour = BehaviourSpecification{"CombinedBehaviourModule", nullptr};
    RegisterEntityBehaviours(board.match, Factory().EntityBehaviourRegistry());
    // This goes to the registry of the board's own factory, not of the one that makes the entity:
    // the combined behaviour finds its parts there once its entity has met the grid.
    board.factory.EntityBehaviourRegistry().RegisterBehaviour("Counting", [&](IEntity& entity, const ExtraProxySO*, const EntityData*) {
        return Maybe<IEntityBehaviourModule>(board.match.New<Counting>(entity));
    });

    IEntity& busy = Make("Busy");
    EXPECT_FALSE(TryGetBehaviourModule<Counting>(busy));
    busy.TryAssociateToGrid(board.grid);
    for (int i = 0; i < 2; ++i) {  // attached and taken off twice, as by a swap
        busy.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
        busy.TryDetachFromGrid();
    }
    // One frame must give one update, although the entity was attached twice. A module that was
    // set up again at each attachment would show 2 in these counts.
    board.Frame();
    EXPECT_THAT(busy.Behaviour()->BehaviourModules(), SizeIs(2));
    EXPECT_EQ(TryGetBehaviourModule<Counting>(busy)->initialised, 1);
    EXPECT_EQ(TryGetBehaviourModule<Counting>(busy)->updated, 1);

    // Missing settings are noticed while the entity is being made, before it meets a grid.
    EXPECT_THAT([&] { Make("Lacking"); },
                ThrowsMessage<std::exception>(HasSubstr("is missing required extra data of type CombinedBehaviourExtraSO")));
}

TEST_F(EntitiesTest, UnknownTypesMakeNothingAndUnknownBehavioursAreErrors) {
    Type("Odd").behaviour = BehaviourSpecification{"Juggles", nullptr};
    // Make() builds the factory before the error is thrown, which is why `factory` can be used on
    // the next line. Neither the failed entity nor the unknown type is reported as created.
    EXPECT_THAT([&] { Make("Odd"); }, ThrowsMessage<engine::Error>(HasSubstr("`Odd` has an unhandled behaviour of type `Juggles`")));
    EXPECT_FALSE(factory->TryCreateEntity("Nothing"));
    EXPECT_THAT(created, SizeIs(0));
}

TEST_F(EntitiesTest, ChildrenLieOnTheirParentAndTellWhenTheyGo) {
    Type("Child");
    Type("Box").children = EntityChildrenSpecification{.children = {{"Child", {0, 0}}, {"Missing"}, {"Child", {1, 0}}}};
    IEntity& box = Place("Box", {2, 1});
    // Children are announced before their parent, and the one of an unknown type is left out
    // without an error. It leaves no gap in the layers either: the second remaining child lies on
    // layer 2. Its cell is that of the box plus its own offset, (2, 1) + (1, 0) = (3, 1).
    EXPECT_THAT(created, ElementsAre("Child", "Child", "Box"));
    // A copy, so both pointers stay at hand while the module loses its children.
    const std::vector<IEntity*> children = box.Children()->ChildEntities();
    ASSERT_THAT(children, SizeIs(2));
    EXPECT_EQ(children[0]->Layer(), 1);
    EXPECT_EQ(children[1]->Layer(), 2);
    EXPECT_EQ(children[1]->Position().Coordinates(), (GridCoordinates{3, 1}));

    struct Listener : engine::Living {
        void OnOne(IEntity&) { ++one; }
        void OnAll() { ++all; }
        int one = 0, all = 0;
    } listener;
    box.Children()->OnChildEntityRemovedEvent.Add(&listener, &Listener::OnOne);
    box.Children()->OnAllChildrenRemoved.Add(&listener, &Listener::OnAll);
    // Both events arrive during TryDestroy, without a frame in between. The one for all children
    // must wait for the last of them.
    children[1]->TryDestroy();
    EXPECT_EQ(listener.all, 0);
    children[0]->TryDestroy();
    EXPECT_EQ(listener.one, 2);
    EXPECT_EQ(listener.all, 1);
    EXPECT_FALSE(box.Children()->HasAnyValidChildren());
}

TEST_F(EntitiesTest, LinkedGroupsLastAsLongAsTheirMembers) {
    Type("Link").group = EntityGroupSpecification{7, "Chain"};
    ILinkedEntityGroupManager& groups = board.grid.LinkedEntityGroupManager();
    // The level's "Group" replaces the 7 of the type, so this entity is alone in group 2 and the
    // next one is in group 7.
    IEntity& one = Place("Link", {0, 0}, {{"Group", 2}});
    Place("Link", {1, 0});
    EXPECT_TRUE(groups.TryGetGroup("Chain", 7));
    EXPECT_EQ(groups.TryGetGroup("Chain", 2)->Entities().First(), &one);
    one.Lifecycle()->TryEndLifecycle();
    // The end of a lifecycle gets five frames to take effect; in which of them the group goes is
    // left open.
    for (int i = 0; i < 5; ++i) board.Frame();
    EXPECT_FALSE(groups.TryGetGroup("Chain", 2));
}

TEST_F(EntitiesTest, SubGroupsGrowFromTheFirstNeighbourhoodThatReachesThem) {
    Type("Link").group = EntityGroupSpecification{0, "Chain"};
    std::vector<IEntity*> members;
    // The order of placing matters: members[0] to members[4] lie at x = 0, 4, 1, 3 and 2.
    for (const int x : {0, 4, 1, 3, 2}) members.push_back(&Place("Link", {x, 0}));
    ILinkedEntityGroupManager& groups = board.grid.LinkedEntityGroupManager();
    const OneOrMore<ILinkedEntityGroup*>& subGroups = groups.GetOrCreateSubGroups(*groups.TryGetGroup("Chain", 0));
    ASSERT_EQ(subGroups.Count(), 2);
    // Round brackets are needed here: with braces, the vector would hold the two iterators instead
    // of the entities between them.
    const auto membersOf = [](const ILinkedEntityGroup& group) { return std::vector(group.Entities().begin(), group.Entities().end()); };
    // By columns, the first sub-group runs 0, 1, 2, 3, 4 and the second 4, 3. Sub-groups may
    // therefore share members, and the order within them is part of what is checked.
    EXPECT_THAT(membersOf(*subGroups[0]), ElementsAre(members[0], members[2], members[4], members[3], members[1]));
    EXPECT_THAT(membersOf(*subGroups[1]), ElementsAre(members[1], members[3]));
}

TEST_F(EntitiesTest, APressCountsOnceAndOnlyWhileNothingInhibitsIt) {
    Type("Button").modifier = EntityModifierSpecification{.receivers = {"Pressable"}};
    Type("Cover").modifier = EntityModifierSpecification{.modifiers = {"Pressable"}};
    IEntity& button = Place("Button", {0, 0});
    IEntityPressableModule pressable(button, nullptr, "Pressable");
    pressable.SetPressShouldConsumeMove(true);
    IEntity& cover = Place("Cover", {0, 0});
    // A press that is inhibited does not use up the one that counts: the same module still
    // responds once the cover has gone, and refuses after that.
    EXPECT_FALSE(pressable.TryPress().responded);
    cover.TryDestroy();
    const PressResult result = pressable.TryPress();
    EXPECT_TRUE(result.responded && result.shouldConsumeMove);
    EXPECT_FALSE(pressable.TryPress().responded);
    EXPECT_FALSE(IEntityPressableModule(button, nullptr, "").TryPress().responded);
}

struct ListeningView : NullEntityView {
    // Messages are strung together, so one that came twice would show as "CreaksCreaks".
    void ProcessMessage(std::string_view message) override { heard += message; }
    std::string heard;
};

TEST_F(EntitiesTest, ItsSettingsSayWhetherATapIsToldAsTheFingerComesOrAsItGoes) {
    Type("Button");
    for (const bool isToldAtOnce : {false, true}) {
        IEntity& button = Place("Button", {0, 0});
        auto& view = board.match.New<ListeningView>();
        button.SetView(board.match.New<IEntityViewModule>(button));
        button.View()->TrySetView(view);
        const EntityPressableSpecification settings{.pressMessages = {"Creaks"}, .pressDownMode = isToldAtOnce};
        IEntityPressableModule pressable(button, &settings, "");
        pressable.TryPressDown();
        // With pressDownMode the message comes with the finger, otherwise with the completed
        // press. After both calls it must have been heard exactly once in either mode.
        EXPECT_EQ(view.heard, isToldAtOnce ? "Creaks" : "");
        pressable.TryPress();
        EXPECT_EQ(view.heard, "Creaks");
    }
}

TEST_F(EntitiesTest, WhoAimsAtACellLooksAgainWhenPiecesComeThereIfItsTargetSaysSo) {
    Type("Bomb");
    Type("Piece");
    Type("Nest").target = EntityTargetSpecification{.forceRetargetingOnGridLocationUnitsChanged = true};
    Type("Crate").target = EntityTargetSpecification{};
    for (const char* type : {"Nest", "Crate"}) {
        IEntity& target = Place(type, {0, 0});
        target.Target()->OnTargetRejectionRequested.Add(this, &EntitiesTest::OnRejected);
        ASSERT_TRUE(target.Target()->TryTargetEntity(Make("Bomb")));
        IEntity& piece = Place("Piece", {1, 0});
        // Placing the piece may already have raised requests, so the count starts afresh and
        // covers just the move into the target's cell.
        rejections = 0;
        ASSERT_TRUE(piece.PrimaryUnit()->TrySetDestination(board.At(0, 0), false));
        EXPECT_EQ(rejections > 0, std::string(type) == "Nest");
        // Both cells are cleared for the next type of target.
        piece.TryDestroy();
        target.TryDestroy();
    }
}

TEST_F(EntitiesTest, ATargetTakesAsManyBombsAsItsSettingsAllow) {
    Type("Bomb");
    Type("Piece").target = EntityTargetSpecification{};
    TypeWithHealth("Blocker", 2).target = EntityTargetSpecification{.multipleTargetingMode = MultipleTargetingMode::UntilHealthDepleted};
    // The same bomb is used for all the aims. Each accepted aim takes a place of its own: the
    // blocker with a health of 2 accepts it twice and refuses the third.
    IEntity& bomb = Make("Bomb");
    IEntity& piece = Place("Piece", {0, 0});
    EXPECT_TRUE(piece.Target()->TryTargetEntity(bomb));
    EXPECT_FALSE(piece.Target()->TryTargetEntity(bomb));
    IEntity& blocker = Place("Blocker", {1, 0});
    EXPECT_TRUE(blocker.Target()->TryTargetEntity(bomb));
    EXPECT_TRUE(blocker.Target()->TryTargetEntity(bomb));
    EXPECT_FALSE(blocker.Target()->TryTargetEntity(bomb));

    bomb.TryDestroy();
    EXPECT_TRUE(piece.Target()->CanTargetEntity()) << "the bomb that aimed at the piece is gone";
    // Locks are told apart by the address of their owner, so two elements of an array will do. The
    // target stays closed until the last lock is removed.
    const int owners[2]{};
    piece.Target()->AddLock(&owners[0]);
    piece.Target()->AddLock(&owners[1]);
    piece.Target()->RemoveLock(&owners[0]);
    EXPECT_FALSE(piece.Target()->CanTargetEntity());
    piece.Target()->RemoveLock(&owners[1]);
    EXPECT_TRUE(piece.Target()->CanTargetEntity());
    // No lock is left by now, so the refusal comes from the decommissioning alone.
    piece.Target()->DecommissionTarget();
    EXPECT_FALSE(piece.Target()->CanTargetEntity());
}

TEST(EntityLibraryTest, KnowsEachTypeOnce) {
    const auto type = std::make_shared<EntitySpecification>();
    type->entityType = "Piece";
    const EntityLibrary library({{type, 12}});
    EXPECT_EQ(library.TryGetSpecification("Piece"), type.get());
    // Names are compared with regard to upper and lower case.
    EXPECT_EQ(library.TryGetSpecification("piece"), nullptr);
    EXPECT_EQ(library.TryGetIntroductionLevelForEntity("Piece"), 12);
    // A name may occur once, even if both entries share the same specification.
    EXPECT_THROW(EntityLibrary({{type, 1}, {type, 2}}), engine::Error);
    EXPECT_THROW(EntityLibrary({{nullptr, 1}}), engine::Error);
}

}  // namespace
}  // namespace match3
