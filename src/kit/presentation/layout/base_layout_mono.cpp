/*
 * Gathers the children for the layouts and takes in new ones, leaving their placing to the derived
 * class's ForceUpdate.
 */
#include "kit/presentation/layout/base_layout_mono.h"

#include "engine/scene/scene_object.h"

namespace presentation {

void BaseLayoutMono::AddChild(engine::SceneObject& child) { child.SetParent(&Object(), engine::Keep::Local); }

engine::List<engine::SceneObject*> BaseLayoutMono::ActiveChildren() const {
    engine::List<engine::SceneObject*> children;
    for (engine::SceneObject* child : Object().Children()) {
        // Children of a hidden widget do not count as active here.
        if (child->IsActiveInHierarchy()) children.Add(child);
    }
    return children;
}

}  // namespace presentation
