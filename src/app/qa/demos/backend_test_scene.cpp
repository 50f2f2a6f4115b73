#include "engine/base/task.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "services/backend/game_manager_service.h"

namespace qa {

namespace {

// Logs the player in, as the game's start would, and then shows a screen that tests the backend.
class BackendTestScene : public engine::Component {
public:
    void Describe(engine::Fields& f) override { f("Status", m_status)("Screen", m_screen); }

protected:
    void OnStarted() override { Connect(); }

private:
    engine::Task<> Connect() {
        backend::GameManagerService& gm = *foundation::ServiceManager::Get<backend::GameManagerService>();
        const bool isConnected = gm.AuthenticatedAndOnline() || co_await gm.Connect() == backend::ResponseType::Success;
        m_status->SetText(isConnected ? "" : "There is no connection to the backend.");
        m_screen->SetActive(true);
    }

    engine::Ref<engine::Label> m_status;
    engine::Ref<engine::SceneObject> m_screen;
};

const engine::Registered<BackendTestScene> s_backendTestScene;

}  // namespace

}  // namespace qa
