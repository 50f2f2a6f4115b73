/*
 * Lets testers bring up board screens, hand out deeds and choose dice rolls from the debug menu.
 * The button handlers share one path: they ask IdleBoard for the scene's services, give up if
 * there are none, and otherwise act at once. Most build a flow state and pass it to ShowOnBoard,
 * while the dice send a message to the state that is already on top. The property page makes one
 * button for each property of the current board, and makes them afresh at each opening.
 */
#include "game/world/debug/board_test_pages.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "game/world/flow/avatar_move.h"
#include "game/world/flow/world_idle.h"
#include "game/world/property/board_complete.h"
#include "game/world/property/collection_complete.h"
#include "game/world/property/property_tile_popup.h"
#include "game/world/tiles/free_parking.h"
#include "game/world/tiles/jail_herald.h"
#include "game/world/tiles/tax_popup.h"
#include "game/world/world_scene_mono.h"
#include "game/world_ui/menus/rating/rate_us_popups.h"
#include "rules/account/rewards/deed_items.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/data/board_records.h"
#include "rules/board/rewards/board_complete_rewards.h"
#include "rules/board/runtime/board_service.h"

namespace world {

namespace {

const engine::Registered<TestBoardStatesDebugPage> s_testBoardStatesDebugPage;
const engine::Registered<PropertyDebugItem> s_propertyDebugItem;
const engine::Registered<PropertiesDebugPage> s_propertiesDebugPage;
const engine::Registered<DebugDiceMono> s_debugDiceMono;

// Builds a State from the services and the given arguments, and pushes it. Nothing is built unless
// the board is idle. The arguments are evaluated before that check, so handlers that need the
// services to find theirs call IdleBoard themselves.
template <class State, class... Args>
void LaunchOnBoard(const Args&... args) {
    if (const auto services = IdleBoard()) ShowOnBoard(services->life->New<State>(*services, args...));
}

}  // namespace

void TestBoardStatesDebugPage::Describe(engine::Fields& f) {
    using Self = TestBoardStatesDebugPage;
    BoardOnlyPage::Describe(f);
    f("LaunchTaxPopup", &Self::LaunchTaxPopup)("LaunchFreeParkingPopup", &Self::LaunchFreeParkingPopup);
    f("LaunchGoPopup", &Self::LaunchGoPopup)("GoToTreasureCrate", &Self::GoToTreasureCrate)("GoToJail", &Self::GoToJail);
    f("LaunchBoardCompletePopup", &Self::LaunchBoardCompletePopup)("LaunchSetCompletePopup", &Self::LaunchSetCompletePopup);
    f("LaunchRateUsPopup", &Self::LaunchRateUsPopup);
}

void TestBoardStatesDebugPage::LaunchTaxPopup() {
    // An index on whichever board is being played: the popup is given that board's tile 4,
    // whatever it holds, so the board must have one.
    constexpr int k_taxTile = 4;
    const auto services = IdleBoard();
    if (services)
        ShowOnBoard(services->life->New<FSTaxPopup>(*services, *services->boardService->CurrentBoardInfo()->GetTileInfo(k_taxTile)));
}

void TestBoardStatesDebugPage::LaunchFreeParkingPopup() { LaunchOnBoard<FSFreeParkingPopup>(); }

// Pushes a teleport to the go tile rather than a popup of its own.
void TestBoardStatesDebugPage::LaunchGoPopup() { LaunchOnBoard<FSAvatarTeleport>(board::BoardUtils::k_goTileIndex); }

void TestBoardStatesDebugPage::GoToTreasureCrate() { LaunchOnBoard<FSAvatarTeleport>(2); }

void TestBoardStatesDebugPage::GoToJail() { LaunchOnBoard<FSGoToJailTileHerald>(); }

void TestBoardStatesDebugPage::LaunchBoardCompletePopup() {
    const auto services = IdleBoard();
    if (!services) return;
    const auto rewards = services->boardCompleteRewardsProviderService->TryGetFinalCompletionRewardsForCurrentBoardAndTier();
    // Missing rewards are logged but don't stop the screen, which then comes up with an empty set
    // of items.
    if (!rewards) engine::WriteLog(engine::LogLevel::Error, "Unable to retrieve board complete rewards!");
    ShowOnBoard(services->life->New<FSBoardComplete>(*services, rewards.value_or(rewards::RewardItems())));
}

void TestBoardStatesDebugPage::LaunchSetCompletePopup() {
    const auto services = IdleBoard();
    if (!services) return;
    const board::IBoardInfo& board = *services->boardService->CurrentBoardInfo();
    // The first tile of the board's first group stands for the completed set, whether or not the
    // player owns that group.
    const auto tile = board.GetTileInfo(board.GetPropertyGroupInfo(0)->FirstIndexOnBoard());
    const auto rewards = services->boardCompleteRewardsProviderService->TryGetCompletionRewardsForCurrentBoardAndTier();
    // Unlike the board's completion above, a set without rewards gets no screen: the null pointer
    // leaves ShowOnBoard with nothing to push, so it only closes the menu.
    ShowOnBoard(rewards ? &services->life->New<FSCollectionComplete>(*services, tile, *rewards) : nullptr);
}

void TestBoardStatesDebugPage::LaunchRateUsPopup() { LaunchOnBoard<world_ui::FSRateUsPopup>(nullptr, nullptr, nullptr); }

void PropertyDebugItem::Describe(engine::Fields& f) { f("OnPressed", &PropertyDebugItem::OnPressed); }

void PropertyDebugItem::Init(const board::IPropertyInfo& propertyInfo) {
    m_propertyInfo = propertyInfo;
    Object().FindInChildren<engine::Label>()->SetText(propertyInfo.Name());
    Object().Find<engine::Image>()->SetColour(
        board::PropertyGroupColorUtils::GetDebugColorForPropertyGroup(propertyInfo.Group().GroupColor()));
}

void PropertyDebugItem::OnPressed() {
    const auto services = IdleBoard();
    if (!services) return;
    // The deed is handled before the tile's screen is built, so the screen opens on a portfolio
    // that has already had its chance to change. The result isn't looked at: the screen comes up
    // either way.
    services->rewardHandler->TryHandleReward(std::make_shared<account::PropertyDeedCardItem>(*m_propertyInfo),
                                             account::RewardHandlingContext::DebugContext);
    // The tile is looked up through the property's own board, by the index stored with the
    // property. Init must have run before, as m_propertyInfo is empty until then.
    const auto tile = m_propertyInfo->Group().Board().GetTileInfo(m_propertyInfo->IndexOnBoard())->As<board::IPropertyTileInfo>();
    ShowOnBoard(services->life->New<FSPropertyTile>(*services, *tile));
}

void PropertiesDebugPage::Describe(engine::Fields& f) {
    BoardOnlyPage::Describe(f);
    f("ItemTemplate", m_itemTemplate);
}

void PropertiesDebugPage::ShowBoard(WorldSceneServices& services) {
    // Clearing first keeps the buttons from doubling if the page is opened again without being
    // closed, and drops those of a former board.
    m_activeItems.Clear();
    for (const board::IPropertyGroupInfo* group : services.boardService->CurrentBoardInfo()->PropertyGroups()) {
        for (const board::IPropertyInfo* property : group->Properties())
            m_activeItems.Create(*m_itemTemplate, *m_content).Find<PropertyDebugItem>()->Init(*property);
    }
}

void DebugDiceMono::Describe(engine::Fields& f) { f("OnButtonPressed", &DebugDiceMono::OnButtonPressed); }

void DebugDiceMono::OnButtonPressed(int amount) {
    const auto services = IdleBoard();
    if (!services) return;
    const board::BoardService& board = *services->boardService;
    // Counts from the tile where the avatar stands now: on tile 5, an amount of 7 asks for the
    // tile 7 places further on.
    const int target = board.CurrentBoardInfo()->GetIndexOfOffsetTile(board.AvatarModel().TileId, amount);
    // The amount is fixed before the message goes out, so the roller already holds it when the
    // state reacts.
    board.DiceRoller().OverrideRolledAmount(amount);
    // IdleBoard has just checked that the top state exists and is the one waiting for input, so it
    // can be used here without another test.
    WorldSceneMono::Instance()->GetFlowStack().Top()->ReceiveMessage(std::make_shared<DebugDiceRollMessage>(target));
}

}  // namespace world
