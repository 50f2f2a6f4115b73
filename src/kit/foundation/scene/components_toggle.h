#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"

namespace engine {
class Component;
class Fields;
}  // namespace engine

namespace foundation {

// Components that a view switches on and off together. It takes them to be off at first.
class ComponentsToggle {
public:
    void SetActive(bool state);

    void Describe(engine::Fields& f);

private:
    engine::List<engine::Ref<engine::Component>> m_components;
    bool m_currentState = false;
};

}  // namespace foundation
