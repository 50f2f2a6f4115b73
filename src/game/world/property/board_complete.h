#pragma once

#include <memory>
#include <string>

#include "game/rewards/ceremonies/reward_ceremony.h"
#include "game/world/camera/camera_control_modules.h"
#include "game/world/property/completion_rewards_mono.h"
#include "game/world/property/property_popup_mono.h"

namespace engine {
class ClipPlayer;
}

namespace world {

class FVBoardComplete;

// Celebrates the last deed of a board: the landmark rises, the player gets a prize and travels on. The account has moved to the next board
// before anything is shown.
class FSBoardComplete : public framework::Screen<FSWorldBase, PrerequisiteVariant<class FMBoardComplete>, FVBoardComplete> {
public:
    FSBoardComplete(WorldSceneServices& services, rewards::RewardItems rewards) : Screen(services), m_rewards(std::move(rewards)) {}

protected:
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void ResetFirstBoardTutorial();
    void Leave();

    const rewards::RewardItems m_rewards;
    bool m_shouldGoToNextBoard = false;
    bool m_isChestOpened = false;
};

// Opens the board's chest, where the prize is several things.
class FSRewardBoardComplete : public rewards::FSRewardBase {
public:
    FSRewardBoardComplete(WorldSceneServices& services, rewards::RewardItems rewards, std::string chestType, bool isGoingToNextBoard);
};

// Keeps the flow still until the next board's scene has taken this one's place, or another one to which the player is on his way.
class FSTravelToNextBoard : public FSWorldBase {
public:
    using FSWorldBase::FSWorldBase;

protected:
    void StateUpdate_Active() override { LoadWorldScene(); }
};

class FMBoardComplete : public FMWorldVariant {
public:
    // Where the camera flies, and the animation that carries it round the city. Neither may stand below the popup.
    engine::Ref<engine::SceneObject> CameraFocus;
    engine::Ref<engine::ClipPlayer> Animation;
    float CameraFocusSpeed = 11;  // progress per second
    EaseCurve CameraFocusEase = EaseCurve::EaseOutSine;

    engine::EventList LandmarkViewStartedChanging, RotationCameraModuleStart, RotationCameraModuleEnd, ViewPresented;

    engine::Ref<CompletionRewardsMono> Rewards;
    std::string ChestType;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVBoardComplete : public FVWorldBase {
public:
    explicit FVBoardComplete(FMBoardComplete& mono) : FVWorldBase(mono), m_popup(mono) { m_remainActiveInBackground = true; }

    // Sets the prize that the view shows. Call it before the view is presented.
    void SetRewards(rewards::RewardItems rewards, bool isGoingToNextBoard);
    const std::string& ChestType() const { return m_popup.ChestType; }

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(2); }

    engine::Routine PresentSequence() override;
    void StateEntry_Backgrounding() override;
    // Hides the popup when the player comes back from the chest: there is nothing left to show.
    void StateEntry_Foregrounding() override;
    void StateEntry_Dismissing() override { m_sequence = DismissSequence(); }
    engine::Routine DismissSequence() override;
    void StateExit_Dismissing() override;

private:
    engine::Routine FlyToAnchor();

    FMBoardComplete& m_popup;
    rewards::RewardItems m_rewards;
    bool m_goingToNextBoard = false;
    WorldCameraTweenControlModule m_worldCameraTweenControlModule;
};

}  // namespace world
