/*
 * Keeps a list of components for each exact class, so a search tests one component of a class
 * instead of all. Each component remembers its place in its list, which makes removal quick but
 * mixes up the order; SortByTree restores it for the results.
 */
#include "engine/scene/component_index.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

namespace engine {

void ComponentIndex::Add(Component& component) {
    Equals& equals = m_classes[&typeid(component)];
    component.m_indexPlace = equals.size();
    equals.push_back(&component);
}

void ComponentIndex::Remove(Component& component) {
    // Needs the same class as in Add, so it must run before the component's destructor begins,
    // when typeid would change.
    Equals& equals = m_classes.at(&typeid(component));
    // The last component fills the gap: removing place 1 of 4 moves the one at place 3 there.
    equals.back()->m_indexPlace = component.m_indexPlace;
    equals[component.m_indexPlace] = equals.back();
    equals.pop_back();
}

std::optional<std::vector<Component*>> ComponentIndex::SortByTree(const std::vector<const Equals*>& classes) {
    constexpr std::size_t k_few = 300;
    std::vector<Component*> components;
    for (const Equals* equals : classes) {
        if (components.size() + equals->size() > k_few) return {};
        components.insert(components.end(), equals->begin(), equals->end());
    }
    if (components.size() < 2) return components;

    struct Place {
        std::vector<int> path;  // each object's place among its siblings, from the root on, and the component's on its object
        Component* component;
    };
    std::vector<Place> places;
    for (Component* component : components) {
        const auto& neighbours = component->Object().Components();
        const auto own = std::ranges::find(neighbours, component, &std::unique_ptr<Component>::get);
        // negative, so that an object's components come before its children
        std::vector<int> path{static_cast<int>(own - neighbours.end())};
        // Climbs to the root, hence the reversal below. The last component of the root's child 2
        // gets {0, 2, -1} if the root's index is 0.
        for (const SceneObject* object = &component->Object(); object; object = object->Parent().Get())
            path.push_back(object->SiblingIndex());
        std::ranges::reverse(path);
        places.push_back({std::move(path), component});
    }
    std::ranges::sort(places, {}, &Place::path);
    std::ranges::transform(places, components.begin(), &Place::component);
    return components;
}

}  // namespace engine
