#pragma once

#include "game/framework/game_transition_service.h"
#include "kit/framework/roots/app_mono.h"

namespace bootstrap {

// The game's composition root: makes every service that outlives scenes and hands them to each other. Create is the table of
// contents; the steps stand in steps/, by topic.
class GameAppMono : public framework::AppMono {
public:
    void Describe(engine::Fields& f) override;

protected:
    void Create() override;

private:
    framework::SceneTransitionDictionary m_sceneTransitionSettings;
    engine::Ref<engine::SceneObject> m_audioSourceParent;
};

}  // namespace bootstrap
