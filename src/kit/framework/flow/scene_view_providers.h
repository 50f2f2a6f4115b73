#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/type_name.h"
#include "engine/scene/stage.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "kit/framework/flow/flow_view_provider.h"

namespace engine {
class Camera;
class Canvas;
}  // namespace engine

namespace content {
class ContentAbstractionSystem;
}

namespace framework {

// A view whose canvas is to be seen by the camera of whoever loads it.
class IFlowViewCameraCanvas {
public:
    virtual ~IFlowViewCameraCanvas() = default;
    virtual engine::Canvas& GetCanvas() = 0;
};

// The view of a scene object: that of its component, or else a plain one that switches the object on and off.
class SceneViewProvider : public BaseFlowViewProvider {
protected:
    void CompleteWithViewOf(engine::SceneObject& object, engine::Maybe<IFlowViewMono> mono);
    virtual std::unique_ptr<FlowView> CreateDefaultView(engine::SceneObject& object);

private:
    std::vector<std::unique_ptr<FlowView>> m_defaultViews;
};

// Finds the view's component in the loaded scene, switched off or not: the first of its class or, given a name, the first
// whose object has it.
template <class T>
class FindMonoInSceneViewProvider : public SceneViewProvider {
public:
    explicit FindMonoInSceneViewProvider(engine::Stage& stage, std::string name = {}) : m_stage(stage), m_name(std::move(name)) {}

protected:
    virtual engine::Maybe<T> FindMono() {
        for (T* mono : m_stage.FindAll<T>()) {
            if (m_name.empty() || mono->Object().Name() == m_name) return mono;
        }
        return {};
    }

    void StartRequest() override {
        if (const auto mono = FindMono()) {
            CompleteWithViewOf(mono->Object(), dynamic_cast<IFlowViewMono*>(mono.Get()));
        } else {
            m_status->SetNotFoundError("Could not find object of type " + engine::FullTypeName(typeid(T)) + " in scene.");
        }
    }

private:
    engine::Stage& m_stage;
    const std::string m_name;
};

// Loads the view's template from the content and puts a copy into the scene; its assets are given back with the copy.
class LoadFromCASViewProvider : public SceneViewProvider {
public:
    LoadFromCASViewProvider(engine::Stage& stage, content::ContentAbstractionSystem& cas, std::string path,
                            engine::Maybe<engine::Camera> camera = {});

protected:
    void StartRequest() override;

    engine::Stage& m_stage;
    const std::string m_path;

private:
    content::ContentAbstractionSystem& m_cas;
    const engine::Ref<engine::Camera> m_camera;
};

}  // namespace framework
