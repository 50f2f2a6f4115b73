#include "app/bootstrap/game_app_mono.h"

#include "app/bootstrap/composition.h"
#include "app/bootstrap/game.h"
#include "app/bootstrap/steps/steps.h"
#include "app/stand_in_world.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "services/content/game_content_service.h"

namespace bootstrap {

static const engine::Registered<GameAppMono> s_gameAppMono;

void GameAppMono::Describe(engine::Fields& f) {
    AppMono::Describe(f);
    f("SceneTransitionSettings", m_sceneTransitionSettings)("AudioSourceParent", m_audioSourceParent);
}

// Services are called, and hear of another account, in the order in which they are made here.
void GameAppMono::Create() {
    AppMono::Create();
    Game& game = *Game::Running();
    auto& c = GetLife().New<Composition>(GetEngine(), GetLife(), GetServiceManager(), game.Outside());
    c.Provide(game);
    c.Provide(game.Content());
    c.Provide(m_sceneTransitionSettings);

    CreateFoundations(c);
    CreateBrisaServices(c);
    CreateDeviceServices(c);
    CreateContentAndSettings(c);
    CreateRunningServices(c);
    CreateAccountServices(c);
    CreateMatchGameServices(c);
    CreateFeatureServices(c);
    CreateTutorialServices(c);
    CreateAudioService(c, *m_audioSourceParent);
    CreateBoardServices(c);
    CreateRewardServices(c);
    CreateBusinessServices(c);
    CreateSupportServices(c);
    SetupDeferredServiceInitialisations(c);
    CreateLateServices(c);
    if constexpr (k_hasStandIns) CreateDebugServices(c);
}

}  // namespace bootstrap
