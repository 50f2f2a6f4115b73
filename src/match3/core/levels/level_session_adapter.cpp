/*
 * Supplies a match session with the board of one level and fills it. CreateGrid makes the board
 * and the tracker that listens to it; SetInitialGridState later adds cells, tunnels and entities,
 * then the view. Entities come from the shared factory, which calls back into this class: the
 * rules registered here equip them, and a "Token" is swapped for a coloured piece by ChooseToken.
 * Rules and board must therefore be in place before the board is filled.
 */
#include "match3/core/levels/level_session_adapter.h"

#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_tracker.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid_tunnel.h"
#include "match3/core/session/match_game_session.h"
#include "match3/dynamics/spawning/colour_distribution.h"
#include "match3/dynamics/spawning/regulator.h"
#include "match3/specials/behaviours/behaviour_registrar.h"
#include "match3/specials/pieces/special_module.h"

namespace match3 {

namespace {

// Reading the level does not compare the ids that a board names with the sets it lists, so a
// mismatch comes to light here.
const DistributionSet& SetOf(const GridData& data, const std::string& id) {
    const auto set = data.FindDistributionSet(id);
    if (!set) throw engine::Error("The level has no distribution set \"" + id + "\"");
    return *set;
}

// Whether entities of the type are attached to the board's cells. Spawners aren't: they only know their place.
bool ShouldAttachToGrid(const EntitySpecification& specification) {
    // Case and surrounding blanks don't matter, so " true " keeps the entity off the cells. Any
    // other value, such as "1", attaches it, as does a type without rules.
    const auto value = specification.entityRules ? specification.entityRules->TryGetRuleValue("IgnoreAttachToGrid") : std::nullopt;
    return !value || engine::ToUpper(engine::Trim(*value)) != "TRUE";
}

}  // namespace

LevelSessionAdapter::LevelSessionAdapter(MatchLife& match, const MatchContent& content, const LevelData& level,
                                         EntityFactory& entityFactory, GridFactory& gridFactory)
    : m_match(match),
      m_content(content),
      m_level(level),
      m_entityFactory(entityFactory),
      m_gridFactory(gridFactory),
      m_objectives(level.objectives, content.ObjectiveTypes()) {
    // The delegate holds this adapter, so the factory must not build a "Token" after the adapter
    // is gone. The return type auto& passes on the chosen specification itself instead of a copy.
    m_entityFactory.SetBuilderDelegate("Token", [this](const auto& specification, const EntityData* data, auto gridSet) -> auto& {
        return ChooseToken(specification, data, gridSet);
    });
}

IGrid& LevelSessionAdapter::CreateGrid(ObjectivesProgress& objectives, int gridIndex, const ILookAheadPatterns& lookAheadPatterns) {
    // The checked access also catches a negative index, which the cast turns into a huge one.
    const GridData& data = m_level.grids.at(static_cast<std::size_t>(gridIndex));
    IGrid& grid = m_gridFactory.CreateGrid({m_format,
                                            {data.width, data.height},
                                            m_content.MatchEvaluator(),
                                            objectives,
                                            data.distributionSets,
                                            data.gridDistributionSet,
                                            data.spawnerDistributionSet,
                                            lookAheadPatterns});
    // Each board gets a new tracker, and the member refers to the latest. It must be subscribed
    // while the board is still empty, or it would miss the entities attached before.
    m_entitySpecialTracker = m_match.New<EntityColourTracker>();
    grid.OnEntityAttachedEvent.Add(m_entitySpecialTracker.Get(), &EntityColourTracker::OnEntityAttachedToGrid);
    grid.OnEntityDetachedEvent.Add(m_entitySpecialTracker.Get(), &EntityColourTracker::OnEntityDetachedFromGrid);
    return grid;
}

std::unique_ptr<IMatchGameSessionTime> LevelSessionAdapter::CreateTime() { return std::make_unique<MGSTRealtime>(); }

void LevelSessionAdapter::InitialiseEntityBehaviourRegistry() {
    RegisterEntityBehaviours(m_match, m_entityFactory.EntityBehaviourRegistry());
}

void LevelSessionAdapter::InitialiseEntityRulesRegistry() {
    EntityRulesRegistry& rules = m_entityFactory.EntityRulesRegistry();
    rules.RegisterRule("Pressable", [this](IEntity& entity, std::string_view ruleId, const std::string&) {
        entity.SetPressable(m_match.New<IEntityPressableModule>(entity, nullptr, std::string(ruleId)));
    });
    rules.RegisterRule("Activatable", [this](IEntity& entity, std::string_view ruleId, const std::string&) {
        entity.SetActivatable(m_match.New<EntityActivatable>(entity, std::string(ruleId)));
    });
    // The tracker is looked up when the rule runs, not when it is registered. Rules may thus be
    // registered before CreateGrid, but the board must exist before the first entity with this
    // rule. Entities without a special module are passed over.
    rules.RegisterRule("EntityTracker", [this](IEntity& entity, std::string_view, const std::string&) {
        if (entity.Special()) entity.Special()->SetEntityTracker(m_entitySpecialTracker);
    });
    // The rule does nothing to the entity itself. It is registered so that its name is known;
    // CreateEntity reads its value from the specification.
    rules.RegisterRule("IgnoreAttachToGrid", {});
}

IMatchGameRegulator& LevelSessionAdapter::CreateDistributionDispositionRegulator(IMatchGameSession&) {
    return m_match.New<MGRAdditive>(0, 0, 0);
}

// The view is made last, so that it is created for a board that is already filled.
void LevelSessionAdapter::SetInitialGridState(IGrid& grid, int gridIndex) {
    PopulateGrid(grid, m_level.grids.at(static_cast<std::size_t>(gridIndex)));
    grid.SetGridView(m_gridFactory.CreateGridView(grid));
}

// The order matters: cells, their connections, tunnel entrances, tunnels, tracks, then all other
// entities. Each step builds on what the ones before it put on the board.
void LevelSessionAdapter::PopulateGrid(IGrid& grid, const GridData& data) {
    // Both controllers use the random source of the match, so a change in the order in which
    // entities are made can change the colours drawn.
    auto& gridSet = m_match.New<DistributionSetController>(SetOf(data, data.gridDistributionSet), m_match.Random());
    auto& spawnerSet = m_match.New<DistributionSetController>(SetOf(data, data.spawnerDistributionSet), m_match.Random());
    for (const GridCoordinates cell : data.locations) grid.TryCreateLocation(cell, false);
    grid.BuildNaturalConnections();
    // Entrances change the board, so they come before all else.
    const auto createEntities = [&](bool areEntrances) {
        for (const EntityData& entity : data.entities) {
            // The list is walked twice, and the comparison lets each entity through in exactly one
            // of the passes: an entrance when the flag is true, anything else when it is false.
            if ((entity.EntityType() == TunnelUtils::k_entranceType) == areEntrances) CreateEntity(grid, entity, gridSet, spawnerSet);
        }
    };
    createEntities(true);
    // With the tag, tunnels don't depend on entrances placed in the level; without it, only the
    // entrance entities made just now lead to tunnels.
    if (m_level.HasTag("CreateAutoTunnels")) {
        TunnelUtils::TryCreateTunnelsInEveryPossibleLocation(grid);
    } else {
        TunnelUtils::TryCreateTunnelsForAllTunnelEntranceEntities(grid);
    }
    // Tracks are built once the tunnels are there and before any piece is placed.
    grid.BuildTracks();
    createEntities(false);
    // Comes after the last entity, so that whoever reacts to it finds the board complete.
    grid.NotifyPopulated();
}

void LevelSessionAdapter::CreateEntity(IGrid& grid, const EntityData& data, IDistributionSetController& gridSet,
                                       IDistributionSetController& spawnerSet) {
    const Maybe<IEntity> entity = m_entityFactory.TryCreateEntity(data.EntityType(), &data, gridSet, spawnerSet);
    // A type for which the factory yields nothing is left out, and the rest of the board is still
    // filled.
    if (!entity) return;
    entity->TryAssociateToGrid(grid);
    // Only the first coordinates count here. They are set before the attachment is decided, so
    // that an entity which stays off the cells has a place too.
    entity->Position().TrySetUnattachedCoordinates(data.Coordinates().front());
    // The type looked up is the one written in the level, so for a "Token" the rules of "Token"
    // decide, not those of the coloured piece chosen for it.
    if (!ShouldAttachToGrid(*m_entityFactory.TryGetEntitySpecification(data.EntityType()))) return;
    // A failure is only logged: the entity has been created by then, and filling goes on.
    if (!entity->TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision))
        foundation::LogUtils::ErrorLog("Could not attach entity!!!");
}

