/*
 * Takes components through their life cycle and keeps the lists that each phase of a frame calls.
 * SwitchOn creates and enables, StartNew starts what has been enabled for the first time, and
 * SwitchOff and Destroy go the other way. Flags on the component record how far it has come, and
 * are set before the matching handler runs, so a handler may switch components itself.
 */
#include "engine/scene/schedule.h"

namespace engine {

void Stage::Schedule::SortByTurn(std::vector<Component*>& components) {
    constexpr std::int64_t k_turnsPerOrderNumber = std::int64_t{1} << 40;
    for (Component* component : components) {
        // A turn is given once and kept; 0 means none yet. The order number outweighs the count:
        // number 1 with count 5 gives 2^40 + 5, after those of number 0.
        if (component->m_turn == 0) component->m_turn = component->OrderNumber() * k_turnsPerOrderNumber + ++m_turns;
    }
    const auto isBefore = [](const Component* a, const Component* b) { return a->m_turn < b->m_turn; };
    if (!std::is_sorted(components.begin(), components.end(), isBefore)) std::sort(components.begin(), components.end(), isBefore);
}

void Stage::Schedule::SwitchOn(std::vector<Component*>& components) {
    SortByTurn(components);
    for (Component* component : components) {
        // An earlier handler may have switched the object off; the component is then created when
        // it is switched on again.
        if (component->m_isCreated || !component->Object().IsActiveInHierarchy()) continue;
        component->m_isCreated = true;
        Guarded(*component, "OnCreated", [&] { component->OnCreated(); });
    }
    for (Component* component : components) Enable(*component);
}

void Stage::Schedule::SwitchOff(std::vector<Component*>& components) {
    SortByTurn(components);
    for (Component* component : components) {
        if (component->Object().IsActiveInHierarchy()) continue;  // the object has been switched on again meanwhile
        Disable(*component);
        if (component->m_hostsRoutines) routines.StopAllOf(*component);
    }
}

void Stage::Schedule::Destroy(std::vector<Component*>& components) {
    SwitchOff(components);
    for (Component* component : components) {
        if (!component->m_isCreated) continue;
        // Also keeps Enable from switching the component on again.
        component->m_isCreated = false;
        Guarded(*component, "OnDestroyed", [&] { component->OnDestroyed(); });
    }
}

void Stage::Schedule::Enable(Component& component) {
    if (component.m_isRunning || !component.m_isCreated || !component.IsActiveAndEnabled()) return;
    component.m_isRunning = true;
    fixedUpdated.Add(component);
    updated.Add(component);
    lateUpdated.Add(component);
    appListeners.Add(component);
    if (!component.m_isStarted) m_new.push_back(&component);
    Guarded(component, "OnEnabled", [&] { component.OnEnabled(); });
}

void Stage::Schedule::Disable(Component& component) {
    if (!component.m_isRunning) return;
    component.m_isRunning = false;
    fixedUpdated.Remove(component);
    updated.Remove(component);
    lateUpdated.Remove(component);
    appListeners.Remove(component);
    if (!component.m_isStarted) {
        const auto place = std::ranges::find(m_new | std::views::reverse, &component);  // searched from the end, where it mostly is
        // The base of a reverse iterator lies one past its element, hence the extra step.
        if (place != m_new.rend()) m_new.erase(std::next(place).base());
    }
    Guarded(component, "OnDisabled", [&] { component.OnDisabled(); });
}

void Stage::Schedule::StartNew() {
    while (!m_new.empty()) {
        // Handlers may add to m_new, so a local list is walked. Disable can't take components out
        // of it, which the check of m_isRunning makes up for.
        std::vector<Component*> starting = std::move(m_new);
        m_new.clear();
        SortByTurn(starting);
        for (Component* component : starting) {
            if (!component->m_isRunning || component->m_isStarted) continue;
            component->m_isStarted = true;
            Guarded(*component, "OnStarted", [&] { component->OnStarted(); });
        }
    }
}

}  // namespace engine
