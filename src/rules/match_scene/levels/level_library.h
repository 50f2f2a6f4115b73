#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"
#include "rules/match_scene/levels/level_parameters.h"

namespace config {
class GameConfigurationService;
class LevelDataOverrideService;
}  // namespace config

namespace foundation {
class IResourceLoader;
}

namespace match3 {
class LevelData;
}

namespace match_scene {

// A level's place in a library: its id is the name of its file.
struct LevelDescription {
    struct Parameter {
        std::string Item1;
        std::string Item2;

        void Describe(engine::Fields& f);
    };

    std::string Id;
    engine::List<Parameter> Parameters;

    void Describe(engine::Fields& f);
};

class ILevelLibrary {
public:
    virtual ~ILevelLibrary() = default;
    // The number of levels; none while it is not known.
    virtual std::optional<int> TryGetLevelCount() const = 0;
};

// A sequence of levels, the first one being number 1. It is read from the game's list, and empty until then.
class LevelLibrary : public ILevelLibrary {
public:
    static constexpr const char* DefaultLibraryPath = "DATA/MATCH/LevelList/LevelLibrary";

    explicit LevelLibrary(const foundation::IResourceLoader& resources, std::string filename = DefaultLibraryPath)
        : m_resources(resources), m_filename(std::move(filename)) {}

    // Reads the list anew. An error when two levels have one id.
    void Initialise();

    const foundation::IResourceLoader& Resources() const { return m_resources; }
    const engine::List<LevelDescription>& LevelDescriptions() const { return m_levelDescriptions; }
    int GetLevelCount() const { return static_cast<int>(m_levelDescriptions.size()); }
    std::optional<int> TryGetLevelCount() const override { return m_isLoaded ? std::optional(GetLevelCount()) : std::nullopt; }
    // Finds a level by its place or its id; none when there is no such one.
    virtual engine::Maybe<const LevelDescription> GetLevelDescription(int levelIndex) const = 0;
    engine::Maybe<const LevelDescription> GetLevelDescription(const std::string& levelId) const;

protected:
    // Says which levels of the whole list the library has, and in which order.
    virtual engine::List<LevelDescription> Select(engine::List<LevelDescription> all) const { return all; }

private:
    const foundation::IResourceLoader& m_resources;
    const std::string m_filename;
    engine::List<LevelDescription> m_levelDescriptions;
    engine::OrderedMap<std::string, std::size_t> m_levelDescriptionDictionary;  // the index of each id in m_levelDescriptions
    bool m_isLoaded = false;
};

// The levels of the game's main progression.
class MainLevelLibrary : public LevelLibrary {
public:
    using LevelLibrary::GetLevelDescription;
    using LevelLibrary::LevelLibrary;
    engine::Maybe<const LevelDescription> GetLevelDescription(int levelIndex) const override;
};

// Which levels are played again after the last one.
struct EndOfContentLevels {
    int MinLevel = 201;
    int MaxLevel = 380;
    engine::List<LevelDifficultyEnum> DifficultySequence = k_defaultDifficultySequence;
    engine::List<std::string> BlacklistLevelIds;

    // A copy of these settings, with the defaults in place of values that make no sense. Those are logged.
    EndOfContentLevels Checked() const;

    static const engine::List<LevelDifficultyEnum> k_defaultDifficultySequence;
};

// Plays levels of the main progression again in an order of their own, hard ones where the sequence wants them. It repeats for ever; the
// same seed gives the same order everywhere.
class EndOfContentLevelLibrary : public LevelLibrary {
public:
    EndOfContentLevelLibrary(const foundation::IResourceLoader& resources, const EndOfContentLevels& levels, int seed)
        : LevelLibrary(resources), m_levels(levels.Checked()), m_seed(seed) {}

    int Seed() const { return m_seed; }
    using LevelLibrary::GetLevelDescription;
    engine::Maybe<const LevelDescription> GetLevelDescription(int levelIndex) const override;
    std::string GetDebugLevelOrder() const;

protected:
    engine::List<LevelDescription> Select(engine::List<LevelDescription> all) const override;

private:
    // Draws levels from number `first` to `last` in the order of difficulties that the settings ask for. That sequence is repeated
    // as often as there are levels to fill all of it.
    engine::List<LevelDescription> Mix(const engine::List<LevelDescription>& all, int first, int last) const;

    const EndOfContentLevels m_levels;
    const int m_seed;
};

// Knows the main progression, and the library that is played now.
class LevelLibraryService : public framework::IService {
public:
    explicit LevelLibraryService(LevelLibrary& mainLevelLibrary)
        : m_mainLevelLibrary(mainLevelLibrary), m_activeLevelLibrary(mainLevelLibrary) {}

    LevelLibrary& MainLevelLibrary() const { return m_mainLevelLibrary; }
    LevelLibrary& ActiveLevelLibrary() const { return *m_activeLevelLibrary; }
    void SetActiveLevelLibrary(LevelLibrary& library) { m_activeLevelLibrary = library; }

private:
    LevelLibrary& m_mainLevelLibrary;
    engine::Maybe<LevelLibrary> m_activeLevelLibrary;
};

// Reads the files of levels. An experiment may bring variants of them, and remote settings other numbers of moves; the level's
// UID tells which text was really played.
class LevelDataProvider {
public:
    explicit LevelDataProvider(const foundation::IResourceLoader& resources,
                               engine::Maybe<const config::GameConfigurationService> configuration = {},
                               engine::Maybe<const config::LevelDataOverrideService> overrides = {})
        : m_resources(resources), m_gameConfigurationService(configuration), m_levelDataOverrideService(overrides) {}

    // The level, ready to play; none when there is no such level or it can't be played.
    std::shared_ptr<const match3::LevelData> Provide(const std::string& levelId) const;

private:
    std::shared_ptr<const match3::LevelData> Read(const std::string& fileName) const;

    const foundation::IResourceLoader& m_resources;
    const engine::Maybe<const config::GameConfigurationService> m_gameConfigurationService;
    const engine::Maybe<const config::LevelDataOverrideService> m_levelDataOverrideService;
};

// Writes another number of moves into a level's text and changes nothing else. False when the text has none.
bool TryOverrideMoveCountInLevelJsonString(std::string& text, int moveCount);

}  // namespace match_scene
