#pragma once

#include <cstddef>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"

namespace engine {

class DataType;
struct TypeEntry;

// The original that copies are made of. It never becomes active. Only members that the data set are copied; the others
// have their class's defaults anyway.
class Template::Content {
public:
    struct Field {
        std::ptrdiff_t offset;  // within the component
        const DataType* type;
    };
    struct Part {
        const TypeEntry* type = nullptr;
        std::vector<Field> fields;
        bool hasReferences = false;  // to objects of the template
    };

    // Tells how to copy each component. A template that has taken a component from another template unchanged shares its record.
    using Parts = std::unordered_map<const Component*, std::shared_ptr<Part>>;

    Content(std::unique_ptr<SceneObject> root, const Parts& parts);

    // The copies of all objects, parents before children. The first one is the root; it belongs to the caller.
    std::vector<SceneObject*> Copy(Stage& stage) const;

    // The original itself, for a tree that is needed once; no more copies can be made.
    std::unique_ptr<SceneObject> TakeRoot() { return std::move(m_root); }

    struct Node {
        const SceneObject* original;
        std::size_t parent;
        std::vector<std::shared_ptr<Part>> parts;  // one for each of the object's components
    };
    const std::vector<Node>& Nodes() const { return m_nodes; }

private:
    class Copies;

    void Add(const SceneObject& object, std::size_t parent, const Parts& parts);
    void CopyComponents(const Node& node, SceneObject& copy) const;

    std::unique_ptr<SceneObject> m_root;
    std::vector<Node> m_nodes;  // parents before children
    // the node of each object and component, and the component's index in it; -1 for the object itself
    std::unordered_map<const Living*, std::pair<std::size_t, int>> m_places;
};

}  // namespace engine
