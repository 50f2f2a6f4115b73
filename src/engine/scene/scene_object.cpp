/*
 * Keeps the scene's tree together with two things derived from it: which objects are active, and
 * where they stand. Link and Unlink are the steps by which an object enters or leaves a list of
 * siblings, and they keep the stage's component index and tree version in line. UpdateActive then
 * passes the new state down and hands the affected components to the schedule, which runs their
 * handlers. Changes of place merely mark the object and all below as moved; Place does the
 * calculation when a getter needs the result, parents first.
 */
#include "engine/scene/scene_object.h"

#include <cmath>

#include "engine/base/geometry.h"
#include "engine/base/log.h"
#include "engine/base/rotation.h"
#include "engine/data/members.h"
#include "engine/data/type_registry.h"
#include "engine/scene/schedule.h"

namespace engine {

SceneObject::SceneObject(Stage& stage, std::string name) : m_stage(stage), m_name(std::move(name)) {}

SceneObject::~SceneObject() {
    // Runs before the members are destroyed, so the components of the children go before those of
    // this object.
    for (SceneObject* child : m_children) delete child;
}

std::string SceneObject::PathText() const { return m_parent ? m_parent->PathText() + "/" + m_name : m_name; }

void SceneObject::SetActive(bool active) {
    m_isActive = active;
    UpdateActive();
}

void SceneObject::UpdateActive() {
    std::vector<Component*> changed;
    // The flags of the whole subtree are settled before any handler runs, so a handler sees a
    // consistent tree. All collected components changed in the same direction, which is why the
    // flag of this object can choose the call below.
    UpdateActive(changed);
    if (changed.empty()) return;
    ++m_stage.m_treeVersion;
    if (m_isActiveInHierarchy) {
        m_stage.m_schedule->SwitchOn(changed);
    } else {
        m_stage.m_schedule->SwitchOff(changed);
    }
}

void SceneObject::UpdateActive(std::vector<Component*>& changed) {
    const bool isActive = m_isActive && m_isInTree && (!m_parent || m_parent->m_isActiveInHierarchy);
    // Objects below depend on this one only through this flag, so when it stays the same nothing
    // below can change. A child that is switched off itself stops the walk in this way when its
    // parent is switched on.
    if (isActive == m_isActiveInHierarchy) return;
    m_isActiveInHierarchy = isActive;
    for (const auto& component : m_components) changed.push_back(component.get());
    for (SceneObject* child : m_children) child->UpdateActive(changed);
}

void SceneObject::ListComponents(std::vector<Component*>& components) const {
    for (const auto& component : m_components) components.push_back(component.get());
    for (const SceneObject* child : m_children) child->ListComponents(components);
}

List<SceneObject*>& SceneObject::Siblings() const { return m_parent ? m_parent->m_children : m_stage.m_roots; }

void SceneObject::Link(SceneObject* parent) {
    ++m_stage.m_treeVersion;
    // Must be set before Siblings is called, which picks the list by the parent.
    m_parent = parent;
    m_isInTree = true;
    List<SceneObject*>& siblings = Siblings();
    auto place = siblings.end();
    // Kept roots stand before all others. With two kept roots and one of the scene, another kept
    // root is inserted at index 2.
    if (!parent && m_isKept) place = std::find_if(siblings.begin(), siblings.end(), [](SceneObject* root) { return !root->m_isKept; });
    siblings.insert(place, this);
    MarkMoved();
    // A tree that hangs below a removed object or a template's root stays out of the index.
    if (!IsOnStage()) return;
    std::vector<Component*> components;
    ListComponents(components);
    for (Component* component : components) m_stage.m_index.Add(*component);
}

void SceneObject::Unlink() {
    ++m_stage.m_treeVersion;
    // Must come before m_isInTree is cleared, or IsOnStage would be false and the components would
    // stay in the index. m_parent is left as it is, so PathText and the world matrix still go
    // through the old parent.
    if (IsOnStage()) {
        std::vector<Component*> components;
        ListComponents(components);
        for (Component* component : components) m_stage.m_index.Remove(*component);
    }
    Siblings().Remove(this);
    m_isInTree = false;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (parent == m_parent) return;
    if (!m_isInTree) throw Error(PathText() + " has been destroyed");
    // IsWithin is also true for the object itself. A loop in the tree would make the recursive
    // walks endless.
    if (parent && parent->IsWithin(*this)) throw Error(PathText() + " can't go below itself");
    // World values are read while the old parent still applies; after Link they would be worked
    // out from the new one.
    const glm::vec3 position = Position();
    const glm::quat rotation = Rotation();
    const auto worldScale = [](const SceneObject& object) {
        const glm::mat4& m = object.WorldMatrix();
        return glm::vec3(glm::length(m[0]), glm::length(m[1]), glm::length(m[2]));
    };
    const glm::vec3 size = worldScale(*this);

    Unlink();
    // An object that gets a parent, or leaves one to become a root, counts as part of the scene.
    // KeepAcrossLoads therefore sets the flag after its call of this method.
    m_isKept = false;
    Link(parent);
    if (keep == Keep::World) {
        // Column lengths have no sign, so the sign is taken from the old local scale: a size of 6
        // below a parent of scale 3 gives 2, or -2 if the local scale was negative. A parent scale
        // of 0 gives no finite result, and that axis keeps its local scale.
        const glm::vec3 scale = size / (parent ? worldScale(*parent) : glm::vec3(1));
        for (int axis = 0; axis < 3; ++axis) {
            if (std::isfinite(scale[axis])) m_localScale[axis] = std::copysign(scale[axis], m_localScale[axis]);
        }
        SetRotation(rotation);
        SetPosition(position);
    }
    // Comes last, so that handlers find the object at its final place.
    UpdateActive();
}

int SceneObject::SiblingIndex() const { return Siblings().IndexOf(const_cast<SceneObject*>(this)); }

void SceneObject::SetSiblingIndex(int index) {
    ++m_stage.m_treeVersion;
    List<SceneObject*>& siblings = Siblings();
    if (!siblings.Remove(this)) return;
    // The index counts places after the object has been taken out: moving A to 2 in A B C D gives
    // B C A D. Indices beyond either end are clamped to it.
    siblings.insert(siblings.begin() + std::clamp(index, 0, siblings.Count()), this);
}

Maybe<SceneObject> SceneObject::FindChild(std::string_view path) const {
    const auto slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (SceneObject* child : m_children) {
        if (child->m_name != name) continue;
        if (slash == path.npos) return child;
        // If the rest of the path is not found here, the search goes on with the next child of the
        // same name, so "Panel/Title" works even when only the second Panel has a Title.
        if (auto found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return {};
}

bool SceneObject::IsWithin(const SceneObject& ancestor) const {
    for (const SceneObject* object = this; object; object = object->m_parent) {
        if (object == &ancestor) return true;
    }
    return false;
}

void SceneObject::AddComponent(std::unique_ptr<Component> component) {
    ++m_stage.m_treeVersion;
    component->m_object = this;
    if (IsOnStage()) m_stage.m_index.Add(*component);
    std::vector<Component*> added{component.get()};
    // The object owns the component before SwitchOn runs its handlers, so they can already find
    // it. On an inactive object the handlers wait until UpdateActive switches it on.
    m_components.push_back(std::move(component));
    if (m_isActiveInHierarchy) m_stage.m_schedule->SwitchOn(added);
}

Maybe<Component> SceneObject::FindByTypeName(std::string_view type) const {
    for (const auto& owned : m_components) {
        Component& component = *owned;
        // typeid gives the component's actual class, so the name of a base class does not match.
        const TypeEntry* entry = TypeRegistry::Find(typeid(component));
        if (entry && (entry->shortName == type || entry->fullName == type)) return component;
    }
    return {};
}

bool SceneObject::Run(const OperationCall& call) const {
    for (std::size_t i = 0; i < m_components.size(); ++i) {
        Component& component = *m_components[i];
        const auto operation = FindOperation(component, call.name);
        if (!operation) continue;
        // The result is true even if the operation throws, and later components are not tried.
        Guarded(component, call.name, [&] { operation->Run(component, call); });
        return true;
    }
    return false;
}

void SceneObject::Destroy() { m_stage.m_doomed.push_back(*this); }

void SceneObject::DestroyNow() { m_stage.Remove({this}); }

const glm::vec3& SceneObject::LocalPosition() const {
    if (m_rect) Place();
    return m_localPosition;
}

void SceneObject::SetLocalPosition(const glm::vec3& position) {
    if (m_rect) {
        // Place derives x and y from the rectangle and would overwrite a new position, so the
        // difference goes into anchoredPosition. It needs the current position first: from x 60 to
        // 75 with an anchored x of 10 gives 25.
        Place();
        m_rect->anchoredPosition += glm::vec2(position - m_localPosition);
    }
    m_localPosition = position;
    MarkMoved();
}

void SceneObject::SetLocalRotation(const glm::quat& rotation) {
    m_localRotation = rotation;
    MarkMoved();
}

void SceneObject::SetLocalScale(const glm::vec3& scale) {
    m_localScale = scale;
    MarkMoved();
}

glm::vec3 SceneObject::LocalEuler() const { return DegreesOf(m_localRotation); }
void SceneObject::SetLocalEuler(const glm::vec3& degrees) { SetLocalRotation(RotationFromDegrees(degrees)); }

glm::vec3 SceneObject::Position() const { return glm::vec3(WorldMatrix()[3]); }

glm::quat SceneObject::Rotation() const { return m_parent ? m_parent->Rotation() * m_localRotation : m_localRotation; }

void SceneObject::SetPosition(const glm::vec3& position) {
    glm::vec3 local = m_parent ? m_parent->ToLocal(position) : position;
    for (int axis = 0; axis < 3; ++axis) {
        if (!std::isfinite(local[axis])) local[axis] = 0;  // the parent's scale is 0 along this axis
    }
    SetLocalPosition(local);
}

void SceneObject::SetRotation(const glm::quat& rotation) {
    // The conjugate of a unit quaternion is its inverse, so this takes the parent's rotation out.
    // Normalizing keeps rounding errors from adding up.
    SetLocalRotation(m_parent ? glm::normalize(glm::conjugate(m_parent->Rotation()) * rotation) : rotation);
}

glm::vec3 SceneObject::Euler() const { return DegreesOf(Rotation()); }
void SceneObject::SetEuler(const glm::vec3& degrees) { SetRotation(RotationFromDegrees(degrees)); }

void SceneObject::LookAlong(const glm::vec3& forward, const glm::vec3& up) {
    if (glm::length(forward) > 0) SetRotation(LookRotation(forward, up));
}

const glm::mat4& SceneObject::WorldMatrix() const {
    Place();
    return m_worldMatrix;
}

glm::vec3 SceneObject::ToLocal(const glm::vec3& worldPoint) const {
    // Undoes the steps of Place from the root down: position, then rotation, then scale. With
    // position 10, no rotation and scale 2, a point at 14 becomes 2. A scale of 0 gives values
    // that are not finite, which SetPosition replaces.
    const glm::vec3 point = m_parent ? m_parent->ToLocal(worldPoint) : worldPoint;
    return glm::conjugate(m_localRotation) * (point - LocalPosition()) / m_localScale;
}

const RectPlacement& SceneObject::Placement() const {
    if (!m_rect) throw Error(PathText() + " has no rectangle");
    return *m_rect;
}

void SceneObject::SetPlacement(const RectPlacement& placement) {
    if (m_rect == placement) return;
    m_rect = placement;
    MarkMoved();
}

Rect SceneObject::LocalRect() const {
    if (!m_rect) return {};
    Place();
    // The pivot is the origin: a size of 200 by 100 with pivot (0.5, 0) reaches from (-100, 0) to
    // (100, 100).
    const glm::vec2 low = -m_rect->pivot * m_size;
    return {low, low + m_size};
}

void SceneObject::MarkMoved() const {
    // Everything below a moved object is marked already, because Place clears the mark of a parent
    // before that of its child. Clearing a child's mark alone would break this shortcut.
    if (m_isMoved) return;
    m_isMoved = true;
    for (const SceneObject* child : m_children) child->MarkMoved();
}

void SceneObject::Place() const {
    if (!m_isMoved) return;
    if (m_parent) m_parent->Place();
    if (m_rect) {
        const Rect around = m_parent ? m_parent->LocalRect() : Rect{};
        // The anchors take a share of the parent's size and sizeDelta is added: 0.25 to 0.75 of
        // 200 plus 10 gives 110.
        m_size = (m_rect->anchorMax - m_rect->anchorMin) * around.Size() + m_rect->sizeDelta;
        // The pivot chooses the point between the two anchors from which anchoredPosition is
        // measured. In a parent from -100 to 100, those anchors with pivot 0.5 give 0, so an
        // anchored x of 5 is the local x.
        const glm::vec2 anchor = around.min + around.Size() * glm::mix(m_rect->anchorMin, m_rect->anchorMax, m_rect->pivot);
        m_localPosition = glm::vec3(anchor + m_rect->anchoredPosition, m_localPosition.z);
    }
    const glm::mat3 rotation = glm::mat3_cast(m_localRotation);
    const glm::mat4 local(glm::vec4(rotation[0] * m_localScale.x, 0), glm::vec4(rotation[1] * m_localScale.y, 0),
                          glm::vec4(rotation[2] * m_localScale.z, 0), glm::vec4(m_localPosition, 1));
    // The parent's matrix can be read directly, as it was brought up to date above.
    m_worldMatrix = m_parent ? m_parent->m_worldMatrix * local : local;
    m_isMoved = false;
}

}  // namespace engine
