#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>

#include "engine/base/ordered.h"
#include "engine/scene/scene_object.h"

namespace foundation {

// Everyday work on the places of scene objects.
class TransformUtils {
public:
    // The object's names from the root on: "/Root/Panel/Label".
    static std::string GetFullHierarchyPath(const engine::SceneObject& object);
    // How many children are switched on by themselves, whatever the parent is.
    static int ChildCountActiveSelves(const engine::SceneObject& object);

    // Copies another object's place within its parent, or resets it.
    static void CopyFrom(engine::SceneObject& destination, const engine::SceneObject& source);
    // Copies another object's place in the world, and its scale within its parent.
    static void CopyTransform(engine::SceneObject& destination, const engine::SceneObject& source);
    // Copies another widget's place in the world, its scale, pivot, anchored position and anchors, but not its size.
    static void CopyRect(engine::SceneObject& destination, const engine::SceneObject& source);
    static void ResetTransform(engine::SceneObject& object);
    static void ResetLocalRotationAndScale(engine::SceneObject& object);
    // Puts a widget where its anchors are, upright and in its own size.
    static void ResetUIRect(engine::SceneObject& widget);
    // Copies the places of everything below the source to what stands at the same index under the same name.
    static void CopyHierarchyTransformSettings(engine::SceneObject& destination, const engine::SceneObject& source);

    // Copies the place of one widget to another, which keeps its own size.
    static void CopyValues(engine::SceneObject& destination, const engine::SceneObject& source);

    // Gives the object that size in the world, whatever the parents' scale.
    static void SetGlobalScale(engine::SceneObject& object, const glm::vec3& scale);
    static void SetAnchoredPosition(engine::SceneObject& widget, glm::vec2 position);
    static void SetAnchors(engine::SceneObject& widget, glm::vec2 minimum, glm::vec2 maximum);

    // The distances of a widget's edges from its anchors, inwards; and its size beyond what the anchors span.
    static void SetLeft(engine::SceneObject& widget, float left);
    static void SetRight(engine::SceneObject& widget, float right);
    static void SetTop(engine::SceneObject& widget, float top);
    static void SetBottom(engine::SceneObject& widget, float bottom);
    static void SetWidth(engine::SceneObject& widget, float width);
    static void SetHeight(engine::SceneObject& widget, float height);
    static void SetSize(engine::SceneObject& widget, glm::vec2 size);

    // Destroys all children at once.
    static void DestroyChildren(engine::SceneObject& object);
};

class SceneObjectUtils {
public:
    // The components of the children themselves, in the children's order.
    template <class T>
    static engine::List<T*> GetComponentInImmediateChildren(const engine::SceneObject& source) {
        engine::List<T*> found;
        for (engine::SceneObject* child : source.Children()) {
            if (const auto component = child->Find<T>()) found.Add(component.Get());
        }
        return found;
    }

    // The first active object at the end of a path of names, "Panel/Label"; from the root on when it begins with "/".
    static engine::Maybe<engine::SceneObject> TryFindObject(const engine::Stage& stage, std::string_view path);
    // The first object of exactly this name, in the order of the tree.
    static engine::Maybe<engine::SceneObject> TryFindSceneObjectByName(const engine::Stage& stage, std::string_view name,
                                                                       bool includeInactive);

    // Runs the action on the object and everything below it, parents first.
    static void RecursivelyRunActionRunOnHierarchy(engine::SceneObject& object, const std::function<void(engine::SceneObject&)>& action);
    static void SetLayerRecursive(engine::SceneObject& object, int layer);
    // Keeps the whole tree in which the object stands when the scene goes.
    static void DontDestroyIncludingParents(engine::SceneObject& object);

    template <class T>
    static T& GetOrAddComponent(engine::SceneObject& object) {
        const engine::Maybe<T> present = object.Find<T>();
        return present ? *present : object.Add<T>();
    }
};

// Which parts of a place a snapshot gives back.
enum class HierarchyApplyConditions { Scale = 1, Position = 2, Rotation = 4 };
constexpr HierarchyApplyConditions operator|(HierarchyApplyConditions a, HierarchyApplyConditions b) {
    return static_cast<HierarchyApplyConditions>(static_cast<int>(a) | static_cast<int>(b));
}

struct TransformHierarchyNode {
    glm::vec3 localScale{0};
    glm::vec3 localPosition{0};
    glm::vec3 localEulerAngles{0};

    TransformHierarchyNode() = default;
    explicit TransformHierarchyNode(const engine::SceneObject& object);

    void Apply(HierarchyApplyConditions conditions, engine::SceneObject& object) const;
    void Describe(engine::Fields& f);
};

// A snapshot of the places in a tree of objects, by their paths of names from the root: "Root/Panel/Label".
class TransformHierarchy : public engine::OrderedMap<std::string, TransformHierarchyNode> {
public:
    // Puts the objects below the root back into their places. The root itself stays as it is.
    void Apply(HierarchyApplyConditions conditions, engine::SceneObject& root) const { Apply(conditions, root, root.Name()); }

private:
    void Apply(HierarchyApplyConditions conditions, engine::SceneObject& parent, const std::string& parentPath) const;
};

}  // namespace foundation
