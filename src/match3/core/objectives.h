#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "match3/core/entity_module.h"

namespace match3 {

// How something counts towards an objective: when it has flown to the counter, when its life ends, or when it appears.
enum class ObjectiveTypeEnum { Collect, Destroy, Create };

// What is to be collected, and how much. The context names the kind of piece, "Red" for example.
class IObjectiveData {
public:
    virtual ~IObjectiveData() = default;
    virtual const std::string& Context() const = 0;
    virtual int Quantity() const = 0;
    virtual int Priority() const = 0;  // the lowest is served first
    virtual bool OptionalObjective() const = 0;
    virtual bool EqualTo(const IObjectiveData& other) const = 0;
};

// Knows which contexts the game counts, and how.
class IObjectiveTypeRegister {
public:
    virtual ~IObjectiveTypeRegister() = default;
    virtual std::optional<ObjectiveTypeEnum> TryGetByContext(std::string_view context) const = 0;
};

// What an entity is worth, and the objective that it may carry itself.
class IEntityObjectiveModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    virtual const std::string& Context() const = 0;
    virtual int Value() const = 0;
    virtual Maybe<IObjectiveData> SubObjectiveData() const = 0;
    bool HasSubObjective() const { return static_cast<bool>(SubObjectiveData()); }
};

// The game's counters.
class IObjectiveListener {
public:
    virtual ~IObjectiveListener() = default;
    virtual void ObjectiveChanged(std::string_view objectiveContext, int remaining, bool initialising) = 0;
    virtual void ObjectiveCompletenessChanged(std::string_view objectiveContext, bool complete) = 0;
    // May be raised more than once.
    virtual void AllObjectivesCompleted() = 0;
    virtual void ObjectiveCollected(std::string_view objectiveContext) = 0;
    // The board point under the objective's counter, where collected pieces fly.
    virtual NumberVector2 GetPositionFor(const IObjectiveData& objective) = 0;
};

}  // namespace match3
