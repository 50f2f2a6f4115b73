/*
 * Shows the player's shards as a scrolling grid of tiles and passes presses on to the parent flow
 * state. FMShardInventory holds the scene parts and does the layout sums; FVShardInventory decides
 * what is listed and when. RefreshView builds the list m_shownShards, and TryAddTile later makes
 * the tiles one by one in the same order, so tile n belongs to entry n. The tiles in sight are
 * revealed while the screen is presented, and the rest follow during interactive updates. While
 * the tutorial runs, m_tutorialTile marks the one tile that accepts a press.
 */
#include "game/world_ui/shards/shard_inventory_view.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "game/rewards/ceremonies/reward_collected_mono.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/world_ui/shards/shard_introductions.h"
#include "game/world_ui/shards/shard_inventory_ui_element.h"
#include "game/world_ui/shards/shard_inventory_ui_element_initialiser.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/account/game_account_service.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/runtime/avatar_utils.h"
#include "rules/conditions/types/level_prerequisites.h"
#include "rules/framework/game_message_service.h"

namespace world_ui {

static const engine::Registered<FMShardInventory> s_shardInventory;

void FMShardInventory::TabButton::Describe(engine::Fields& f) { f("Button", Button)("Selected", Selected)("Deselected", Deselected); }

void FMShardInventory::Describe(engine::Fields& f) {
    FMArbitratedWorldPopup::Describe(f);
    f("ShardInventoryElement", ShardInventoryElement)("ShardInventoryContainer", ShardInventoryContainer)("InventoryAtlas", InventoryAtlas);
    f("Tabs", m_tabs)("GridLayout", m_gridLayout)("ScrollView", m_scrollView)("DefaultBottomPadding", m_defaultBottomPadding);
    f("NothingYet", m_nothingYet);
    f("PrerequisitesUnmetPanel", m_prerequisitesUnmetPanel)("PrerequisitesUnmetText", m_prerequisitesUnmetText);
    f("PrerequisitesMetConditionalObjects", m_prerequisitesMetConditionalObjects)("LockedTileToolTipAnimMono", LockedTileToolTipAnimMono);
}

std::unique_ptr<framework::FlowView> FMShardInventory::CreateFlowView() { return std::make_unique<FVShardInventory>(*this); }

// The button of the open tab stops responding, so pressing it can't rebuild the same list.
void FMShardInventory::FocusTab(ShardInventoryTab tab) {
    for (const auto& [id, button] : m_tabs) {
        button.Button->SetLocalState(id == tab ? framework::FlowInputState::Unresponsive : framework::FlowInputState::Interactive);
        button.Selected->SetActive(id == tab);
        button.Deselected->SetActive(id != tab);
    }
}

// The panel and the grid exclude each other: while the panel is up, the scroll view is inactive
// and no tile can be seen.
void FMShardInventory::SetPrerequisitesUnmetVisibility(bool isVisible) {
    m_prerequisitesUnmetPanel->SetActive(isVisible);
    m_scrollView->Object().SetActive(!isVisible);
    for (const auto& object : m_prerequisitesMetConditionalObjects) object->SetActive(!isVisible);
}

void FMShardInventory::ShowUnlockLevel(int level) {
    m_prerequisitesUnmetText->LocaliseWithKey("Info[Shards_UnlocksAtLevel]", {std::to_string(level)});
}

// Movement is stopped first, or a scroll still under way could carry the content off its new
// position.
void FMShardInventory::ZeroScrollViewPosition() {
    m_scrollView->StopMovement();
    m_scrollView->SetVerticalPosition(1);
}

void FMShardInventory::SetScrollable(bool isScrollable) { m_scrollView->SetVertical(isScrollable); }

// The safe area is in screen pixels and the padding in canvas units, hence the division: 60 pixels
// at a scale of 2 add 30 units. The object must sit under a canvas.
float FMShardInventory::BottomRoom() const {
    return m_defaultBottomPadding + GetEngine().GetScreen().SafeArea().min.y / Object().FindInParents<engine::Canvas>()->ScaleFactor();
}

// Sizes the content for the full list, including tiles not made yet, so the scroll range doesn't
// grow as they arrive. With 3 columns, 7 tiles need 3 rows and 2 gaps. An empty list gives 0 rows,
// and the max keeps the gaps from becoming -1.
void FMShardInventory::UpdateScrollViewContentHeight(int count) {
    m_nothingYet->SetActive(count == 0);
    const engine::GridLayout& grid = *m_gridLayout;
    const float rows = std::ceil(static_cast<float>(count) / static_cast<float>(std::max(grid.ConstraintCount(), 1)));
    engine::RectPlacement placement = m_scrollView->Content()->Placement();
    placement.sizeDelta.y = grid.CellSize().y * rows + grid.Spacing().y * std::max(rows - 1, 0.f) + BottomRoom() +
                            static_cast<float>(grid.GetPadding().top + grid.GetPadding().bottom);
    m_scrollView->Content()->SetPlacement(placement);
}

// Rounds up, so a row that is partly in sight counts in full. A height of 1000 with cells of 280
// and gaps of 20 gives 3.33, so 4 rows, or 12 tiles in 3 columns.
int FMShardInventory::TilesInSight() const {
    const engine::GridLayout& grid = *m_gridLayout;
    const float height = m_scrollView->Viewport().LocalRect().Size().y - BottomRoom() - static_cast<float>(grid.GetPadding().top);
    return static_cast<int>(std::ceil(height / (grid.CellSize().y + grid.Spacing().y))) * grid.ConstraintCount();
}

// The buttons are given this object's address, so a Tile must not move in memory. That is why the
// view keeps each one behind a unique_ptr, and growing the list leaves them in place.
FVShardInventory::Tile::Tile(FVShardInventory& view, ShardInventoryUIElement& element, events::ShardKey key, bool isLocked)
    : view(view), element(element), key(std::move(key)), isLocked(isLocked) {
    if (element.ClaimButton) element.ClaimButton->Clicked().Add(this, &Tile::OnClaimPressed);
    if (element.InfoButton) element.InfoButton->Clicked().Add(this, &Tile::OnInfoPressed);
}

FVShardInventory::FVShardInventory(FMShardInventory& mono) : hud::FVTabScreen(mono), m_mono(mono) { m_remainActiveInBackground = true; }

// Old tiles go before the list changes, since tiles and entries are matched by position. Stacks
// with shards come first and locked tokens last. No tile is made here; TryAddTile does that later.
void FVShardInventory::RefreshView() {
    ClearElements();
    m_mono.FocusTab(m_currentShardTab);
    m_shownShards.clear();
    for (const events::Shard& shard : CountedShards()) m_shownShards.push_back({shard, /*isLocked*/ false});
    for (const events::Shard& shard : LockedShards()) m_shownShards.push_back({shard, /*isLocked*/ true});
    std::erase_if(m_shownShards, [this](const ShownShard& shown) { return !IsOfTab(shown.shard); });
    m_mono.UpdateScrollViewContentHeight(m_shownShards.Count());
    m_mono.ZeroScrollViewPosition();
}

// Compares the two enums by number, so each tab other than All must keep the same value as its
// shard type.
bool FVShardInventory::IsOfTab(const events::Shard& shard) const {
    return m_currentShardTab == ShardInventoryTab::All || static_cast<int>(m_currentShardTab) == static_cast<int>(shard.ShardType());
}

// Sorts by progress, highest first. An owned token gets the lowest possible value and so lands at
// the end, even if its shards would fill another set. The sort is stable, so equal stacks keep the
// order of the inventory.
engine::List<events::Shard> FVShardInventory::CountedShards() const {
    account::GameAccount& account = m_services->accountService->Account();
    engine::List<events::Shard> shards;
    for (const auto& [key, shard] : account.ShardsSystem().ShardInventory().Shards()) {
        if (shard.Count() != 0) shards.Add(shard);
    }
    std::ranges::stable_sort(shards, std::greater(), [&](const events::Shard& shard) {
        const bool isOwned =
            shard.ShardType() == events::ShardTypeEnum::Consumable && account.PlayerToken().HasPlayerToken(shard.ItemName());
        return isOwned ? std::numeric_limits<float>::lowest() : m_services->shardsService->GetClaimableProgress(shard);
    });
    return shards;
}

// Lists the tokens that the player neither owns nor has shards for. CountedShards leaves out empty
// stacks, so no stack appears in both lists.
engine::List<events::Shard> FVShardInventory::LockedShards() const {
    account::GameAccount& account = m_services->accountService->Account();
    // A copy, so the empty stacks added below never reach the player's inventory.
    account::ShardInventory::ShardMap stacks = account.ShardsSystem().ShardInventory().Shards();
    for (const account::BoardTokenEnum token : board::AvatarUtils::UnlockableTokens()) {
        const events::ShardKey key{board::AvatarUtils::BuildTokenIdentifier(engine::EnumName(token)), 1};
        stacks.TryAdd(key, {events::ShardTypeEnum::Consumable, key, 0});
    }
    engine::List<events::Shard> shards;
    for (const auto& [key, shard] : stacks) {
        const bool isEmptyToken = shard.ShardType() == events::ShardTypeEnum::Consumable && shard.Count() == 0;
        if (isEmptyToken && !account.PlayerToken().HasPlayerToken(key.RewardID)) shards.Add(shard);
    }
    return shards;
}

// The number of tiles made so far is the index of the next entry. Returns false once each entry
// has its tile, so it can be called on every update.
bool FVShardInventory::TryAddTile() {
    if (m_activeShardElements.size() >= m_shownShards.size()) return false;
    const auto& [shard, isLocked] = m_shownShards[m_activeShardElements.size()];
    auto& element =
        *m_services->stage->Create(*m_mono.ShardInventoryElement, &*m_mono.ShardInventoryContainer).Find<ShardInventoryUIElement>();
    ShardInventoryUIElementInitialiser::Initialise(element, shard, *m_mono.InventoryAtlas, *m_services, isLocked);
    // Tiles made during the presentation start out invisible, and RevealTiles shows them in turn.
    // Later ones are visible at once.
    element.SetVisibility(CurrentState() == State::Interactive);
    m_activeShardElements.Add(std::make_unique<Tile>(*this, element, shard.Key(), isLocked));
    return true;
}

// The list is emptied before the first object is destroyed, so a lookup made meanwhile can't find
// a dying tile.
void FVShardInventory::ClearElements() {
    for (const auto& tile : std::exchange(m_activeShardElements, {})) tile->element->Object().DestroyNow();
}

// Null also for a shard that is listed but whose tile hasn't been made yet, so callers have to
// check.
engine::Maybe<ShardInventoryUIElement> FVShardInventory::TryGetElement(const events::ShardKey& key) const {
    const auto tile = std::ranges::find(m_activeShardElements, key, &Tile::key);
    return tile == m_activeShardElements.end() ? nullptr : (*tile)->element.Get();
}

void FVShardInventory::StateEntry_Presenting() {
    const account::ShardSystemService& shards = *m_services->shardsService;
    SetObjectActive(true);
    m_mono.LockedTileToolTipAnimMono->Object().SetActive(false);
    m_mono.SetPrerequisitesUnmetVisibility(!shards.PrerequisitesMet());
    // The text is filled in only if the prerequisites name a level.
    if (const auto level = conditions::MatchLevelOf(shards.ShardSystemSettingsProvider().GetSettings().Prerequisites))
        m_mono.ShowUnlockLevel(*level);
    ShowAll();
    // The first tile is made now instead of in RevealTiles, because the tutorial check below has
    // to look at its claim button.
    TryAddTile();
    // The tutorial begins only if the first tile can be claimed. Otherwise the player would be locked in, since it allows nothing
    // else.
    const auto first = m_activeShardElements.empty() ? nullptr : m_activeShardElements.front()->element.Get();
    if (IsShardTutorialDue(shards) && first && first->ClaimButton && first->ClaimButton->Object().IsActive()) m_tutorialTile = first;
    m_mono.SetScrollable(!m_tutorialTile);  // in the tutorial only one tile can be pressed, so it has to stay in sight
    // Paired with the Remove in StateExit_Dismissing. From here on the list follows the inventory,
    // even while tiles are still being made.
    m_services->accountService->Account().ShardsSystem().ShardAdded.Add(this, &FVShardInventory::OnShardAdded);
    hud::FVTabScreen::StateEntry_Presenting();
}

// With unmet prerequisites the grid is hidden, so there is nothing to reveal and
// "ShardInventoryReady" isn't sent.
engine::Routine FVShardInventory::PresentSequence() {
    if (!m_services->shardsService->PrerequisitesMet()) return hud::FVTabScreen::PresentSequence();
    return foundation::RoutineUtils::Together(hud::FVTabScreen::PresentSequence(), RevealTiles());
}

// Shows the tiles that fit in sight one after another, then starts the lesson if there is one. The
// claim button of the lesson's tile stays disabled until the tile has been lifted, so it can't be
// pressed halfway.
engine::Routine FVShardInventory::RevealTiles() {
    if (m_tutorialTile) m_tutorialTile->SetClaimButtonInteractivity(false);
    float untilNext = k_initialItemPresentationDelay;
    for (int next = 0; next < std::min(m_shownShards.Count(), m_mono.TilesInSight()); ++next) {
        // Time overshot in a long frame is carried over. With a delay of 0.1 and a frame of 0.25,
        // untilNext falls to -0.15, and adding 0.1 leaves -0.05, so the next tile appears in the
        // same frame and the pace holds.
        for (; untilNext > 0; untilNext -= m_mono.GetEngine().Time().Delta()) co_yield engine::k_nextFrame;
        // The first tile exists already, so it is skipped here; the others are made when their
        // turn comes.
        if (next == m_activeShardElements.Count()) TryAddTile();
        ShardInventoryUIElement& element = *m_activeShardElements[static_cast<std::size_t>(next)]->element;
        element.PlayPresentAnimation();
        element.SetVisibility(true);
        untilNext += k_delayBetweenDisplayItemPresentation;
    }
    // Sent once the last tile in sight has started to appear, without waiting for the animations
    // to end.
    m_services->gameMessageService->ReceiveCeremonyEndedMessage("ShardInventoryReady");
    for (const auto& tile : m_activeShardElements) {
        while (tile->element->IsAnimationPlaying()) co_yield engine::k_nextFrame;
    }
    if (!m_tutorialTile) co_return;
    // Comes after the wait, so the tile is lifted when the tiles have come to rest.
    m_tutorialTile->ShowAboveAllUI();
    m_tutorialTile->SetClaimButtonInteractivity(true);
}

// Runs again each time the screen regains control. The claimed key is taken out and cleared in one
// step, so the tick plays once for a claim and not on every return.
void FVShardInventory::StateEntry_Interactive() {
    hud::FVTabScreen::StateEntry_Interactive();
    // Shuts off input for the whole view. OnShardClaimButtonPressed makes an exception for the
    // lesson's tile.
    if (m_tutorialTile) SetInputState(framework::FlowInputState::Unresponsive);
    // The player may be back from the popup of a figure that he has just claimed.
    const events::ShardKey claimed = std::exchange(m_lastClaimedShard, {});
    const auto element = TryGetElement(claimed);
    if (!element) return;
    // The shards may be enough for another set, but a figure is won only once.
    if (!m_services->accountService->Account().PlayerToken().HasUnlocked(claimed.RewardID)) return;
    element->PlayTickAnimation();
    element->SetClaimButtonVisibility(false);
    // Hiding the claim button has just enabled this one, so it must be switched off afterwards.
    element->SetInfoButtonInteractibility(false);
}

// Makes at most one tile per update, which spreads the cost of a long list over many frames. These
// tiles are visible from the start, so they jump in instead of being presented.
void FVShardInventory::StateUpdate_Interactive() {
    hud::FVTabScreen::StateUpdate_Interactive();
    if (TryAddTile()) m_activeShardElements.back()->element->PlayJumpAnimation();
}

// Uses the event's shard only for its key and reads the full stack from the inventory, which must
// already hold that key when the event fires.
void FVShardInventory::OnShardAdded(const events::Shard& shard, account::CurrencyChangeReason, const std::string&) {
    const events::Shard held = *m_services->accountService->Account().ShardsSystem().ShardInventory().TryGetShard(shard.Key());
    const auto shown = std::ranges::find(m_shownShards, shard.Key(), [](const ShownShard& other) { return other.shard.Key(); });
    if (shown == m_shownShards.end()) {
        if (held.Count() == 0 || !IsOfTab(held)) return;
        // A new stack goes to the end, unsorted. Inserting it further up would shift the entries
        // away from the tiles already made. Its tile comes from a later TryAddTile.
        m_shownShards.push_back({held, /*isLocked*/ false});
        m_mono.UpdateScrollViewContentHeight(m_shownShards.Count());
        return;
    }
    // The entry is updated even if it has no tile yet, so the tile will be built with the current
    // count.
    shown->shard = held;
    const auto element = TryGetElement(shard.Key());
    // The lesson's tile keeps its button, the only one that leads on.
    if (element && element != m_tutorialTile.Get())
        ShardInventoryUIElementInitialiser::Initialise(*element, shown->shard, *m_mono.InventoryAtlas, *m_services, shown->isLocked);
}

// Ignores presses unless the view is interactive. During the lesson the view's input is off, so
// the lesson's tile is let through by identity. Its press ends the lesson: the tile drops back,
// and scrolling and input return.
void FVShardInventory::OnShardClaimButtonPressed(const Tile& tile) {
    const bool isAskedFor = m_tutorialTile && m_tutorialTile == tile.element;
    if (CurrentState() != State::Interactive || (!isAskedFor && InputState() != framework::FlowInputState::Interactive)) return;
    if (isAskedFor) std::exchange(m_tutorialTile, nullptr)->RemoveSortingOverride();
    m_mono.SetScrollable(true);
    SetInputState(framework::FlowInputState::Interactive);
    // Kept for StateEntry_Interactive, which ticks the tile if a figure was won. OnShardClaimed
    // clears it when the reward is collected on the tile itself.
    m_lastClaimedShard = tile.key;
    SendMessageToParentFlowState(std::make_shared<ShardInteractionFlowMessage>(tile.key, ShardInteractionFlowMessage::k_shardClaimMessage));
}

void FVShardInventory::OnShardInfoButtonPressed(const Tile& tile) {
    using Message = ShardInteractionFlowMessage;
    // Info requests are dropped for as long as the tutorial is due.
    if (IsShardTutorialDue(*m_services->shardsService)) return;
    SendMessageToParentFlowState(
        std::make_shared<Message>(tile.key, tile.isLocked ? Message::k_shardLockedMessage : Message::k_shardInfoRequestMessage));
}

void FVShardInventory::ShowLockedTileToolTip() {
    m_mono.LockedTileToolTipAnimMono->Object().SetActive(true);
    m_mono.LockedTileToolTipAnimMono->GoToState("ShardLocked");
}

// Plays the reward on the tile itself, after the claim: shard is what is left of the stack.
// Without a collected set or a tile it does nothing, and m_lastClaimedShard stays for the next
// interactive entry.
void FVShardInventory::OnShardClaimed(const events::Shard& shard, int quantityCollected) {
    const auto element = TryGetElement(shard.Key());
    if (quantityCollected <= 0 || !element) return;
    m_lastClaimedShard = {};
    ShardInventoryUIElementInitialiser::Initialise(*element, shard, *m_mono.InventoryAtlas, *m_services, /*isLocked*/ false);
    ShardInventoryUIElementInitialiser::InitialiseRewardCollectedCeremony(*element, shard, *m_services, quantityCollected);
    // Initialise would show a bar for the empty stack, so this has to come after it.
    if (shard.Count() == 0) element->SetSliderVisibility(false);
    if (element->RewardCollectedCeremony) element->RewardCollectedCeremony->PlayCollectedAnimation();
    WaitForCollection(*element);
}

// Checks the tile again on every frame, since it can be destroyed while the animation plays. The
// message goes out in each case, even without a ceremony, so whoever waits for it isn't left
// hanging.
engine::Task<> FVShardInventory::WaitForCollection(engine::Ref<ShardInventoryUIElement> element) {
    while (element && element->RewardCollectedCeremony && element->RewardCollectedCeremony->IsCollectAnimationPlaying())
        co_await engine::NextFrame();
    m_services->gameMessageService->ReceiveCeremonyEndedMessage("ShardClaimed");
}

void FVShardInventory::StateEntry_Dismissing() {
    for (const auto& tile : m_activeShardElements) tile->element->StopParticleEffects();
    // The tutorial is marked as seen when the screen closes, not when the tile is pressed, and
    // saved at once so that it doesn't come back after a restart.
    if (IsShardTutorialDue(*m_services->shardsService)) {
        m_services->shardsService->SetTutorialSeen(true);
        m_services->accountService->Account().SaveOnDevice();
    }
    hud::FVTabScreen::StateEntry_Dismissing();
}

// The tiles live until the dismissal is over, so they stay in the picture while it plays. The
// handler is removed before they are destroyed, so a late shard event can't reach them.
void FVShardInventory::StateExit_Dismissing() {
    hud::FVTabScreen::StateExit_Dismissing();
    m_services->accountService->Account().ShardsSystem().ShardAdded.Remove(this, &FVShardInventory::OnShardAdded);
    ClearElements();
}

}  // namespace world_ui
