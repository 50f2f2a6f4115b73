/*
 * Compares objectives and gives an entity the objective that the level's data sets for it. The
 * entity module looks the property up, has it parsed and keeps the result as an object made
 * through the match.
 */
#include "match3/core/objectives/objectives.h"

#include "engine/data/fields.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/levels/level_data.h"

namespace match3 {

namespace {

// The cast makes objectives of different classes unequal: an ObjectiveData for 5 "Red" never
// equals a PrioritisedObjectiveData for 5 "Red", even at priority 0.
template <class T>
bool AreEqual(const T& a, const IObjectiveData& b) {
    return dynamic_cast<const T*>(&b) && a.Context() == b.Context() && a.Quantity() == b.Quantity() && a.Priority() == b.Priority();
}

// Levels hold the record itself or its text.
std::optional<PrioritisedObjectiveData> ReadSubObjective(const engine::Value& property) {
    try {
        const engine::Value value = property.IsText() ? engine::ParseJson(property.AsText()) : property;
        if (value.IsObject()) return foundation::Json::Deserialize<PrioritisedObjectiveData>(value);
    } catch (const engine::DataError& error) {
        foundation::LogUtils::WarningLog(fmt::format("The property \"Objective\" of an entity is no objective: {}", error.what()));
    }
    // Reached after a parse error, which is logged, and for a value that is no record, which is
    // not.
    return std::nullopt;
}

}  // namespace

bool ObjectiveData::EqualTo(const IObjectiveData& other) const { return AreEqual(*this, other); }
bool PrioritisedObjectiveData::EqualTo(const IObjectiveData& other) const { return AreEqual(*this, other); }

void PrioritisedObjectiveData::Describe(engine::Fields& f) { f("Context", m_context)("Quantity", m_quantity)("Priority", m_priority); }

IEntityObjectiveModule::IEntityObjectiveModule(IEntity& entity, const ObjectiveSpecification& specification, const EntityData* entityData)
    : EntityUpdatingModuleBase(entity), m_specification(specification) {
    const engine::Value* property = entityData && specification.hasSubObjective ? entityData->TryGetPropertyValue("Objective") : nullptr;
    std::optional<PrioritisedObjectiveData> objective = property ? ReadSubObjective(*property) : std::nullopt;
    if (!objective) return;
    // Describe leaves the optional flag out, so it can't come from the level's record. It is taken
    // from the specification and must be set before the object is moved.
    objective->SetOptionalObjectiveState(specification.isOptional);
    m_subObjectiveData = entity.Match().New<PrioritisedObjectiveData>(std::move(*objective));
}

const std::string& IEntityObjectiveModule::Context() const { return m_specification.context; }
int IEntityObjectiveModule::Value() const { return m_specification.value; }
bool IEntityObjectiveModule::HasSubObjective() const { return m_specification.hasSubObjective; }

}  // namespace match3
