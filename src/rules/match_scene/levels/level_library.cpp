#include "rules/match_scene/levels/level_library.h"

#include <algorithm>
#include <deque>
#include <re2/re2.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "kit/foundation/files/digest.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/utils/list_utils.h"
#include "match3/core/levels/level_file.h"
#include "rules/config/game_configuration_service.h"
#include "rules/config/level_data_override_service.h"

namespace match_scene {

using foundation::LogUtils;
using enum LevelDifficultyEnum;

void LevelDescription::Parameter::Describe(engine::Fields& f) { f("Item1", Item1)("Item2", Item2); }
void LevelDescription::Describe(engine::Fields& f) { f("Id", Id)("Parameters", Parameters); }

void LevelLibrary::Initialise() {
    m_levelDescriptionDictionary.Clear();
    m_resources.ReadText(m_filename, [this](const std::string& text) {
        if (text.empty()) return;
        m_levelDescriptions = Select(foundation::Json::Deserialize<engine::List<LevelDescription>>(text));
        m_isLoaded = true;
    });
    for (std::size_t i = 0; i < m_levelDescriptions.size(); ++i) {
        const std::string& id = m_levelDescriptions[i].Id;
        if (!m_levelDescriptionDictionary.TryAdd(id, i)) {
            LogUtils::ErrorLog("Duplicate level Id in levelLibrary with Id '" + id + "'");
        }
    }
}

engine::Maybe<const LevelDescription> LevelLibrary::GetLevelDescription(const std::string& levelId) const {
    const std::size_t* const place = m_levelDescriptionDictionary.Find(levelId);
    return place ? &m_levelDescriptions[*place] : nullptr;
}

engine::Maybe<const LevelDescription> MainLevelLibrary::GetLevelDescription(int levelIndex) const {
    return levelIndex >= 1 && levelIndex <= GetLevelCount() ? &LevelDescriptions()[static_cast<std::size_t>(levelIndex) - 1] : nullptr;
}

const engine::List<LevelDifficultyEnum> EndOfContentLevels::k_defaultDifficultySequence = {Regular, Regular, Regular, Regular, Hard,
                                                                                           Regular, Regular, Regular, Regular, SuperHard};

EndOfContentLevels EndOfContentLevels::Checked() const {
    EndOfContentLevels checked = *this;
    if (MinLevel <= 0 || MinLevel >= MaxLevel) {
        LogUtils::WarningLog(
            "EndOfContentLevelLibraryParametersProvider payload has out of range values for min and max level:\nMin Level: " +
            std::to_string(MinLevel) + ", Max Level: " + std::to_string(MaxLevel) + "\nUsing default values");
        checked.MinLevel = EndOfContentLevels().MinLevel;
        checked.MaxLevel = EndOfContentLevels().MaxLevel;
    }
    if (DifficultySequence.empty()) {
        LogUtils::WarningLog(
            "EndOfContentLevelLibraryParametersProvider payload has empty or null difficulty sequence:\nUsing default sequence instead");
        checked.DifficultySequence = k_defaultDifficultySequence;
    }
    return checked;
}

// Chooses the levels that are repeated. If the studio's range has none, all levels are used, so that a player who has won all is
// never left without any.
engine::List<LevelDescription> EndOfContentLevelLibrary::Select(engine::List<LevelDescription> all) const {
    for (const auto& [first, last] : {std::pair(m_levels.MinLevel, m_levels.MaxLevel), std::pair(1, all.Count())}) {
        auto mixed = Mix(all, first, last);
        if (!mixed.empty()) return mixed;
        LogUtils::WarningLog("Levels " + std::to_string(first) + " to " + std::to_string(last) + " are too few for the end of content");
    }
    return all;
}

engine::List<LevelDescription> EndOfContentLevelLibrary::Mix(const engine::List<LevelDescription>& all, int first, int last) const {
    // Relief levels are drawn from the regular ones.
    const auto kindOf = [](LevelDifficultyEnum difficulty) { return difficulty == Relief ? Regular : difficulty; };
    engine::OrderedMap<LevelDifficultyEnum, std::deque<LevelDescription>> levels;
    for (int number = first; number <= std::min(last, all.Count()); ++number) {
        const LevelDescription& level = all[static_cast<std::size_t>(number) - 1];
        if (std::ranges::find(m_levels.BlacklistLevelIds, level.Id) != m_levels.BlacklistLevelIds.end()) continue;
        levels[number % 10 == 0 ? SuperHard : number % 5 == 0 ? Hard : Regular].push_back(level);
    }
    for (const LevelDifficultyEnum kind : {Regular, Hard, SuperHard}) foundation::ListUtils::SeededShuffle(levels[kind], m_seed);

    const auto needed = [&](LevelDifficultyEnum kind) {
        return static_cast<std::size_t>(
            std::ranges::count_if(m_levels.DifficultySequence, [&](LevelDifficultyEnum d) { return kindOf(d) == kind; }));
    };
    const auto suffices = [&](LevelDifficultyEnum kind) { return levels[kind].size() >= needed(kind); };
    engine::List<LevelDescription> selected;
    while (suffices(Hard) && suffices(SuperHard) && suffices(Regular)) {
        for (const LevelDifficultyEnum difficulty : m_levels.DifficultySequence) {
            auto& queue = levels[kindOf(difficulty)];
            selected.Add(std::move(queue.front()));
            queue.pop_front();
        }
    }
    return selected;
}

engine::Maybe<const LevelDescription> EndOfContentLevelLibrary::GetLevelDescription(int levelIndex) const {
    if (levelIndex < 1 || LevelDescriptions().empty()) return {};
    return &LevelDescriptions()[static_cast<std::size_t>(levelIndex - 1) % LevelDescriptions().size()];
}

std::string EndOfContentLevelLibrary::GetDebugLevelOrder() const {
    std::string text;
    int stage = 0;
    for (const LevelDescription& level : LevelDescriptions()) text += "Stage " + std::to_string(++stage) + ": " + level.Id + "\n";
    return text;
}

std::shared_ptr<const match3::LevelData> LevelDataProvider::Provide(const std::string& levelId) const {
    const auto suffix = m_gameConfigurationService
                            ? m_gameConfigurationService->TryGetValue(config::GameConfigurationStringEnum::LevelFilenameSuffix)
                            : std::nullopt;
    const auto variant = suffix ? Read(levelId + *suffix) : nullptr;
    return variant ? variant : Read(levelId);
}

std::shared_ptr<const match3::LevelData> LevelDataProvider::Read(const std::string& fileName) const {
    const auto moves = m_levelDataOverrideService ? m_levelDataOverrideService->TryGetOverrideDataForLevelID(fileName) : std::nullopt;
    std::shared_ptr<match3::LevelData> level;
    const auto read = [&](std::string text) {
        if (text.empty()) return;
        if (moves && !TryOverrideMoveCountInLevelJsonString(text, moves->NumMoves)) {
            LogUtils::WarningLog("Failed to override move count to " + std::to_string(moves->NumMoves) + " by patching json.");
        }
        level = std::make_shared<match3::LevelData>(match3::ReadLevel(text));
        level->AppendToUID(fileName + " #" + engine::ToUpper(foundation::HexText(foundation::Md5::Of(text))));
    };
    engine::Guarded("Level " + fileName, [&] { m_resources.ReadText("DATA/MATCH/LEVELS/" + fileName, read); });
    return level;
}

bool TryOverrideMoveCountInLevelJsonString(std::string& text, int moveCount) {
    static const RE2 s_numMoves(R"("NumMoves"\s*:\s*(\d+))");
    re2::StringPiece digits;
    if (!RE2::PartialMatch(text, s_numMoves, &digits)) {
        LogUtils::WarningLog("couldn't override move count to " + std::to_string(moveCount) +
                             " because original move count to replace could not be identified in json source");
        return false;
    }
    text.replace(static_cast<std::size_t>(digits.data() - text.data()), digits.size(), std::to_string(moveCount));
    return true;
}

}  // namespace match_scene
