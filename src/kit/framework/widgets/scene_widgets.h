#pragma once

#include <memory>
#include <string>

#include "engine/base/colour.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/ui/event_list.h"

namespace engine {
class Renderer;
class SceneObject;
}  // namespace engine

namespace framework {

class PrerequisiteCollectionSO;
class PrerequisitePackage;

// An object that is there exactly while its conditions are met, or exactly while they are not.
struct ConditionalUI {
    void Refresh(const PrerequisitePackage& prerequisitesPackage);
    void Describe(engine::Fields& f);

    engine::Ref<engine::SceneObject> target;
    bool targetState = true;
    engine::Shared<PrerequisiteCollectionSO> prerequisites;
};

// Holds events by name, which the clips of its object call.
class NamedEventAnimationTrigger : public engine::Component {
public:
    void TriggerEventWithName(const std::string& name);

    // The event of that name, to which listeners can be added; none for an unknown name.
    engine::Maybe<engine::EventList> TryGetEvent(std::string_view name) { return m_events.Find(name); }
    void SetEvent(std::string_view name, engine::EventList event) { m_events.Set(name, std::move(event)); }

    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<std::string, engine::EventList> m_events;
};

// One colour for the materials of several renderers, and so for all who share them. Clips may change it.
class RendererColourGroup : public engine::Component {
public:
    const engine::Colour& Color() const { return m_color; }
    // Sets the colour. A difference that nobody can see changes nothing.
    void SetColor(const engine::Colour& color);
    void Apply();

    void Describe(engine::Fields& f) override;

protected:
    void OnFieldsAnimated() override { Apply(); }

private:
    engine::Colour m_color;
    engine::List<engine::Ref<engine::Renderer>> m_renderers;
};

// Wakes objects while the scene starts, so that they are made when they are first shown.
class InitialisationPreloader : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    engine::List<engine::Ref<engine::SceneObject>> m_objects;
};

}  // namespace framework
