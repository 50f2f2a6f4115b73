#include "game/framework/scenes_ahead.h"

#include "engine/app/engine.h"
#include "engine/scene/stage.h"
#include "game/framework/game_transition_service.h"

namespace framework {

ScenesAhead::ScenesAhead(Setup setup) : m_setup(std::move(setup)) { m_setup.stage.SceneChanged().Add(this, &ScenesAhead::OnSceneChanged); }

void ScenesAhead::OnSceneChanged(const std::string&) { m_next = nullptr; }

std::string ScenesAhead::NextScene() const {
    const std::string& present = m_setup.stage.SceneName();
    if (present == SceneNames::k_startup) return m_setup.nextScenes.GetFirstSceneName();
    return present == SceneNames::k_world ? SceneNames::k_matchGame : SceneNames::k_world;
}

ScenesAhead::Scene& ScenesAhead::Prepare(const std::string& name) {
    std::vector<std::string> files{"Scenes/" + name};
    if (name == SceneNames::k_world) {
        for (std::string& file : m_setup.cityFiles()) files.push_back(std::move(file));
    }
    // The player may have come to another city.
    std::unique_ptr<Scene>& scene = m_scenes[name];
    if (!scene || scene->files != files) {
        scene = std::make_unique<Scene>(Scene{files, engine::LoadAhead(m_setup.stage.GetEngine().GetAssets(), files)});
    }
    return *scene;
}

void ScenesAhead::Update() {
    constexpr int k_filesWhileStarting = 10;  // nothing else is to be seen then
    if (!m_hasBegun || m_setup.transitions.IsLoading() || !m_setup.isAccountThere()) return;
    if (!m_next) m_next = Prepare(NextScene());
    const int files = m_setup.stage.SceneName() == SceneNames::k_startup ? k_filesWhileStarting : 1;
    for (int i = 0; i < files && m_next->assets.Step(); ++i) {
    }
}

}  // namespace framework
