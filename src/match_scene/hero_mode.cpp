#include "match_scene/hero_mode.h"

#include "framework/flow/flow_service.h"
#include "framework/flow/flow_state.h"
#include "match_scene/match_game_session_flow.h"

namespace match_scene {

// Until it is heard: a state that is covered drops its messages.
void MatchGameHeroModeBoostPlacementMode::Update() {
    const auto top = m_flowService.Stack().Top();
    if (dynamic_cast<FSMatchGameSession*>(top.Get())) top->ReceiveMessage(std::make_shared<HeroModeSkipMessage>());
}

}  // namespace match_scene
