/*
 * Unlocks buildings for testing by writing a board level to the account and handing out the deeds
 * of whole property groups. The slider chooses the level and both buttons go through
 * ForceUnlockBuildings. One group ends in the building screen, with the menu closed; all groups
 * together end in a refresh of the city's markers, with the menu left open.
 */
#include "game/world/debug/building_debug_page.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/ui/slider.h"
#include "game/framework/world_scene_services.h"
#include "game/world/city/building_marker_service.h"
#include "game/world/property/building_ceremony.h"
#include "rules/account/facets/board_keys.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/deed_items.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/runtime/board_service.h"

namespace world {

using board::PropertyGroupColorEnum;

static const engine::Registered<BuildingDebugPage> s_buildingDebugPage;

void BuildingDebugPage::Describe(engine::Fields& f) {
    BoardOnlyPage::Describe(f);
    f("Slider", m_slider)("SliderLabel", m_sliderLabel);
    f("OnPropertyGroupPressed", &BuildingDebugPage::OnPropertyGroupPressed)("OnBuildAllPressed", &BuildingDebugPage::OnBuildAllPressed);
}

void BuildingDebugPage::OnCreated() { m_slider->Changed().Add(this, &BuildingDebugPage::OnSliderChanged); }

void BuildingDebugPage::ShowBoard(WorldSceneServices& services) {
    m_slider->SetRange(1, static_cast<float>(services.boardService->CurrentBoardInfo()->TargetPropertyLevel()));
    // Fills in the label even when setting the range has left the slider's value unchanged.
    OnSliderChanged(m_slider->Value());
}

void BuildingDebugPage::OnSliderChanged(float level) { m_sliderLabel->SetText(std::to_string(static_cast<int>(level))); }

void BuildingDebugPage::OnPropertyGroupPressed(int propertyGroup) {
    const auto colour = static_cast<PropertyGroupColorEnum>(propertyGroup);
    const auto services = IdleBoard();
    // A colour that has no group on this board ends the press here, with nothing changed. Past
    // this line the group is known to exist, so it is looked up again below without a check.
    if (!services || !ForceUnlockBuildings(*services, colour)) return;
    const board::IBoardInfo& board = *services->boardService->CurrentBoardInfo();
    const auto tile = board.GetTileInfo(board.TryGetPropertyGroupInfo(colour)->FirstIndexOnBoard())->As<board::IPropertyTileInfo>();
    ShowOnBoard(services->life->New<FSBuilding>(*services, *tile, FVBuilding::Config()));
}

void BuildingDebugPage::OnBuildAllPressed() {
    const auto services = IdleBoard();
    if (!services) return;
    // Runs through the whole enum, including colours that this board may lack; those return false
    // and change nothing.
    for (const PropertyGroupColorEnum colour : engine::EnumValues<PropertyGroupColorEnum>()) ForceUnlockBuildings(*services, colour);
    // Done once, after the last group, so that the markers are set up from the finished account
    // state.
    services->buildingMarkerService->InitFromSave();
}

bool BuildingDebugPage::ForceUnlockBuildings(WorldSceneServices& services, PropertyGroupColorEnum propertyGroup) const {
    const board::IBoardInfo& board = *services.boardService->CurrentBoardInfo();
    const auto group = board.TryGetPropertyGroupInfo(propertyGroup);
    if (!group) return false;
    // The slider counts from 1 and the stored level from 0: a value of 3 is stored as 2, and 3.6
    // is first cut to 3 and so gives 2 as well.
    const int level = static_cast<int>(m_slider->Value()) - 1;
    // The level is stored under the board's ID, so it holds for the whole board and not just for
    // this group. It is written before the deeds are handed out, so that they are handled with the
    // chosen level in place.
    services.accountService->Account().Ints().Set(account::BoardKeys::k_boardLevelPrefix + board.ID(), level);
    for (const board::IPropertyInfo* property : group->Properties()) {
        services.rewardHandler->TryHandleReward(std::make_shared<account::PropertyDeedCardItem>(*property),
                                                account::RewardHandlingContext::DebugContext);
    }
    // True says that the board has the group, not that each deed was accepted, as the handler's
    // results are not looked at.
    return true;
}

}  // namespace world
