#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "engine/scene/component_index.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Engine;
class Template;

// The tree of all scene objects: those of the one loaded scene, and those kept across loads. It runs the phases of a
// frame over their components.
class Stage : public Living {
public:
    explicit Stage(Engine& engine);
    ~Stage() override;

    Engine& GetEngine() const { return m_engine; }

    SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    // Makes a copy of the template, which keeps the template's local place. Its components are created before this returns, unless it is
    // inactive.
    SceneObject& Create(const Template& original, SceneObject* parent = nullptr);
    // Makes a copy at a point of the world, without rotation.
    SceneObject& CreateAt(const Template& original, const glm::vec3& position, SceneObject* parent = nullptr);

    // Search all objects, kept ones first, inactive ones included, in the order of the tree.
    template <class T>
    Maybe<T> Find() const;
    template <class T>
    List<T*> FindAll() const;
    const List<SceneObject*>& Roots() const { return m_roots; }
    // A number that changes whenever objects or components came, went, moved in the tree or were switched.
    std::uint32_t TreeVersion() const { return m_treeVersion; }

    // Asks for a scene by the name of its template in "Scenes/". At the end of the frame all destroy handlers of the
    // old scene run before the first creation handler of the new one.
    void LoadScene(std::string name);
    const std::string& SceneName() const { return m_sceneName; }
    // Raised with the new scene's name, when its components have been created and started.
    Listeners<const std::string&>& SceneChanged() { return m_sceneChanged; }
    // Makes the object a root, if it is none, and lets it stay when the scene goes.
    void KeepAcrossLoads(SceneObject& object);

    // The phases of a frame, in this order; each calls the components by order number, then in the order created.
    void FixedUpdate();
    void Update();
    void StepRoutines();
    void LateUpdate();
    // Runs what waits for the end of a frame: routines, requested destructions, a requested scene change.
    void EndFrame();

    void NotifyPaused(bool paused);
    void NotifyFocused(bool focused);
    void NotifyQuit();
    // Destroys everything, what is kept across loads last.
    void End();

private:
    friend class Component;
    friend class SceneObject;
    class Schedule;

    // Makes a copy that is not in the tree yet.
    SceneObject& Copy(const Template& original);
    // Takes the objects out of the tree and runs all their destroy handlers.
    void Remove(const List<SceneObject*>& objects);
    void FreeRemoved();
    void ChangeScene();

    Engine& m_engine;
    List<SceneObject*> m_roots;
    ComponentIndex m_index;
    std::uint32_t m_treeVersion = 1;
    std::string m_sceneName;
    std::string m_requestedScene;
    Listeners<const std::string&> m_sceneChanged;
    std::vector<Ref<SceneObject>> m_doomed;
    std::vector<std::unique_ptr<SceneObject>> m_removed;  // readable until the end of the frame
    std::unique_ptr<Schedule> m_schedule;                 // knows in which order components are called in each phase of a frame
};

template <class T>
Maybe<T> Stage::Find() const {
    if (const auto few = m_index.FindFew<T>()) return few->empty() ? nullptr : few->front();
    for (const SceneObject* root : m_roots) {
        if (auto found = root->FindInChildren<T>()) return found;
    }
    return {};
}

template <class T>
List<T*> Stage::FindAll() const {
    if (auto few = m_index.FindFew<T>()) return std::move(*few);
    List<T*> all;
    for (const SceneObject* root : m_roots) {
        for (T* found : root->FindAllInChildren<T>()) all.push_back(found);
    }
    return all;
}

}  // namespace engine
