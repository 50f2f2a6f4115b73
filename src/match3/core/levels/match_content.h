#pragma once

#include <memory>

#include "match3/core/entities/entity_library.h"
#include "match3/core/objectives/objective_type_register.h"
#include "match3/core/objectives/targeting_settings.h"
#include "match3/dynamics/matching/match_evaluator.h"
#include "match3/dynamics/moves/look_ahead_patterns.h"

namespace match3 {

// What is authored for all levels alike. Matches only read it, so many may share it.
class MatchContent {
public:
    // `assets` must outlive the content. What is missing first is named in an error. A game that keeps library and patterns from level to
    // level hands them in. What the types of entities lack is logged unless the patterns are there, so before the first level only.
    explicit MatchContent(engine::Assets& assets, Maybe<const match3::EntityLibrary> library = {},
                          std::shared_ptr<const ILookAheadPatterns> patterns = {});

    engine::Assets& Assets() const { return m_assets; }
    const match3::EntityLibrary& EntityLibrary() const { return *m_entityLibrary; }
    const IEntityMatchEvaluator& MatchEvaluator() const { return *m_matchEvaluator; }
    const ILookAheadPatterns& LookAheadPatterns() const { return *m_lookAheadPatterns; }
    std::shared_ptr<const ILookAheadPatterns> SharedLookAheadPatterns() const { return m_lookAheadPatterns; }
    const IObjectiveTypeRegister& ObjectiveTypes() const { return *m_objectiveTypes; }
    TargetingSettings Targeting() const { return {*m_targetingPriorities, *m_targetingBehaviours, *m_objectiveSpawners}; }

private:
    engine::Assets& m_assets;
    std::unique_ptr<match3::EntityLibrary> m_ownEntityLibrary;
    const match3::EntityLibrary* m_entityLibrary;
    std::unique_ptr<IEntityMatchEvaluator> m_matchEvaluator;
    std::shared_ptr<const ILookAheadPatterns> m_lookAheadPatterns;
    std::shared_ptr<const ObjectiveTypeRegister> m_objectiveTypes;
    std::shared_ptr<const ObjectiveTargetingPriorities> m_targetingPriorities;
    std::shared_ptr<const TargetingBehavioursDictionary> m_targetingBehaviours;
    std::shared_ptr<const ObjectiveSpawnerTargetingBehaviour> m_objectiveSpawners;
};

}  // namespace match3
