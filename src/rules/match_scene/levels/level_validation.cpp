#include "rules/match_scene/levels/level_validation.h"

#include <algorithm>
#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "match3/core/entities/entity_library.h"
#include "match3/core/levels/level_data.h"
#include "rules/match_scene/levels/level_library.h"

namespace match_scene {

using enum LevelValidationMessageTypeEnum;

namespace {

template <class Consumer>
void ForEachEntityType(const match3::LevelData& data, Consumer&& consumer) {
    for (const match3::GridData& grid : data.grids) {
        for (const match3::EntityData& entity : grid.entities) consumer(entity.EntityType());
    }
}

}  // namespace

std::string LevelValidationMessage::ToString() const { return engine::EnumName(Type) + ": " + Text; }

LevelValidationMessageTypeEnum LevelValidationResult::HighestMessageType() const {
    const auto highest = std::ranges::max_element(Messages, {}, &LevelValidationMessage::Type);
    return highest == Messages.end() ? None : highest->Type;
}

int LevelValidationResult::GetMessageCountForType(LevelValidationMessageTypeEnum type) const {
    return static_cast<int>(std::ranges::count(Messages, type, &LevelValidationMessage::Type));
}

std::string LevelValidationResult::ToString() const {
    std::string text = fmt::format("{}: {} messages ({}C {}W {}E)\n", LevelID, Messages.size(), GetMessageCountForType(Comment),
                                   GetMessageCountForType(Warning), GetMessageCountForType(Error));
    for (const LevelValidationMessage& message : Messages) text += message.ToString() + "\n";
    return text;
}

LevelValidationMessageTypeEnum LevelLibraryValidationResult::HighestMessageType() const {
    LevelValidationMessageTypeEnum highest = None;
    for (const LevelValidationResult& level : Levels) highest = std::max(highest, level.HighestMessageType());
    return highest;
}

int LevelLibraryValidationResult::GetMessageCountForType(LevelValidationMessageTypeEnum type) const {
    int count = 0;
    for (const LevelValidationResult& level : Levels) count += level.GetMessageCountForType(type);
    return count;
}

std::string LevelLibraryValidationResult::ToString() const {
    std::string text = "Level Library Validation Results\n";
    for (const LevelValidationResult& level : Levels) {
        if (!level.Messages.empty()) text += "[" + level.LevelID + ", " + level.ToString() + "]\n";
    }
    return text;
}

template <class Result>
static std::string SummaryOf(const Result& result) {
    std::vector<std::string> parts;
    const auto add = [&](LevelValidationMessageTypeEnum type, const char* form) {
        if (const int count = result.GetMessageCountForType(type)) parts.push_back(form + std::to_string(count));
    };
    add(Comment, "<color=#C0C0FF>?:");
    add(Warning, "<color=#C0C040>!:");
    add(Error, "<color=#C04040>X:");
    return engine::Join(parts, " ");
}

std::string LevelValidationResult::GetMessageSummaryString() const { return SummaryOf(*this); }
std::string LevelLibraryValidationResult::GetMessageSummaryString() const { return SummaryOf(*this); }

void EntitySpecificationValidator::ValidateLevel(int, const match3::LevelData& data, LevelValidationResult& result) {
    ForEachEntityType(data, [&](const std::string& type) {
        if (m_entityLibrary.TryGetSpecification(type) || !m_nonExistentEntities.Add(type)) return;
        result.AddMessage(m_messageType,
                          "This level contains entity type " + type + " for which no specification could be found in the entity library.");
    });
}

void EntityIntroductionLevelValidator::ValidateLevel(int levelIndex, const match3::LevelData& data, LevelValidationResult& result) {
    engine::OrderedSet<std::string> early;
    ForEachEntityType(data, [&](const std::string& type) {
        const std::optional<int> introduction = m_introductionLevelInfo.TryGetIntroductionLevelForEntity(type);
        if (introduction.value_or(0) == 0) {
            ReportUnknown(type, introduction.has_value(), result);
        } else if (levelIndex < *introduction && early.Add(type)) {
            result.AddMessage(m_earlyType, fmt::format("This level ({}) contains entity type {} which should not appear before level {}.",
                                                       levelIndex, type, *introduction));
        }
    });
}

void EntityIntroductionLevelValidator::ReportUnknown(const std::string& entityType, bool hasEntry, LevelValidationResult& result) {
    if (m_unknownType == None || !m_unknownEntities.Add(entityType)) return;
    result.AddMessage(m_unknownType,
                      "Entity type " + entityType +
                          (hasEntry ? " has introduction level 0 which may be the unaltered default value, meaning no "
                                      "introduction level has been set. For entities that are exempt from introduction level, "
                                      "please set an introduction level of -1 in the configuration to show this intention."
                                    : " does not have an entry in the introduction level configuration."));
}

// Checks that the level's distribution sets exist. Without them there is nothing to fill the board with.
static void CheckDistributionSets(const match3::LevelData& data, LevelValidationResult& result) {
    for (const match3::GridData& grid : data.grids) {
        for (const std::string& id : {grid.gridDistributionSet, grid.spawnerDistributionSet}) {
            if (!grid.FindDistributionSet(id)) result.AddMessage(Error, "There is no distribution set \"" + id + "\".");
        }
    }
}

LevelLibraryValidationResult LevelLibraryValidator::ValidateLibrary(const LevelLibrary& library) {
    LevelLibraryValidationResult result;
    int levelIndex = 0;
    for (const LevelDescription& description : library.LevelDescriptions()) {
        ++levelIndex;
        LevelValidationResult& level = result.Levels.emplace_back(LevelValidationResult{description.Id, {}});
        const auto data = m_levelDataProvider.Provide(description.Id);
        if (!data) {
            level.AddMessage(Error, "This level can't be loaded.");
            continue;
        }
        CheckDistributionSets(*data, level);
        for (ILevelValidator* validator : m_levelValidators) validator->ValidateLevel(levelIndex, *data, level);
    }
    return result;
}

}  // namespace match_scene
