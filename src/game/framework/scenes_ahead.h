#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/load_ahead.h"
#include "engine/base/living.h"
#include "kit/framework/services/service.h"

namespace engine {
class Stage;
}

namespace framework {

class NextSceneProvider;
class TransitionService;

// Loads what the next scene is made of while the player is still in this one, and keeps it: so the way there is short.
class ScenesAhead : public engine::Living, public IService, public IUpdateSubscriber {
public:
    struct Setup {
        engine::Stage& stage;
        const TransitionService& transitions;
        const NextSceneProvider& nextScenes;
        std::function<bool()> isAccountThere;                 // until then nobody knows where the player goes
        std::function<std::vector<std::string>()> cityFiles;  // the board's scene asks for these by itself
    };

    explicit ScenesAhead(Setup setup);

    // Begins with it. Runs that are short or start often do without.
    void Begin() { m_hasBegun = true; }

    void Update() override;

private:
    struct Scene {
        std::vector<std::string> files;
        engine::LoadAhead assets;
    };

    void OnSceneChanged(const std::string& name);
    std::string NextScene() const;
    Scene& Prepare(const std::string& name);

    const Setup m_setup;
    std::map<std::string, std::unique_ptr<Scene>> m_scenes;  // by name
    engine::Maybe<Scene> m_next;
    bool m_hasBegun = false;
};

}  // namespace framework
