#pragma once

#include <optional>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/base/list.h"
#include "engine/scene/component.h"

namespace engine {

// The components of the stage's tree by their class. A tree has many thousands, and most searches mean one or two of them.
class ComponentIndex {
public:
    void Add(Component& component);
    void Remove(Component& component);

    // All components that are a T, in the order of the tree; nothing when they are so many that to search the tree is quicker.
    template <class T>
    std::optional<List<T*>> FindFew() const;

private:
    using Equals = std::vector<Component*>;  // all components of one class

    static std::optional<std::vector<Component*>> SortByTree(const std::vector<const Equals*>& classes);

    std::unordered_map<const std::type_info*, Equals> m_classes;
};

template <class T>
std::optional<List<T*>> ComponentIndex::FindFew() const {
    std::vector<const Equals*> fitting;
    for (const auto& [type, components] : m_classes) {
        if (!components.empty() && ComponentAs<T>(*components.front())) fitting.push_back(&components);
    }
    const auto sorted = SortByTree(fitting);
    if (!sorted) return {};
    List<T*> few;
    for (Component* component : *sorted) few.push_back(ComponentAs<T>(*component));
    return few;
}

}  // namespace engine
