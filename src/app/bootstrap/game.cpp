#include "app/bootstrap/game.h"

#include "app/bootstrap/data_deletion/device_wipe.h"
#include "app/bootstrap/game_client_quality_resolver.h"
#include "engine/app/engine.h"
#include "engine/scene/stage.h"
#include "kit/content/packs/app_pack.h"
#include "services/content/game_content_service.h"

namespace bootstrap {

Game::Game(engine::Engine& engine, OutsideWorld outside, const std::string& firstScene)
    : m_engine(engine),
      m_outside(std::move(outside)),
      m_content(std::make_unique<content::GameContentService>(engine, std::make_unique<GameClientQualityResolver>(engine))) {
    content::AppPack::Mount(m_content->PackManager(), engine.Options().assetFolder);
    foundation::ServiceManager::Add(*m_content);
    s_running = this;
    engine.GetStage().LoadScene(firstScene);
}

Game::~Game() {
    m_engine.Quit(m_engine.ExitCode());
    m_engine.GetStage().NotifyQuit();
    m_engine.GetStage().End();
    if (m_isDeviceWiped) DeletePersistentData(m_engine);
    s_running = nullptr;
    foundation::ServiceManager::Remove<content::GameContentService>();
}

bool Game::WipeDevice() {
    m_isDeviceWiped = true;
    WillWipeDevice.RaiseEach("WillWipeDevice");
    return DeletePersistentData(m_engine);
}

}  // namespace bootstrap
