#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "rules/match_scene/levels/level_parameters.h"

namespace match3 {
class IEntityLibrary;
class IMatchGameEntityIntroductionLevelInfo;
class LevelData;
}  // namespace match3

namespace match_scene {

class LevelDataProvider;
class LevelLibrary;

// How serious a message is, from the least to the most.
enum class LevelValidationMessageTypeEnum { None, Comment, Warning, Error };

struct LevelValidationMessage {
    LevelValidationMessageTypeEnum Type;
    std::string Text;

    std::string ToString() const;  // "Error: …"
};

// What was found in one level.
struct LevelValidationResult {
    std::string LevelID;
    engine::List<LevelValidationMessage> Messages;

    void AddMessage(LevelValidationMessageTypeEnum type, std::string text) { Messages.Add({type, std::move(text)}); }
    LevelValidationMessageTypeEnum HighestMessageType() const;
    int GetMessageCountForType(LevelValidationMessageTypeEnum type) const;
    std::string ToString() const;
    std::string GetMessageSummaryString() const;
};

// What was found in a whole library, in its order.
struct LevelLibraryValidationResult {
    engine::List<LevelValidationResult> Levels;

    LevelValidationMessageTypeEnum HighestMessageType() const;
    int GetMessageCountForType(LevelValidationMessageTypeEnum type) const;
    // Lists only levels that have messages.
    std::string ToString() const;
    // Counts the messages of each kind, in colours for the debug menu.
    std::string GetMessageSummaryString() const;
};

// One kind of check. It may tell a thing that holds for many levels only once, so it serves for one library.
class ILevelValidator {
public:
    virtual ~ILevelValidator() = default;
    virtual void ValidateLevel(int levelIndex, const match3::LevelData& data, LevelValidationResult& result) = 0;
};

// Every type of piece in a level must exist. A missing one is told for the first level that has it.
class EntitySpecificationValidator : public ILevelValidator {
public:
    EntitySpecificationValidator(const match3::IEntityLibrary& entityLibrary, LevelValidationMessageTypeEnum messageType)
        : m_entityLibrary(entityLibrary), m_messageType(messageType) {}
    void ValidateLevel(int levelIndex, const match3::LevelData& data, LevelValidationResult& result) override;

private:
    const match3::IEntityLibrary& m_entityLibrary;
    const LevelValidationMessageTypeEnum m_messageType;
    engine::OrderedSet<std::string> m_nonExistentEntities;
};

// No piece may come before the level that introduces it.
class EntityIntroductionLevelValidator : public ILevelValidator {
public:
    // With `None` as `unknownType`, pieces of unknown types are passed over without a message.
    EntityIntroductionLevelValidator(const match3::IMatchGameEntityIntroductionLevelInfo& introductionLevelInfo,
                                     LevelValidationMessageTypeEnum earlyType, LevelValidationMessageTypeEnum unknownType)
        : m_introductionLevelInfo(introductionLevelInfo), m_earlyType(earlyType), m_unknownType(unknownType) {}
    void ValidateLevel(int levelIndex, const match3::LevelData& data, LevelValidationResult& result) override;

private:
    void ReportUnknown(const std::string& entityType, bool hasEntry, LevelValidationResult& result);

    const match3::IMatchGameEntityIntroductionLevelInfo& m_introductionLevelInfo;
    const LevelValidationMessageTypeEnum m_earlyType;
    const LevelValidationMessageTypeEnum m_unknownType;
    engine::OrderedSet<std::string> m_unknownEntities;
};

// Looks through all levels before a release. One that can't be loaded is an error.
class LevelLibraryValidator {
public:
    explicit LevelLibraryValidator(const LevelDataProvider& levelDataProvider) : m_levelDataProvider(levelDataProvider) {}

    void AddLevelValidator(ILevelValidator& validator) { m_levelValidators.Add(&validator); }
    LevelLibraryValidationResult ValidateLibrary(const LevelLibrary& library);

private:
    const LevelDataProvider& m_levelDataProvider;
    engine::List<ILevelValidator*> m_levelValidators;
};

}  // namespace match_scene
