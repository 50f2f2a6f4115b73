#pragma once

#include "match3/core/entities/entity_factory.h"
#include "match3/core/grid/grid_factory.h"
#include "match3/core/levels/match_content.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/session_adapter.h"

namespace match3 {

class EntityColourTracker;

// What a session needs of the game for one level, as far as the puzzle engine can supply it itself: the board filled
// from the level, and what the rules of entity types do. The game derives its own and adds its input, its counters and
// its behaviours.
class LevelSessionAdapter : public engine::Living, public IMatchGameSessionAdapter {
public:
    // All arguments must live as long as the match.
    LevelSessionAdapter(MatchLife& match, const MatchContent& content, const LevelData& level, EntityFactory& entityFactory,
                        GridFactory& gridFactory);

    MatchGameObjectivesData& Objectives() override { return m_objectives; }
    const ObjectiveTargetingPriorities& TargetingPriorities() override { return m_content.Targeting().priorities; }
    const TargetingBehavioursDictionary& TargetingBehaviours() override { return m_content.Targeting().behaviours; }
    const match3::ObjectiveSpawnerTargetingBehaviour& ObjectiveSpawnerTargetingBehaviour() override {
        return m_content.Targeting().spawners;
    }
    const ILookAheadPatterns& LookAheadPatterns() override { return m_content.LookAheadPatterns(); }

    void SetSession(IMatchGameSession& session) override { m_entityFactory.SetSession(session); }
    IGrid& CreateGrid(ObjectivesProgress& objectives, int gridIndex, const ILookAheadPatterns& lookAheadPatterns) override;
    std::unique_ptr<IMatchGameSessionTime> CreateTime() override;
    void InitialiseEntityBehaviourRegistry() override;
    void InitialiseEntityRulesRegistry() override;
    // Makes a regulator that leaves the colours to chance.
    IMatchGameRegulator& CreateDistributionDispositionRegulator(IMatchGameSession& session) override;
    void SetInitialGridState(IGrid& grid, int gridIndex) override;

    // Without the game around the match, nobody listens to what happens to the objectives.
    void ObjectiveChanged(std::string_view, int, bool) override {}
    void ObjectiveCompletenessChanged(std::string_view, bool) override {}
    void AllObjectivesCompleted() override {}
    void ObjectiveCollected(std::string_view) override {}
    NumberVector2 GetPositionFor(const IObjectiveData&) override { return {}; }
    int StartingMoves() const override { return m_level.numMoves; }
    void MovesChanged(int) override {}
    void NotifyNoMovesRemaining() override {}
    void NotifyInfiniteMoves() override {}
    const std::string& ActiveInGameBoost() const override { return m_activeInGameBoost; }
    void SetActiveInGameBoost(std::string boostType) override { m_activeInGameBoost = std::move(boostType); }
    void SelectInGameBoost(std::string_view boostType) override { m_activeInGameBoost = boostType; }
    void DisableInGameBoostOverlay() override { m_activeInGameBoost.clear(); }

protected:
    MatchLife& Match() const { return m_match; }
    const LevelData& Level() const { return m_level; }

private:
    void PopulateGrid(IGrid& grid, const GridData& data);
    void CreateEntity(IGrid& grid, const EntityData& data, IDistributionSetController& gridSet, IDistributionSetController& spawnerSet);
    const EntitySpecification& ChooseToken(const EntitySpecification& specification, const EntityData* entityData,
                                           Maybe<IDistributionSetController> gridSet) const;

    MatchLife& m_match;
    const MatchContent& m_content;
    const LevelData& m_level;
    EntityFactory& m_entityFactory;
    GridFactory& m_gridFactory;
    OrthogonalGridFormat m_format;
    MatchGameObjectivesData m_objectives;
    Maybe<EntityColourTracker> m_entitySpecialTracker;
    std::string m_activeInGameBoost;
};

}  // namespace match3
