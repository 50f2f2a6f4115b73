#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/data/described.h"
#include "engine/data/fields.h"
#include "engine/data/value.h"

namespace events {

// One object of an event's content: {"type": its kind and version, "rel": its key among those of its kind, "data": …}.
class EventComponent : public engine::Described {
public:
    std::string type;
    std::string rel;

    virtual std::string GetTypeAndVersion() const = 0;
    bool IsValid() const { return !rel.empty() && !type.empty() && type == GetTypeAndVersion(); }
    // Mistakes that the parser accepts, but with which the component can't work, such as an unknown comparator: "comparator: there
    // is …".
    virtual std::vector<std::string> FindSlips() const { return {}; }
    // Describes type and key. A kind calls this, and adds its data.
    void Describe(engine::Fields& f) override;
};

// Base of the kinds that state their typeAndVersion and hold their data.
template <class Kind, engine::FieldStyle k_dataStyle = engine::FieldStyle::Plain>
struct ComponentWithData : EventComponent {
    std::string GetTypeAndVersion() const override { return Kind::typeAndVersion; }
    void Describe(engine::Fields& f) override {
        EventComponent::Describe(f);
        f("data", static_cast<Kind&>(*this).data, k_dataStyle);
    }
};

// Knows the kinds of component by their keys: the framework's own, and the views of the game's events.
class ComponentFactory {
public:
    ComponentFactory() { Reset(); }

    // Leaves only the framework's own kinds.
    void Reset();
    template <std::derived_from<EventComponent> T>
    void Register(const std::string& typeAndVersion = T::typeAndVersion) {
        Register(typeAndVersion, []() -> std::shared_ptr<EventComponent> { return std::make_shared<T>(); });
    }
    bool IsRegistered(std::string_view typeAndVersion) const { return m_componentsTypes.Contains(typeAndVersion); }

    // An empty component of that kind; none for an unknown one.
    std::shared_ptr<EventComponent> TryCreateEmpty(std::string_view typeAndVersion) const;
    // Makes a component of the kind that the object names. Throws a DataError that tells all that is wrong with it.
    std::shared_ptr<const EventComponent> CreateComponent(const std::string& eventId, const engine::Value& data) const;

private:
    using Create = std::shared_ptr<EventComponent> (*)();
    void Register(const std::string& typeAndVersion, Create create);

    engine::OrderedMap<std::string, Create> m_componentsTypes;
};

}  // namespace events
