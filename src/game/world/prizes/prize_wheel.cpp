#include "game/world/prizes/prize_wheel.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/foundation/scene/routine_utils.h"

namespace world {

static constexpr float k_secondsOnWinningSlice = 1;
static const engine::Registered<SpinnerSliceAdLotteryMono> s_prizeSlice;

void SpinnerSliceAdLotteryMono::Describe(engine::Fields& f) {
    f("RewardUIElementMono", RewardUIElementMono)("SliceSelectedAnimation", SliceSelectedAnimation);
}

void FMPrizeWheel::Describe(engine::Fields& f) {
    FMGoWheelBase::Describe(f);
    f("Slices", Slices)("FullRevolutionsToSpin", FullRevolutionsToSpin)("InventoryAtlas", InventoryAtlas);
}

void FVPrizeWheel::ShowPrizes(const TileRewards& prizes) {
    m_prizes = prizes;
    m_icons.clear();
    m_icons.resize(m_popup.Slices.size());
    for (int slice = 0; slice < m_popup.Slices.Count(); ++slice) ShowPrize(slice, slice < prizes.Count() ? prizes[slice] : nullptr);
}

void FVPrizeWheel::ShowPrize(int slice, const inventory::ItemPtr& prize) {
    rewards::RewardUIElementMono& element = *m_popup.Slices[slice]->RewardUIElementMono;
    element.Object().SetActive(prize != nullptr);
    m_icons[slice].reset();
    if (prize) m_icons[slice] = DrawRewardIcon(prize, element, *m_popup.InventoryAtlas, RewardTimeFormat::Custom);
}

void FVPrizeWheel::Spin(int selectedSliceIndex, engine::Listener<> onSpinCompleted) {
    m_popup.SpinButton->SetActive(false);
    m_spin = SpinSequence(selectedSliceIndex, onSpinCompleted);
}

engine::Routine FVPrizeWheel::SpinSequence(int selectedSliceIndex, engine::Listener<> onSpinCompleted) {
    const int slice = selectedSliceIndex % m_popup.Slices.Count();
    // There may be more prizes than slices. Then the slice at which the wheel stops shows the prize that the player gets.
    if (slice != selectedSliceIndex) ShowPrize(slice, m_prizes[selectedSliceIndex]);
    const int numberSpins = slice + m_popup.FullRevolutionsToSpin * m_popup.Slices.Count();
    co_yield m_popup.Spin(numberSpins, *m_popup.Slices[slice]->SliceSelectedAnimation);
    co_yield foundation::RoutineUtils::Wait(m_popup, k_secondsOnWinningSlice);
    onSpinCompleted();
}

void FVPrizeWheel::StateEntry_Presenting() {
    FVWorldBase::StateEntry_Presenting();
    m_spin = {};
}

void FVPrizeWheel::StateUpdate_Presenting() {
    FVWorldBase::StateUpdate_Presenting();
    m_popup.ApplyColours();
}

void FVPrizeWheel::StateExit_Dismissing() {
    FVWorldBase::StateExit_Dismissing();
    m_popup.ResetWheel();
}

}  // namespace world