// A "Token" of a level stands for a piece of the colour that it names, or of any colour of the level.
const EntitySpecification& LevelSessionAdapter::ChooseToken(const EntitySpecification& specification, const EntityData* entityData,
                                                            Maybe<IDistributionSetController> gridSet) const {
    // The colour of the specification is the default, and a "Colour" property in the level
    // overrides it. With neither, the colour is a wildcard and is drawn at random.
    MatchColorEnum colour = specification.matching ? specification.matching->color.matchType : MatchColorEnum::Wildcard;
    if (const engine::Value* property = entityData ? entityData->TryGetPropertyValue("Colour") : nullptr) {
        // A value that is not text is an error, whereas text that names no colour falls back to
        // the wildcard.
        if (!property->IsText()) {
            throw engine::Error("Could not read colour value property for entity with specification `" + specification.entityType + "`");
        }
        colour = engine::ParseEnum<MatchColorEnum>(property->AsText()).value_or(MatchColorEnum::Wildcard);
    }
    // A random item is already a full type id and gets no prefix, while a named colour does: Red
    // becomes "TokenRed". The wildcard needs a gridSet; a named colour does without.
    const std::string type = colour == MatchColorEnum::Wildcard ? gridSet->GetRandomItem() : "Token" + engine::EnumName(colour);
    const EntitySpecification* const token = m_entityFactory.TryGetEntitySpecification(type);
    if (!token) {
        throw engine::Error("Colour token for ID " + type +
                            " was not found in the entity library. Please make sure that the entry exists with that ID.");
    }
    return *token;
}

}  // namespace match3
