#pragma once

#include "game/hud/darkening.h"
#include "game/hud/world_hud_view.h"
#include "kit/presentation/shared_ui/shared_ui_service.h"

namespace hud {

// The HUD of the board's scene. Screens bid for its elements from the start; its counters, tabs and medallions come to life
// with Init.
class WorldHUDService : public presentation::SharedUIService<framework::WorldHUDTypes>, public framework::IUpdateSubscriber {
public:
    explicit WorldHUDService(WorldHUDMono& mono);

    void Init(world::WorldSceneServices& services) { m_hudView.Init(services); }
    void Update() override { m_hudView.Update(); }
    void Release() { m_hudView.Release(); }

    WorldHUDView& View() { return m_hudView; }
    const WorldHUDView& View() const override { return m_hudView; }
    SharedDarkeningArbitrationController& DarkeningSortPriorityArbitrator() { return m_darkeningSortPriorityArbitrator; }

private:
    WorldHUDView m_hudView;
    SharedDarkeningArbitrationController m_darkeningSortPriorityArbitrator;
};

}  // namespace hud
