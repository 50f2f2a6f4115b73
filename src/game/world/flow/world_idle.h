#pragma once

#include "engine/ui/event_list.h"
#include "game/framework/world_flow_bases.h"
#include "game/hud/bottom_bar_screen.h"
#include "game/world/camera/camera_input_control.h"
#include "game/world/camera/world_camera_bounds.h"

namespace events {
class Event;
enum class EventStateCategory;
}  // namespace events

namespace world {

// The idle board, which waits for the player, who may look around meanwhile. This state lies below all others: every button of the HUD
// sends its message here, and every turn ends here.
class FSWaitForWorldSceneInput : public framework::Screen<FSWorldBase, class FMWaitForWorldSceneInput, class FVWaitForWorldSceneInput>,
                                 public hud::IBottomBarScreen {
public:
    static constexpr const char* k_rollMessage = "Roll";
    static constexpr const char* k_debugDiceRoll = "DebugDiceRoll";
    static constexpr const char* k_levelEntryMessage = "LevelEntryButtonPressed";
    static constexpr const char* k_addLivesButtonMessage = "AddLivesButtonPressed";
    static constexpr const char* k_addMoneyButtonMessage = "AddMoneyButtonPressed";
    static constexpr const char* k_profileButtonMessage = "ProfileButtonPressed";
    static constexpr const char* k_metaHowToButtonMessage = "MetaHowTo";
    static constexpr const char* k_socialFeatureMessage = "SocialFeature";
    static constexpr const char* k_eventMessage = "Event";

    explicit FSWaitForWorldSceneInput(WorldSceneServices& services);

    std::string TabToFocus(std::string_view) const override;
    void OnWillForeground() override;
    // The screen for what the player has won in this event, on the way or at its end. Once he has seen it, it doesn't come again,
    // even if it stays due.
    engine::Maybe<FlowState> TryCreateConclusion(events::Event& event);
    engine::Maybe<FlowState> DueEventConclusion();
    // Whether an event that is over is about to tell the player how he did in it, for instance while the final ranks are being
    // fetched. For a few seconds, invitations and offers wait for that.
    bool AwaitsEventConclusion();

protected:
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Deactivated() override;
    void StateEntry_Foregrounding() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    // The screen that a message opens; none when it is ignored.
    engine::Maybe<FlowState> ScreenFor(const IFlowMessage& message);
    // The popup that sells lives; none while the player can't use more of them.
    engine::Maybe<FlowState> MoreLives();
    // The screen that is due to come up by itself.
    engine::Maybe<FlowState> DueScreen();
    // The ceremony for goods that were bought while no screen waited for them.
    engine::Maybe<FlowState> DueGoods();
    engine::Maybe<FlowState> DueEventIntroduction();
    engine::Maybe<FlowState> DeletionScreen();
    bool IsConflictDue();
    engine::Maybe<FlowState> TryCreateConflictFlow();
    FlowState& BeginTurn();
    bool CheckFollowCameraInterrupted() const;

    WorldCameraBounds m_cameraBounds;
    WorldCameraInputControlModule m_cameraInputModule;
    const WorldCameraContestant m_worldCameraInputControlContestant = BidForCamera(m_cameraInputModule, 0);
    // events whose conclusion was shown but is still due, with their states at that time
    engine::OrderedMap<std::string, events::EventStateCategory> m_shownConclusions;
    engine::Maybe<FlowState> m_conflictFlow;        // the flow that is about to begin
    std::optional<double> m_awaitsConclusionSince;  // start of the wait in AwaitsEventConclusion, on the engine's clock
    bool m_looksForDueScreens = true;               // false after a failure, until the next turn
    bool m_unhandledConflictSeen = false;
    bool m_playerNotifiedOfOfflineDeletion = false;
};

// A tester's order to send the player's token to a tile.
class DebugDiceRollMessage : public framework::StringFlowMessage {
public:
    explicit DebugDiceRollMessage(int targetTileIndex)
        : StringFlowMessage(FSWaitForWorldSceneInput::k_debugDiceRoll), TargetTileIndex(targetTileIndex) {}

    const int TargetTileIndex;
};

// The component of the idle board's state. Its buttons stand in the HUD.
class FMWaitForWorldSceneInput : public FMWorldBase {
public:
    void TriggerOnTransitioningToDiceRoll() const { m_onTransitioningToDiceRoll.Raise(); }
    void TriggerOnLivesFull() const { m_onLivesFull.Raise(); }

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::EventList m_onTransitioningToDiceRoll;
    engine::EventList m_onLivesFull;  // raised when the player asks for more lives than he can use
};

// Shows the HUD. While it is in front, all that can be tapped in the scene reports to it.
class FVWaitForWorldSceneInput : public FVWorldBase {
public:
    explicit FVWaitForWorldSceneInput(FMWaitForWorldSceneInput& mono) : FVWorldBase(mono), m_waitForWorldSceneInputMono(mono) {}

    void InformDiceWillRoll() const { m_waitForWorldSceneInputMono->TriggerOnTransitioningToDiceRoll(); }
    void SayThatLivesAreFull() const { m_waitForWorldSceneInputMono->TriggerOnLivesFull(); }

protected:
    PreferencesList SharedUIPrefs() const override;
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override;

    void StateEntry_Presenting() override;
    void StateEntry_Backgrounding() override;
    void StateExit_Backgrounding() override { SetObjectActive(false); }
    void StateEntry_Foregrounding() override;

private:
    void ListenToMedallions();
    void OnInteractiveMedallionCreated(const engine::List<framework::IFlowInput*>& inputs) { RegisterInputs(inputs); }

    const engine::Ref<FMWaitForWorldSceneInput> m_waitForWorldSceneInputMono;
};

}  // namespace world
