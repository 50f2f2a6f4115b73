/*
 * Gathers the assets that all levels share and fails on the first one missing, so a finished
 * MatchContent has every part its accessors dereference. The entity library and the look-ahead
 * patterns can be handed in from an earlier level; the rest is loaded each time. Unless patterns
 * were handed in, the library is then checked against the specials, objective types and targeting
 * settings.
 */
#include "match3/core/levels/match_content.h"

#include "engine/assets/assets.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/library_check.h"
#include "match3/specials/pieces/special_spawner.h"

namespace match3 {

namespace {

// Takes raw and owning pointers alike and returns them by value, so ownership passes through.
template <class T>
T Required(T found, std::string_view path) {
    if (!found) throw engine::Error("The puzzle engine needs the asset " + std::string(path));
    return found;
}

template <class T>
std::shared_ptr<T> Load(engine::Assets& assets, std::string_view path) {
    return Required(assets.Load<T>(path), path);
}

auto LoadSpecials(engine::Assets& assets) {
    constexpr std::string_view k_path = "EntitySpecialSpawnerConfig";
    return Required(JsonEntitySpecialSpawnerConfigProvider(assets, std::string(k_path)).Provide(), k_path);
}

std::unique_ptr<IEntityMatchEvaluator> LoadEvaluator(engine::Assets& assets) {
    constexpr std::string_view k_path = "EntityMatchEvaluatorConfig";
    // Required throws on a missing config, so it can be dereferenced below.
    auto config = Required(JsonEntityMatchEvaluatorConfigProvider(assets, std::string(k_path)).Provide(), k_path);
    return std::make_unique<EntityMatchEvaluator>(std::move(*config), *LoadSpecials(assets));
}

// Problems are only logged and don't keep the content from being built.
void Report(const std::vector<std::string>& problems) {
    for (const std::string& problem : problems) foundation::LogUtils::ErrorLog(problem, true);
}

}  // namespace

// The own library must be declared before the pointer to it, since members are initialised in that
// order. A library that is handed in is not owned and must outlive the content.
MatchContent::MatchContent(engine::Assets& assets, Maybe<const match3::EntityLibrary> library,
                           std::shared_ptr<const ILookAheadPatterns> patterns)
    : m_assets(assets),
      m_ownEntityLibrary(library ? nullptr : EntitySpecificationProvider(assets).TryLoadEntityLibrary()),
      m_entityLibrary(Required(library ? library.Get() : m_ownEntityLibrary.get(), EntitySpecificationProvider::k_entityLibrary)),
      m_matchEvaluator(LoadEvaluator(assets)),
      m_lookAheadPatterns(patterns ? patterns : Load<LookAheadPatternsSO>(assets, "Match/LookAheadPatterns")),
      m_objectiveTypes(Load<ObjectiveTypeRegister>(assets, "Match/ObjectiveTypeRegister")),
      m_targetingPriorities(Load<ObjectiveTargetingPriorities>(assets, "Match/ObjectiveTargetingPriorities")),
      m_targetingBehaviours(Load<TargetingBehavioursDictionary>(assets, "Match/ObjectivesTargetingSystemConfig")),
      m_objectiveSpawners(Load<ObjectiveSpawnerTargetingBehaviour>(assets, "Match/ObjectiveSpawnersConfig")) {
    if (patterns) return;  // patterns are kept from an earlier level, whose content has checked the same library
    // The checks need all members: Targeting() dereferences three that the initialiser list has
    // filled.
    Report(FindProblems(*m_entityLibrary, *LoadSpecials(assets)));
    Report(FindProblems(*m_entityLibrary, *m_objectiveTypes, Targeting()));
}

}  // namespace match3
