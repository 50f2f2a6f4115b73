#include "game/hud/world_hud.h"

#include <memory>

#include "game/hud/world_hud_mono.h"

namespace hud {

WorldHUDService::WorldHUDService(WorldHUDMono& mono)
    : SharedUIService(mono, false), m_hudView(mono, *this), m_darkeningSortPriorityArbitrator(mono.DarkeningCanvas) {
    using Contestant = framework::ArbitrationContestant<int, DarkeningCanvasModification>;
    m_darkeningSortPriorityArbitrator.AddContestant(std::make_shared<Contestant>(0, DarkeningCanvasModification{}, "Default"));
    // Hides the background of the tabs' pages by default. An element without any bid stays as it is, and this one would stay behind
    // a popup that the shop returns to.
    AddContestants(PreferencesList{{framework::WorldHUDTypes::TabScreenBackground, -1, false, "Default"}});
}

}  // namespace hud
