#pragma once

#include "game/world/tiles/go_wheel.h"
#include "game/world/tiles/tile_rewards.h"
#include "game/world_ui/rewards/reward_popup.h"

// Go as its other variation has it: a gift for coming round, and a wheel of prizes for stopping there.
namespace world {

class FMGoReward : public world_ui::FMRewardBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

struct FSGoRewardFactory {
    static constexpr const char* k_titleText = "Label[PassGo]";

    // The ceremony grants the gift.
    static framework::FlowState& Create(world_ui::IRewardServicesPackage& services);
};

class FMGoPopup : public FMGoWheelBase {
public:
    struct Slice {
        engine::Ref<world_ui::RewardUIElementMono> RewardUIElementMono;
        engine::Ref<engine::ClipPlayer> SliceSelectedAnimation;

        void Describe(engine::Fields& f);
    };

    engine::List<Slice> Slices;
    int FullRevolutionsToSpin = 0;
    std::shared_ptr<presentation::InventoryItemSpriteAtlas> InventoryAtlas;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVGoPopup : public FVWorldBase {
public:
    static constexpr int k_numRewards = 8;

    explicit FVGoPopup(FMGoPopup& mono) : FVWorldBase(mono), m_popup(mono) {}

    // Puts the prizes on the slices; an error when there are none.
    void Init();
    void Spin(int selectedSliceIndex, engine::Listener<> onSpinCompleted);

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUDBehindFade(1, 2); }
    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override;
    void StateUpdate_Interactive() override { m_spin.Step(); }
    void StateExit_Dismissing() override;

private:
    engine::Routine SpinSequence(int selectedSliceIndex, engine::Listener<> onSpinCompleted);

    FMGoPopup& m_popup;
    engine::List<RewardIcon> m_prizes;
    engine::Routine m_spin;
};

// The prize is the player's, and saved, before the wheel begins to turn.
class FSGoPopup : public FSWorldBase {
public:
    explicit FSGoPopup(WorldSceneServices& services);

protected:
    void OnViewProvided() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    enum class StateEnum { None, WaitingForSpin, Spinning, Spun };

    void Spin();
    void OnSpinCompleted() { m_state = StateEnum::Spun; }
    FVGoPopup& DerivedView() const { return dynamic_cast<FVGoPopup&>(*m_view); }

    StateEnum m_state = StateEnum::None;
    TileRewards m_rewards;
};

}  // namespace world
