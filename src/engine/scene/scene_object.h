#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/rect.h"

namespace engine {

class Stage;
struct OperationCall;

// What an object keeps when it gets another parent.
enum class Keep { Local, World };

// A node of the scene's tree: a place in space or, for widgets, in its parent's rectangle, with components and
// children. Made by a Stage, which owns the roots; a parent owns its children.
class SceneObject final : public Living {
public:
    SceneObject(Stage& stage, std::string name);
    ~SceneObject() override;

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    // The names of all objects from the root to this one, for messages.
    std::string PathText() const;
    Stage& GetStage() const { return m_stage; }

    // Whether the object is switched on by itself; and together with all its parents.
    bool IsActive() const { return m_isActive; }
    bool IsActiveInHierarchy() const { return m_isActiveInHierarchy; }
    void SetActive(bool active);

    // The object's layer. Cameras draw chosen layers only.
    int Layer() const { return m_layer; }
    void SetLayer(int layer) { m_layer = layer; }

    // The tree. Children keep their order; it decides the order of look-ups and of drawing widgets.
    Maybe<SceneObject> Parent() const { return m_parent; }
    const List<SceneObject*>& Children() const { return m_children; }
    void SetParent(SceneObject* parent, Keep keep = Keep::World);
    // The object's place among the parent's children, or the roots.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    // Finds an object below by name or by a path of names, "Panel/Title"; the first one, inactive ones included.
    Maybe<SceneObject> FindChild(std::string_view path) const;
    bool IsWithin(const SceneObject& ancestor) const;

    // Components, by class or interface, in the order added. Searches go from the object down (or up), parents before
    // children, inactive ones included.
    template <class T>
    T& Add() {
        auto made = std::make_unique<T>();
        T& component = *made;
        AddComponent(std::move(made));
        return component;
    }
    void AddComponent(std::unique_ptr<Component> component);
    template <class T>
    Maybe<T> Find() const;
    template <class T>
    Maybe<T> FindInChildren() const;
    template <class T>
    Maybe<T> FindInParents() const;
    template <class T>
    List<T*> FindAll() const;
    template <class T>
    List<T*> FindAllInChildren() const;
    const std::vector<std::unique_ptr<Component>>& Components() const { return m_components; }
    // The component of a type, by the type's name in data.
    Maybe<Component> FindByTypeName(std::string_view type) const;
    // Runs the operation of the call's name on the first component that has it; false when none has. An error in it is
    // logged.
    bool Run(const OperationCall& call) const;

    // Takes the object out at the end of the frame; until then everything works. DestroyNow takes it out of the tree and runs its destroy
    // handlers inside the call; its memory stays readable until the end of the frame.
    void Destroy();
    void DestroyNow();

    // The place within the parent.
    const glm::vec3& LocalPosition() const;
    const glm::quat& LocalRotation() const { return m_localRotation; }
    const glm::vec3& LocalScale() const { return m_localScale; }
    void SetLocalPosition(const glm::vec3& position);
    void SetLocalRotation(const glm::quat& rotation);
    void SetLocalScale(const glm::vec3& scale);
    // The rotation in degrees round x, y and z, read back within 0 to 360.
    glm::vec3 LocalEuler() const;
    void SetLocalEuler(const glm::vec3& degrees);

    // The place in the world.
    glm::vec3 Position() const;
    glm::quat Rotation() const;
    void SetPosition(const glm::vec3& position);
    void SetRotation(const glm::quat& rotation);
    // The object's own scale times those of its parents.
    glm::vec3 WorldScale() const { return m_parent ? m_parent->WorldScale() * m_localScale : m_localScale; }
    glm::vec3 Euler() const;
    void SetEuler(const glm::vec3& degrees);
    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }
    glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
    void LookAlong(const glm::vec3& forward, const glm::vec3& up = {0, 1, 0});
    const glm::mat4& WorldMatrix() const;
    glm::vec3 ToWorld(const glm::vec3& localPoint) const { return glm::vec3(WorldMatrix() * glm::vec4(localPoint, 1)); }
    glm::vec3 ToLocal(const glm::vec3& worldPoint) const;

    // A widget's placement in its parent's rectangle, and its own one round the pivot; other objects have none.
    bool HasRect() const { return m_rect.has_value(); }
    const RectPlacement& Placement() const;
    void SetPlacement(const RectPlacement& placement);
    Rect LocalRect() const;

private:
    friend class Stage;
    friend class Template;

    // Adds the components of this object and all below, parents before children.
    void ListComponents(std::vector<Component*>& components) const;
    template <class T>
    void AddFound(List<T*>& all) const;

    List<SceneObject*>& Siblings() const;
    // Whether the object is part of the stage's tree, where searches find it.
    bool IsOnStage() const { return m_isInTree && (!m_parent || m_parent->IsOnStage()); }
    void Link(SceneObject* parent);
    void Unlink();
    // Works out anew whether this object and those below are active, and adds the components where that changed.
    void UpdateActive(std::vector<Component*>& changed);
    void UpdateActive();

    // The world matrix and, for widgets, position and size are worked out when asked for after a change. Whatever
    // stands below a moved object counts as moved too.
    void MarkMoved() const;
    void Place() const;

    Stage& m_stage;
    std::string m_name;
    SceneObject* m_parent = nullptr;
    List<SceneObject*> m_children;
    std::vector<std::unique_ptr<Component>> m_components;
    bool m_isActive = true;
    bool m_isActiveInHierarchy = false;
    bool m_isInTree = false;  // false for the root of a removed tree and of a template's
    bool m_isKept = false;    // whether the object stays when the scene changes
    int m_layer = 0;

    mutable glm::vec3 m_localPosition{0};
    glm::quat m_localRotation{1, 0, 0, 0};
    glm::vec3 m_localScale{1};
    std::optional<RectPlacement> m_rect;
    mutable glm::vec2 m_size{0};
    mutable glm::mat4 m_worldMatrix{1};
    mutable bool m_isMoved = true;
};

template <class T>
Maybe<T> SceneObject::Find() const {
    for (const auto& component : m_components) {
        if (T* const found = ComponentAs<T>(*component)) return found;
    }
    return {};
}

template <class T>
Maybe<T> SceneObject::FindInChildren() const {
    if (auto found = Find<T>()) return found;
    for (const SceneObject* child : m_children) {
        if (auto found = child->FindInChildren<T>()) return found;
    }
    return {};
}

template <class T>
Maybe<T> SceneObject::FindInParents() const {
    for (const SceneObject* object = this; object; object = object->m_parent) {
        if (auto found = object->Find<T>()) return found;
    }
    return {};
}

template <class T>
void SceneObject::AddFound(List<T*>& all) const {
    for (const auto& component : m_components) {
        if (T* const found = ComponentAs<T>(*component)) all.push_back(found);
    }
}

template <class T>
List<T*> SceneObject::FindAll() const {
    List<T*> all;
    AddFound(all);
    return all;
}

template <class T>
List<T*> SceneObject::FindAllInChildren() const {
    List<T*> all;
    const auto add = [&all](const auto& self, const SceneObject& object) -> void {
        object.AddFound(all);
        for (const SceneObject* child : object.m_children) self(self, *child);
    };
    add(add, *this);
    return all;
}

}  // namespace engine
