#pragma once

#include "game/world/prizes/go_wheel.h"
#include "game/world/prizes/tile_rewards.h"

namespace world {

// One slice of a wheel of prizes.
class SpinnerSliceAdLotteryMono : public engine::Component {
public:
    engine::Ref<rewards::RewardUIElementMono> RewardUIElementMono;
    engine::Ref<engine::ClipPlayer> SliceSelectedAnimation;

    void Describe(engine::Fields& f) override;
};

// A popup whose wheel has a prize on each slice.
class FMPrizeWheel : public FMGoWheelBase {
public:
    engine::List<engine::Ref<SpinnerSliceAdLotteryMono>> Slices;
    int FullRevolutionsToSpin = 0;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;

    void Describe(engine::Fields& f) override;
};

class FVPrizeWheel : public FVWorldBase {
public:
    explicit FVPrizeWheel(FMPrizeWheel& mono) : FVWorldBase(mono), m_popup(mono) {}

    // Puts the prizes on the slices, in the wheel's order. A slice without a prize stays bare; a prize without a slice is seen when it
    // wins.
    void ShowPrizes(const TileRewards& prizes);
    void Spin(int selectedSliceIndex, engine::Listener<> onSpinCompleted);

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUDBehindFade(1, 2); }
    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override;
    void StateUpdate_Interactive() override { m_spin.Step(); }
    void StateExit_Dismissing() override;

    FMPrizeWheel& m_popup;

private:
    void ShowPrize(int slice, const inventory::ItemPtr& prize);
    engine::Routine SpinSequence(int selectedSliceIndex, engine::Listener<> onSpinCompleted);

    TileRewards m_prizes;
    engine::List<RewardIcon> m_icons;  // by slice
    engine::Routine m_spin;
};

}  // namespace world
