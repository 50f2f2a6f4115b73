#include "match3/core/levels/match_content.h"

#include "engine/assets/assets.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/library_check.h"
#include "match3/specials/pieces/special_spawner.h"

namespace match3 {

namespace {

template <class T>
T Required(T found, std::string_view path) {
    if (!found) throw engine::Error("The puzzle engine needs the asset " + std::string(path));
    return found;
}

template <class T>
std::shared_ptr<T> Load(engine::Assets& assets, std::string_view path) {
    return Required(assets.Load<T>(path), path);
}

std::unique_ptr<IEntityMatchEvaluator> LoadEvaluator(engine::Assets& assets, const IEntityLibrary& library) {
    constexpr std::string_view k_path = "EntityMatchEvaluatorConfig";
    constexpr std::string_view k_specials = "EntitySpecialSpawnerConfig";
    auto config = Required(JsonEntityMatchEvaluatorConfigProvider(assets, std::string(k_path)).Provide(), k_path);
    auto specials = Required(JsonEntitySpecialSpawnerConfigProvider(assets, std::string(k_specials)).Provide(), k_specials);
    for (const std::string& problem : FindProblems(library, *specials)) foundation::LogUtils::ErrorLog(problem, true);
    return std::make_unique<EntityMatchEvaluator>(std::move(*config), std::move(*specials));
}

}  // namespace

MatchContent::MatchContent(engine::Assets& assets, Maybe<const match3::EntityLibrary> library,
                           std::shared_ptr<const ILookAheadPatterns> patterns)
    : m_assets(assets),
      m_ownEntityLibrary(library ? nullptr : EntitySpecificationProvider(assets).TryLoadEntityLibrary()),
      m_entityLibrary(Required(library ? library.Get() : m_ownEntityLibrary.get(), EntitySpecificationProvider::k_entityLibrary)),
      m_matchEvaluator(LoadEvaluator(assets, *m_entityLibrary)),
      m_lookAheadPatterns(patterns ? std::move(patterns) : Load<LookAheadPatternsSO>(assets, "Match/LookAheadPatterns")),
      m_objectiveTypes(Load<ObjectiveTypeRegister>(assets, "Match/ObjectiveTypeRegister")),
      m_targetingPriorities(Load<ObjectiveTargetingPriorities>(assets, "Match/ObjectiveTargetingPriorities")),
      m_targetingBehaviours(Load<TargetingBehavioursDictionary>(assets, "Match/ObjectivesTargetingSystemConfig")),
      m_objectiveSpawners(Load<ObjectiveSpawnerTargetingBehaviour>(assets, "Match/ObjectiveSpawnersConfig")) {
    for (const std::string& problem : FindProblems(*m_entityLibrary, *m_objectiveTypes, Targeting()))
        foundation::LogUtils::ErrorLog(problem, true);
}

}  // namespace match3
