/*
 * Turns one JSON object of an event's content into a component of the kind that its type names.
 * The object is read twice: first for the type alone, which picks a function from the factory's
 * table, and then whole, into the empty component that this function makes. The caller gets a
 * component that has passed IsValid, or a DataError that carries the event's id and the data.
 */
#include "services/events/content/event_component.h"

#include "engine/data/fields.h"
#include "kit/foundation/json.h"
#include "services/events/content/component_models.h"
#include "services/events/event_log.h"

namespace events {

namespace {

// Describes the type alone, as the shape of the rest isn't known until the kind is.
struct ComponentTypeModel {
    std::string type;

    void Describe(engine::Fields& f) { f("type", type, engine::FieldStyle::Required); }
};

std::string DeserialiseComponentType(const std::string& eventId, const engine::Value& data) {
    std::string cause;
    try {
        const std::string type = foundation::Json::Deserialize<ComponentTypeModel>(data).type;
        // An empty type that parses without an error is caught here and reaches the throw below
        // with no cause, while a parser's error is put in front of that message.
        if (!type.empty()) return type;
    } catch (const engine::DataError& error) {
        cause = fmt::format("[EventService] Deserialisation of the component view failed! Malformed data! Error: '{}', Data: '{} ",
                            error.what(), engine::WriteJson(data));
    }
    throw engine::DataError(
        fmt::format("{}[EventService] Impossible to determine the data of a component of the event '{}'. Component data: '{}'", cause,
                    eventId, engine::WriteJson(data)));
}

}  // namespace

void EventComponent::Describe(engine::Fields& f) {
    f("type", type, engine::FieldStyle::Required)("rel", rel, engine::FieldStyle::Required);
}

// Clearing also drops what the game has registered, so its views must be registered again after a
// call.
void ComponentFactory::Reset() {
    m_componentsTypes.Clear();
    Register<ComponentCollectableItemsModel>();
    Register<ComponentCriterionModel>();
    Register<ComponentDistributionsModel>();
    Register<ComponentGameTasksModel>();
    Register<ComponentGoalsModel>();
    Register<ComponentItemDistributionsModel>();
    Register<ComponentItemGroupsModel>();
    Register<ComponentLevelCriteriaGroupsModel>();
    Register<ComponentLevelCriterionModel>();
    Register<ComponentLevelGroupsModel>();
    Register<ComponentRewardsModel>();
    Register<ComponentTiersModel>();
}

void ComponentFactory::Register(const std::string& typeAndVersion, Create create) {
    // The first registration of a key stays; a second one is logged and dropped.
    if (m_componentsTypes.TryAdd(typeAndVersion, create)) return;
    EventLog().ErrorFormat("[EventService] Component with type/version '{}' is already registered", typeAndVersion);
}

std::shared_ptr<EventComponent> ComponentFactory::TryCreateEmpty(std::string_view typeAndVersion) const {
    const Create* const create = m_componentsTypes.Find(typeAndVersion);
    return create ? (*create)() : nullptr;
}

std::shared_ptr<const EventComponent> ComponentFactory::CreateComponent(const std::string& eventId, const engine::Value& data) const {
    const std::string key = DeserialiseComponentType(eventId, data);
    // A lambda, so that the JSON is written out only when something has failed.
    const auto where = [&] { return fmt::format("'{}' for event '{}'. Component data: '{}'", key, eventId, engine::WriteJson(data)); };
    const std::shared_ptr<EventComponent> component = TryCreateEmpty(key);
    if (!component) throw engine::DataError("[EventService] Impossible to retrieve the factory method for the component " + where());
    try {
        foundation::Json::Populate(data, *component);
    } catch (const engine::DataError& error) {
        throw engine::DataError(
            fmt::format("[EventService] Data validation of the component failed! Malformed data! Error: '{}', Data: '{} "
                        "[EventService] Impossible to create the component {}",
                        error.what(), engine::WriteJson(data), where()));
    }
    // Fails for an empty rel, and for a kind registered under a key other than its own: with "a/1"
    // registered for a kind whose typeAndVersion is "a/2", the data says "a/1" and the two differ.
    if (component->IsValid()) return component;
    throw engine::DataError(
        fmt::format("[EventService] Impossible to validate the component for type '{}'. The expected type and version is '{}' - Event "
                    "'{}'. Component data: '{}'",
                    key, component->GetTypeAndVersion(), eventId, engine::WriteJson(data)));
}

}  // namespace events
