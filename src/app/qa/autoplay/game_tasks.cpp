// The tasks that know this game's screens.
#include <fmt/core.h>

#include "app/qa/autoplay/autoplay_task.h"
#include "app/qa/autoplay/autoplay_utility.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "game/framework/game_transition_service.h"
#include "game/match_scene/match_game_scene_mono.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "game/match_scene/match_game_session_service.h"
#include "game/world/introductions/board_token_selection_view.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/flow/flow_view.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/session_input.h"
#include "rules/account/game_account_service.h"

namespace qa {

bool TryPressFIButtonInSceneByID(const engine::Stage& stage, std::string_view buttonID) {
    for (framework::FIButton* button : stage.FindAll<framework::FIButton>()) {
        // A button without a view has nobody to send its message to.
        const bool isUsable = button->Object().IsActiveInHierarchy() && button->ParentView() &&
                              button->EffectiveState() == framework::FlowInputState::Interactive;
        // The search goes on past unusable buttons of the same name, so a hidden "Settings" button
        // doesn't stand in the way of a usable one found after it.
        if (!isUsable || button->Name() != buttonID) continue;
        button->ForcePress();
        // True means that the press was made; what the game does with it is left to later tasks to
        // wait for.
        return true;
    }
    return false;
}

namespace {

using enum AutoplayTaskResult;

class PressFIButtonAutoplayTask : public AutoplayTask {
public:
    // Test case files carry this text as "$type", so changing it breaks those files. Renaming the
    // class affects instead the numbered lists that AutoPlayTaskConverter reads.
    static constexpr const char* k_typeName = "TestAutomation.Tasks.PressFIButtonAutoplayTask, GameMain";

    std::string GetDescription() const override {
        return fmt::format("Tries to press any active button in scene with Name: [{}]", m_buttonID);
    }
    // The loop condition does the pressing: it tries once a frame until a usable button turns up
    // and ends with the first success, so the button is pressed once. A test case therefore needs
    // no separate wait for a button that appears later.
    engine::Routine Execute(engine::Engine& engine) override {
        while (!TryPressFIButtonInSceneByID(engine.GetStage(), m_buttonID)) co_yield engine::EndOfFrame{};
        CompleteTask(Complete);
    }
    void Describe(engine::Fields& f) override {
        AutoplayTask::Describe(f);
        f("ButtonID", m_buttonID);
    }

private:
    std::string m_buttonID;
};

// Waits until a view of that name begins to appear. A view that was there before doesn't count.
class WaitForNamedFlowViewPresentingTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "TestAutomation.Tasks.WaitForNamedFlowViewPresentingTask, GameMain";

    std::string GetDescription() const override {
        return fmt::format("Waits until a FlowViewMono with Name [{}]{} is presenting in the scene", m_name,
                           m_allowPartialMatch ? " (Or similarish)" : "");
    }
    engine::Routine Execute(engine::Engine& engine) override {
        while (!IsPresenting(engine.GetStage())) co_yield engine::EndOfFrame{};
        CompleteTask(Complete);
    }
    void Describe(engine::Fields& f) override {
        AutoplayTask::Describe(f);
        f("Name", m_name)("AllowPartialMatch", m_allowPartialMatch);
    }

private:
    // The wanted name may always be a part of the object's name: "Shop" finds "ShopView".
    // AllowPartialMatch adds the opposite direction, so that a wanted "ShopViewLarge" also finds
    // an object called "ShopView".
    bool Matches(const std::string& name) const {
        return name.find(m_name) != name.npos || (m_allowPartialMatch && m_name.find(name) != name.npos);
    }
    bool IsPresenting(const engine::Stage& stage) const {
        for (framework::FlowViewMono* mono : stage.FindAll<framework::FlowViewMono>()) {
            if (!mono->Object().IsActiveInHierarchy() || !Matches(mono->Object().Name())) continue;
            // The first active match decides for this frame, whatever its state, so the name
            // should be specific enough to fit a single view.
            return mono->GetFlowView().CurrentState() == framework::FlowViewFSMStateEnum::Presenting;
        }
        return false;
    }

    std::string m_name;
    bool m_allowPartialMatch = false;
};

// Plays the level that is open, always with the best move it sees, until it is won or the moves are used up.
class PlayMatchGameTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "TestAutomation.Tasks.PlayMatchGameTask, GameMain";

