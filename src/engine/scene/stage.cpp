/*
 * Owns the roots of the scene's tree and takes it through each frame. Objects enter by being
 * linked and then made active, and leave through Remove, which runs their destroy handlers and
 * holds their memory until FreeRemoved. The phase methods start new components before they call
 * the handlers, so OnStarted comes before a component's first update. Destroying doomed objects
 * and changing the scene wait for EndFrame, when the update phases are not walking their lists.
 */
#include "engine/scene/stage.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/schedule.h"
#include "engine/scene/template_content.h"

namespace engine {

Stage::Stage(Engine& engine) : m_engine(engine), m_schedule(std::make_unique<Schedule>(engine.Time())) {}

Stage::~Stage() { End(); }

void Stage::End() {
    List<SceneObject*> scene, kept;
    // Sorted into separate lists because Remove changes m_roots. Kept objects go last, so the
    // destroy handlers of the scene can still reach them.
    for (SceneObject* root : m_roots) (root->m_isKept ? kept : scene).push_back(root);
    Remove(scene);
    Remove(kept);
    Remove(List<SceneObject*>(m_roots));  // objects that destroy handlers have made meanwhile
    FreeRemoved();
}

SceneObject& Stage::Create(std::string name, SceneObject* parent) {
    SceneObject& made = *new SceneObject(*this, std::move(name));
    made.Link(parent);
    // There are no components yet, so this only sets the flag by which AddComponent decides
    // whether to switch a component on at once.
    made.UpdateActive();
    return made;
}

SceneObject& Stage::Create(const Template& original, SceneObject* parent) {
    SceneObject& copy = Copy(original);
    copy.Link(parent);
    copy.UpdateActive();
    return copy;
}

SceneObject& Stage::CreateAt(const Template& original, const glm::vec3& position, SceneObject* parent) {
    SceneObject& copy = Copy(original);
    copy.Link(parent);
    // Placed before UpdateActive, so that OnCreated already sees the final position. The rotation
    // is set in the world, which cancels any turn of the parent.
    copy.SetRotation({1, 0, 0, 0});
    copy.SetPosition(position);
    copy.UpdateActive();
    return copy;
}

SceneObject& Stage::Copy(const Template& original) {
    if (!original.m_content) throw Error("The template " + original.Path() + " is broken");
    return *original.m_content->Copy(*this).front();
}

void Stage::Remove(const List<SceneObject*>& objects) {
    std::vector<Component*> components;
    List<SceneObject*> removed;
    for (SceneObject* object : objects) {
        if (!object->m_isInTree) continue;
        object->Unlink();
        removed.push_back(object);
        std::vector<Component*> unused;
        // Uses the collecting overload to clear the flags without running handlers. Destroy needs
        // them cleared, since SwitchOff skips components of active objects, and it then handles
        // the components of all removed objects together.
        object->UpdateActive(unused);
        object->ListComponents(components);
    }
    m_schedule->Destroy(components);
    // Marked only after all destroy handlers have run.
    for (Component* component : components) component->MarkDead();
    const auto markDead = [](const auto& self, SceneObject& object) -> void {
        object.MarkDead();
        for (SceneObject* child : object.m_children) self(self, *child);
    };
    for (SceneObject* object : removed) {
        markDead(markDead, *object);
        m_removed.emplace_back(object);
    }
}

void Stage::FreeRemoved() {
    m_schedule->routines.Clean();
    // The list is emptied before its objects are destroyed, so an object removed by a destructor
    // goes into a fresh list.
    std::exchange(m_removed, {}).clear();
}

void Stage::LoadScene(std::string name) { m_requestedScene = std::move(name); }

void Stage::KeepAcrossLoads(SceneObject& object) {
    if (object.m_isKept) return;
    if (object.m_parent) object.SetParent(nullptr);
    // Linked anew with the flag set, as Link uses it to place the object among the kept roots.
    object.Unlink();
    object.m_isKept = true;
    object.Link(nullptr);
}

void Stage::FixedUpdate() {
    m_schedule->StartNew();
    m_schedule->fixedUpdated.Run("OnFixedUpdate", [](IFixedUpdated& component) { component.OnFixedUpdate(); });
}

void Stage::Update() {
    m_schedule->StartNew();
    m_schedule->updated.Run("OnUpdate", [](IUpdated& component) { component.OnUpdate(); });
}

void Stage::StepRoutines() { m_schedule->routines.Step(); }

void Stage::LateUpdate() {
    m_schedule->StartNew();
    m_schedule->lateUpdated.Run("OnLateUpdate", [](ILateUpdated& component) { component.OnLateUpdate(); });
}

void Stage::EndFrame() {
    m_schedule->routines.StepAtEndOfFrame();
    for (std::size_t i = 0; i < m_doomed.size(); ++i) {  // destroy handlers may doom more
        // An object that was destroyed earlier in the frame is skipped.
        if (SceneObject* object = m_doomed[i].Get()) object->DestroyNow();
    }
    m_doomed.clear();
    if (!m_requestedScene.empty()) ChangeScene();
    FreeRemoved();
}

void Stage::ChangeScene() {
    // The request is taken out first, so a missing scene is not tried again each frame, and a
    // request made by a handler during the change stays for the next EndFrame.
    const std::string name = std::exchange(m_requestedScene, {});
    const std::string path = "Scenes/" + name;
    const auto scene = m_engine.GetAssets().Load<Template>(path);
    if (!scene) {
        WriteLog(LogLevel::Error, "There is no scene \"" + name + "\"");
        // Nothing has been removed yet, so the current scene goes on.
        return;
    }
    List<SceneObject*> old;
    for (SceneObject* root : m_roots) {
        if (!root->m_isKept) old.push_back(root);
    }
    Remove(old);
    FreeRemoved();  // frees the old scene first, so that none of its objects hears how the new one begins
    m_sceneName = name;
    // the scene takes the template's own objects, so the template is read anew when the scene comes again
    m_engine.GetAssets().Forget(path);
    // Ownership passes from the template to the tree: the released root belongs to the stage once
    // Link has put it among the roots.
    SceneObject& root = *std::exchange(scene->m_content, nullptr)->TakeRoot().release();
    root.Link(nullptr);
    root.UpdateActive();
    m_schedule->StartNew();  // starts the components, as the scene may be drawn before its first frame
    m_sceneChanged.RaiseEach("Stage.SceneChanged", name);
}

void Stage::NotifyPaused(bool paused) {
    m_schedule->appListeners.Run("OnAppPaused", [=](IAppListener& component) { component.OnAppPaused(paused); });
}

void Stage::NotifyFocused(bool focused) {
    m_schedule->appListeners.Run("OnAppFocused", [=](IAppListener& component) { component.OnAppFocused(focused); });
}

void Stage::NotifyQuit() {
    m_schedule->appListeners.Run("OnAppQuit", [](IAppListener& component) { component.OnAppQuit(); });
}

}  // namespace engine
