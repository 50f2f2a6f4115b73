#include "game/match_scene/popups/heralds.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/input/input.h"
#include "game/match_scene/match_game_session_flow.h"
#include "game/match_scene/popups/play_on_popup.h"
#include "kit/presentation/audio/audio_data.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_command.h"

namespace match_scene {

using enum framework::MatchHUDTypes;

namespace {

const engine::Registered<FMLevelCompletedHerald> s_levelCompleted;
const engine::Registered<FMOutOfMovesHerald> s_outOfMoves;

bool IsOver(engine::Maybe<FVHerald> view) { return !view || view->ShouldDismissHerald(); }

class FVLevelCompletedHerald : public FVHerald {
public:
    explicit FVLevelCompletedHerald(FMHerald& mono) : FVHerald(mono), m_input(mono.GetEngine().GetInput()) {}

protected:
    PreferencesList SharedUIPrefs() const override { return {{BackgroundFade, 1, true}, {HighlightTopMatchHUD, 1, true}}; }
    void StateUpdate_Interactive() override {
        FVHerald::StateUpdate_Interactive();
        if (m_input.DidPrimaryGoDown()) End();
    }

private:
    const engine::Input& m_input;
};

}  // namespace

void FMHerald::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("HeraldDuration", m_heraldDuration)("SFX", m_sfx);
}

void FVHerald::StateEntry_Presenting() {
    m_elapsedTime = 0;
    if (m_mono.SFX()) m_services->audioService->Play(*m_mono.SFX());
    FVMatchBase::StateEntry_Presenting();
}

void FVHerald::StateUpdate_Interactive() {
    FVMatchBase::StateUpdate_Interactive();
    m_elapsedTime += m_mono.Object().GetStage().GetEngine().Time().Delta();
}

std::unique_ptr<framework::FlowView> FMLevelCompletedHerald::CreateFlowView() { return std::make_unique<FVLevelCompletedHerald>(*this); }
std::unique_ptr<framework::FlowView> FMOutOfMovesHerald::CreateFlowView() { return std::make_unique<FVHerald>(*this); }

void FSLevelCompletedHerald::StateUpdate_Active() {
    if (IsOver(View())) Stack()->Pop();
}

void FSOutOfMovesHerald::StateUpdate_Active() {
    if (IsOver(View())) {
        Stack()->Swap(NewState<FSPlayOnPopup>(m_flowStateResult));
    } else {
        Screen::StateUpdate_Active();
    }
}

}  // namespace match_scene