    std::string GetDescription() const override {
        return m_moves > 0 ? fmt::format("Plays the level with {} moves", m_moves) : "Plays the level";
    }
    // Waits for a playable level, sets the moves if asked to, hands the input over to the
    // automatic player and then watches until the level ends. The making of moves is left to the
    // session's own input; this routine makes none.
    engine::Routine Execute(engine::Engine&) override {
        while (!CanPlay()) co_yield engine::EndOfFrame{};
        match3::IMatchGameSession& session = match_scene::MatchGameSceneMono::Instance()->Services().sessionService->Session();
        // Done before the input is switched, so that the count holds from the first automatic move
        // on. Zero and negative values leave the level's own number.
        if (m_moves > 0) session.SetMoves(m_moves);
        // The cast is to a reference, so an input that can't be switched raises std::bad_cast
        // instead of giving null.
        dynamic_cast<match3::MGSISwitchable&>(session.Input())
            .SetActiveInputIndex(match_scene::MatchGameSessionAdapter::k_autoPlayInputIndex);
        // The level may be closed while the routine waits, so from here on the session is held by
        // a reference that can be tested. The loop tests it before each use, and a session that is
        // gone ends the wait.
        const engine::Ref<match3::IMatchGameSession> running = session;
        while (running && !HasEnded(*running)) co_yield engine::EndOfFrame{};
        // Winning and running out of moves both count as Complete. A lost level alone doesn't fail
        // the run.
        CompleteTask(Complete);
    }
    void Describe(engine::Fields& f) override {
        AutoplayTask::Describe(f);
        f("Moves", m_moves);
    }

private:
    // With Moves set to 5, the level counts as ended once those five are used up, even if
    // objectives are still open.
    static bool HasEnded(match3::IMatchGameSession& session) { return session.Objectives().IsComplete() || session.Moves() == 0; }
    static bool CanPlay() {
        const auto scene = match_scene::MatchGameSceneMono::Instance();
        const auto service = scene ? scene->Services().sessionService : nullptr;
        // The order matters: the session is asked for after the service is known to exist and to
        // be in open play. A level that has already ended doesn't count as playable, so the task
        // waits for the next one instead of completing on the old result.
        return service && service->IsActiveMode(match_scene::ZELKMatchGameSessionModeEnum::OpenPlay) &&
               service->Session().GridHasSettled() && !HasEnded(service->Session());
    }

    int m_moves = 0;  // how many moves the player gets; 0 for as many as the level gives
};

// Sets how many more levels follow each other before the player comes to the board.
class SetMatchGameDiversionsTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "TestAutomation.Tasks.SetMatchGameDiversionsTask, GameMain";

    std::string GetDescription() const override { return fmt::format("Lets {} more levels come before the board", m_diversions); }
    engine::Routine Execute(engine::Engine&) override {
        // Stores the number in the account under the key that NextSceneProvider defines and
        // changes no scene itself. The service is used without a test, so the task must come at a
        // point of the run where the app has its account service.
        GetServiceOfType<account::GameAccountService>()->Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, m_diversions);
        CompleteTask(Complete);
        co_return;
    }
    void Describe(engine::Fields& f) override {
        AutoplayTask::Describe(f);
        f("Diversions", m_diversions);
    }

private:
    int m_diversions = 0;
};

class SelectBoardTokenTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "TestAutomation.Tasks.SelectBoardTokenTask, GameMain";

    std::string GetDescription() const override {
        return "Will try to BoardTokenSelectionView in the scene and use it to select a token via a debug method.";
    }
    engine::Routine Execute(engine::Engine& engine) override {
        // The view is looked up afresh on every try and not kept across frames. No view on the
        // screen and a view that can't select a token yet are treated alike: both lead to another
        // try in the next frame.
        const auto trySelect = [&engine] {
            const auto view = GetFlowViewOfTypeInScene<world::BoardTokenSelectionView>(engine.GetStage());
            return view && view->TryDebugSelectAToken();
        };
        while (!trySelect()) co_yield engine::EndOfFrame{};
        CompleteTask(Complete);
    }
};

// As with the framework's tasks, these objects exist for what their constructors do; nothing
// refers to them by name.
const engine::Registered<SelectBoardTokenTask> s_selectBoardToken;
const engine::Registered<PressFIButtonAutoplayTask> s_pressButton;
const engine::Registered<WaitForNamedFlowViewPresentingTask> s_waitForView;
const engine::Registered<PlayMatchGameTask> s_playMatchGame;
const engine::Registered<SetMatchGameDiversionsTask> s_setMatchGameDiversions;

}  // namespace

}  // namespace qa
