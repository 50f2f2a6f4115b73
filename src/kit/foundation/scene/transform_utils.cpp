/*
 * Reads and writes where scene objects stand, finds them by name or path, and puts a tree back
 * into recorded places. The rectangle setters go through Place, which writes back a whole
 * placement, so fields that a setter doesn't touch keep their values. Functions that walk a tree
 * handle a parent before its children. Paths join names with "/"; those of GetFullHierarchyPath
 * begin with a slash, while those of TransformHierarchy begin with the root's name.
 */
#include "kit/foundation/scene/transform_utils.h"

#include "engine/data/fields.h"
#include "engine/scene/stage.h"

namespace foundation {

using engine::RectPlacement;
using engine::SceneObject;

namespace {

// The change works on a copy, and the widget sees nothing of it until SetPlacement.
template <class Change>
void Place(SceneObject& widget, Change change) {
    RectPlacement placement = widget.Placement();
    change(placement);
    widget.SetPlacement(placement);
}

}  // namespace

// Siblings of the same name have the same path, so a path needn't point to a single object.
std::string TransformUtils::GetFullHierarchyPath(const SceneObject& object) {
    const auto parent = object.Parent();
    return (parent ? GetFullHierarchyPath(*parent) : std::string()) + "/" + object.Name();
}

int TransformUtils::ChildCountActiveSelves(const SceneObject& object) {
    return static_cast<int>(std::ranges::count_if(object.Children(), &SceneObject::IsActive));
}

void TransformUtils::CopyFrom(SceneObject& destination, const SceneObject& source) {
    destination.SetLocalRotation(source.LocalRotation());
    destination.SetLocalScale(source.LocalScale());
    destination.SetLocalPosition(source.LocalPosition());
}

// Since the scale is the local one, the two can differ in world size when their parents are scaled
// differently.
void TransformUtils::CopyTransform(SceneObject& destination, const SceneObject& source) {
    destination.SetPosition(source.Position());
    destination.SetRotation(source.Rotation());
    destination.SetLocalScale(source.LocalScale());
}

void TransformUtils::CopyRect(SceneObject& destination, const SceneObject& source) {
    CopyTransform(destination, source);
    engine::RectPlacement placement = source.Placement();
    // The source's placement is taken whole, so the destination's size has to be put back before
    // it is written.
    placement.sizeDelta = destination.Placement().sizeDelta;
    destination.SetPlacement(placement);
}

void TransformUtils::ResetTransform(SceneObject& object) {
    object.SetLocalPosition(glm::vec3(0));
    ResetLocalRotationAndScale(object);
}

void TransformUtils::ResetLocalRotationAndScale(SceneObject& object) {
    object.SetLocalScale(glm::vec3(1));
    // The quaternion takes w first, so this is no rotation.
    object.SetLocalRotation(glm::quat(1, 0, 0, 0));
}

// The anchors and sizeDelta stay as they are.
void TransformUtils::ResetUIRect(SceneObject& widget) {
    SetAnchoredPosition(widget, {0, 0});
    ResetLocalRotationAndScale(widget);
}

void TransformUtils::CopyHierarchyTransformSettings(SceneObject& destination, const SceneObject& source) {
    // Surplus children on either side are left alone.
    const std::size_t pairs = std::min(destination.Children().size(), source.Children().size());
    for (std::size_t i = 0; i < pairs; ++i) {
        SceneObject& child = *destination.Children()[i];
        const SceneObject& original = *source.Children()[i];
        // A different name leaves out the whole branch: with A and B in the source and A and C in
        // the destination, only A and what matches below it are copied.
        if (child.Name() != original.Name()) continue;
        CopyFrom(child, original);
        CopyHierarchyTransformSettings(child, original);
    }
}

void TransformUtils::SetGlobalScale(SceneObject& object, const glm::vec3& scale) {
    // With a local scale of 1, the world matrix shows what the parents add. Its inverse then turns
    // the wanted scale into a local one: without rotation, a parent scale of 2 and a wanted 3 give
    // 1.5. No parent's scale may be zero, or there is no inverse.
    object.SetLocalScale(glm::vec3(1));
    object.SetLocalScale(glm::inverse(glm::mat3(object.WorldMatrix())) * scale);
}

void TransformUtils::SetAnchoredPosition(SceneObject& widget, glm::vec2 position) {
    Place(widget, [&](RectPlacement& placement) { placement.anchoredPosition = position; });
}

void TransformUtils::SetAnchors(SceneObject& widget, glm::vec2 minimum, glm::vec2 maximum) {
    Place(widget, [&](RectPlacement& placement) {
        placement.anchorMin = minimum;
        placement.anchorMax = maximum;
    });
}

// Unlike CopyRect, this leaves the rotation as it is.
void TransformUtils::CopyValues(SceneObject& destination, const SceneObject& source) {
    destination.SetPosition(source.Position());
    Place(destination, [&from = source.Placement()](RectPlacement& placement) {
        const glm::vec2 size = placement.sizeDelta;
        placement = from;
        placement.sizeDelta = size;
    });
    destination.SetLocalScale(source.LocalScale());
}

void TransformUtils::SetLeft(SceneObject& widget, float left) {
    // The other offsets are passed back as they were read, so that only this edge moves.
    Place(widget, [left](RectPlacement& placement) { placement.SetOffsets({left, placement.OffsetMin().y}, placement.OffsetMax()); });
}

void TransformUtils::SetRight(SceneObject& widget, float right) {
    // OffsetMax counts outwards and the parameter inwards, hence the minus: a right of 10 is
    // passed on as -10. SetTop does the same for y.
    Place(widget, [right](RectPlacement& placement) { placement.SetOffsets(placement.OffsetMin(), {-right, placement.OffsetMax().y}); });
}

void TransformUtils::SetTop(SceneObject& widget, float top) {
    Place(widget, [top](RectPlacement& placement) { placement.SetOffsets(placement.OffsetMin(), {placement.OffsetMax().x, -top}); });
}

void TransformUtils::SetBottom(SceneObject& widget, float bottom) {
    Place(widget, [bottom](RectPlacement& placement) { placement.SetOffsets({placement.OffsetMin().x, bottom}, placement.OffsetMax()); });
}

void TransformUtils::SetWidth(SceneObject& widget, float width) {
    // Where the anchors lie apart, their span comes on top: a span of 100 and a width of 20 make
    // the widget 120 wide.
    Place(widget, [width](RectPlacement& placement) { placement.sizeDelta.x = width; });
}

void TransformUtils::SetHeight(SceneObject& widget, float height) {
    Place(widget, [height](RectPlacement& placement) { placement.sizeDelta.y = height; });
}

void TransformUtils::SetSize(SceneObject& widget, glm::vec2 size) {
    Place(widget, [size](RectPlacement& placement) { placement.sizeDelta = size; });
}

// Looks up the first child anew each time, because the list shrinks. The loop ends only because
// DestroyNow takes the child out at once.
void TransformUtils::DestroyChildren(SceneObject& object) {
    while (!object.Children().empty()) object.Children().front()->DestroyNow();
}

namespace {

template <class Test>
engine::Maybe<SceneObject> FindObject(const engine::List<SceneObject*>& objects, bool includeInactive, const Test& test) {
    for (SceneObject* object : objects) {
        // Skips the whole branch, as nothing below an inactive object is active in the hierarchy.
        if (!includeInactive && !object->IsActiveInHierarchy()) continue;
        if (test(*object)) return object;
        if (const auto found = FindObject(object->Children(), includeInactive, test)) return found;
    }
    return {};
}

}  // namespace

engine::Maybe<SceneObject> SceneObjectUtils::TryFindObject(const engine::Stage& stage, std::string_view path) {
    return FindObject(stage.Roots(), false, [path](const SceneObject& object) {
        const std::string full = TransformUtils::GetFullHierarchyPath(object);
        // The slash put in front makes the match begin at a whole name: "Label" finds
        // "/Root/Label" but not "/Root/MyLabel".
        return path.starts_with('/') ? full == path : full.ends_with("/" + std::string(path));
    });
}

engine::Maybe<SceneObject> SceneObjectUtils::TryFindSceneObjectByName(const engine::Stage& stage, std::string_view name,
                                                                      bool includeInactive) {
    return FindObject(stage.Roots(), includeInactive, [name](const SceneObject& object) { return object.Name() == name; });
}

void SceneObjectUtils::RecursivelyRunActionRunOnHierarchy(SceneObject& object, const std::function<void(SceneObject&)>& action) {
    action(object);
    // The children are copied after the action has run on their parent, so those it added are
    // visited too, and later changes to the list don't disturb the loop. An action mustn't destroy
    // a sibling that is still to come.
    for (SceneObject* child : engine::List<SceneObject*>(object.Children())) RecursivelyRunActionRunOnHierarchy(*child, action);
}

void SceneObjectUtils::SetLayerRecursive(SceneObject& object, int layer) {
    RecursivelyRunActionRunOnHierarchy(object, [layer](SceneObject& each) { each.SetLayer(layer); });
}

void SceneObjectUtils::DontDestroyIncludingParents(SceneObject& object) {
    // Climbs to the root, because an object would go together with its parents.
    SceneObject* root = &object;
    while (root->Parent()) root = root->Parent().Get();
    object.GetStage().KeepAcrossLoads(*root);
}

TransformHierarchyNode::TransformHierarchyNode(const SceneObject& object)
    : localScale(object.LocalScale()), localPosition(object.LocalPosition()), localEulerAngles(object.LocalEuler()) {}

void TransformHierarchyNode::Apply(HierarchyApplyConditions conditions, SceneObject& object) const {
    // Each condition is one bit: Scale and Rotation make 5, and 5 & 2 is 0, so the position stays.
    const auto has = [conditions](HierarchyApplyConditions one) { return (static_cast<int>(conditions) & static_cast<int>(one)) != 0; };
    if (has(HierarchyApplyConditions::Position)) object.SetLocalPosition(localPosition);
    if (has(HierarchyApplyConditions::Scale)) object.SetLocalScale(localScale);
    if (has(HierarchyApplyConditions::Rotation)) object.SetLocalEuler(localEulerAngles);
}

void TransformHierarchyNode::Describe(engine::Fields& f) {
    f("LocalScale", localScale)("LocalPosition", localPosition)("LocalEulerAngles", localEulerAngles);
}

// An object without an entry keeps its place, but its children are still looked up. The root's
// name is part of each path, so entries recorded under another root name aren't found.
void TransformHierarchy::Apply(HierarchyApplyConditions conditions, SceneObject& parent, const std::string& parentPath) const {
    for (SceneObject* child : parent.Children()) {
        const std::string path = parentPath + "/" + child->Name();
        if (const TransformHierarchyNode* node = Find(path)) node->Apply(conditions, *child);
        Apply(conditions, *child, path);
    }
}

}  // namespace foundation
