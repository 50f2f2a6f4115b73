#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "match3/core/entities/entity_module.h"

namespace engine {
class Fields;
}

namespace match3 {

class EntityData;
struct ObjectiveSpecification;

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

// An objective of the level itself.
class ObjectiveData : public IObjectiveData {
public:
    ObjectiveData(std::string context, int quantity) : m_context(std::move(context)), m_quantity(quantity) {}

    const std::string& Context() const override { return m_context; }
    int Quantity() const override { return m_quantity; }
    int Priority() const override { return 0; }
    bool OptionalObjective() const override { return false; }
    bool EqualTo(const IObjectiveData& other) const override;

private:
    std::string m_context;
    int m_quantity;
};

// An objective that an entity brings along.
class PrioritisedObjectiveData : public IObjectiveData {
public:
    PrioritisedObjectiveData() = default;
    PrioritisedObjectiveData(std::string context, int quantity, int priority, bool optionalObjective)
        : m_context(std::move(context)), m_quantity(quantity), m_priority(priority), m_optionalObjective(optionalObjective) {}

    const std::string& Context() const override { return m_context; }
    int Quantity() const override { return m_quantity; }
    int Priority() const override { return m_priority; }
    // Whether the level can be won without this objective.
    bool OptionalObjective() const override { return m_optionalObjective; }
    void SetOptionalObjectiveState(bool optional) { m_optionalObjective = optional; }
    // Compares what is to be collected and how much. Whether an objective is optional doesn't count.
    bool EqualTo(const IObjectiveData& other) const override;

    void Describe(engine::Fields& f);

private:
    std::string m_context;
    int m_quantity = 0;
    int m_priority = 0;
    bool m_optionalObjective = false;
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
    IEntityObjectiveModule(IEntity& entity, const ObjectiveSpecification& specification, const EntityData* entityData);

    const std::string& Context() const;
    int Value() const;
    // Whether the entity's type may carry an objective; the level says which, if any.
    bool HasSubObjective() const;
    Maybe<IObjectiveData> SubObjectiveData() const { return m_subObjectiveData; }

private:
    const ObjectiveSpecification& m_specification;
    Maybe<IObjectiveData> m_subObjectiveData;
};
// Hears how the objectives change, as the game's counters do.
class IObjectiveListener {
public:
    virtual ~IObjectiveListener() = default;
    virtual void ObjectiveChanged(std::string_view objectiveContext, int remaining, bool initialising) = 0;
    virtual void ObjectiveCompletenessChanged(std::string_view objectiveContext, bool complete) = 0;
    // Called when the level is won; perhaps more than once.
    virtual void AllObjectivesCompleted() = 0;
    virtual void ObjectiveCollected(std::string_view objectiveContext) = 0;
    // Where the objective's counter stands in the scene: collected pieces fly there.
    virtual NumberVector2 GetPositionFor(const IObjectiveData& objective) = 0;
};

}  // namespace match3
