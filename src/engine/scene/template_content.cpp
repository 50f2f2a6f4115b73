#include "engine/scene/template_content.h"

#include "engine/data/data_type.h"
#include "engine/data/type_registry.h"

namespace engine {

class Template::Content::Copies : public IObjectMap {
public:
    Copies(const Content& content, const std::vector<SceneObject*>& objects) : m_content(content), m_objects(objects) {}

    Living* Map(Living* original) const override {
        const auto found = m_content.m_places.find(original);
        if (found == m_content.m_places.end()) return original;
        const auto [node, component] = found->second;
        if (component < 0) return m_objects[node];
        return m_objects[node]->Components()[static_cast<std::size_t>(component)].get();
    }

private:
    const Content& m_content;
    const std::vector<SceneObject*>& m_objects;
};

Template::Content::Content(std::unique_ptr<SceneObject> root, const Parts& parts) : m_root(std::move(root)) { Add(*m_root, 0, parts); }

void Template::Content::Add(const SceneObject& object, std::size_t parent, const Parts& parts) {
    const std::size_t place = m_nodes.size();
    Node& node = m_nodes.emplace_back(Node{&object, parent, {}});
    m_places[&object] = {place, -1};
    for (const auto& component : object.m_components) {
        m_places[component.get()] = {place, static_cast<int>(node.parts.size())};
        node.parts.push_back(parts.at(component.get()));
    }
    for (const SceneObject* child : object.m_children) Add(*child, place, parts);
}

std::vector<SceneObject*> Template::Content::Copy(Stage& stage) const {
    std::vector<SceneObject*> copies;
    copies.reserve(m_nodes.size());
    std::unique_ptr<SceneObject> root;
    for (const Node& node : m_nodes) {
        const SceneObject& original = *node.original;
        auto made = std::make_unique<SceneObject>(stage, original.m_name);
        SceneObject& copy = *made;
        copy.m_isActive = original.m_isActive;
        copy.m_layer = original.m_layer;
        copy.m_localPosition = original.m_localPosition;
        copy.m_localRotation = original.m_localRotation;
        copy.m_localScale = original.m_localScale;
        copy.m_rect = original.m_rect;
        copy.m_children.reserve(original.m_children.size());
        if (root) {
            made.release()->Link(copies[node.parent]);
        } else {
            root = std::move(made);
        }
        copies.push_back(&copy);
        CopyComponents(node, copy);
    }

    const Copies map(*this, copies);
    for (std::size_t i = 0; i < m_nodes.size(); ++i) {
        for (std::size_t j = 0; j < m_nodes[i].parts.size(); ++j) {
            const Part& part = *m_nodes[i].parts[j];
            if (!part.hasReferences) continue;
            char* component = reinterpret_cast<char*>(copies[i]->m_components[j].get());
            for (const Field& field : part.fields) field.type->MapObjects(component + field.offset, map);
        }
    }
    root.release();
    return copies;
}

void Template::Content::CopyComponents(const Node& node, SceneObject& copy) const {
    copy.m_components.reserve(node.parts.size());
    for (std::size_t i = 0; i < node.parts.size(); ++i) {
        const Part& part = *node.parts[i];
        const Component& original = *node.original->m_components[i];
        std::unique_ptr<Component> component(static_cast<Component*>(part.type->create().release()));
        component->m_object = &copy;
        component->m_isEnabled = original.m_isEnabled;
        char* to = reinterpret_cast<char*>(component.get());
        const char* from = reinterpret_cast<const char*>(&original);
        for (const Field& field : part.fields) field.type->Assign(to + field.offset, from + field.offset);
        copy.m_components.push_back(std::move(component));
    }
}

}  // namespace engine
