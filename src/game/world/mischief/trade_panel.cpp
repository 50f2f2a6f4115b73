/*
 * Shows an offer and, if both items are shards, plays the trade as shards flying across the
 * canvas. SetupRewards fills both sides and makes a shard view for each; ShowGhosts then creates a
 * ghost per side, and PlayTradeCeremony hides the ghosts and runs one stream after the other. The
 * ceremony uses the views and ghosts without checking them, so both earlier calls must have been
 * made for a trade. DestroyGhosts removes the ghosts in the end. The counts shown are worked out
 * here and are not written to the account.
 */
#include "game/world/mischief/trade_panel.h"

#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/scene/template.h"
#include "engine/ui/slider.h"
#include "game/events/ui/multi_reward_display.h"
#include "game/framework/world_scene_services.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "game/world/camera/world_camera_service.h"
#include "game/world/mischief/trade_shard_ghost_view_mono.h"
#include "game/world_ui/shards/shard_inventory_ui_element.h"
#include "game/world_ui/shards/shard_reward_ui_element_mono.h"
#include "game/world_ui/shards/shard_reward_ui_element_view.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/runtime/avatar_presenters.h"

namespace world {

static const engine::Registered<TradePanelMono> s_tradePanel;

void TradePanelMono::Side::Describe(engine::Fields& f) {
    f("ShardReward", ShardReward)("RewardMono", RewardMono)("ProgressBar", ProgressBar)("Reward", Reward);
    f("ShardContainer", ShardContainer)("ShardContainerRoot", ShardContainerRoot)("StreamSource", StreamSource);
}

void TradePanelMono::Describe(engine::Fields& f) {
    f("Give", Give)("Get", Get)("AcceptButton", AcceptButton)("TradeViewAnimMono", TradeViewAnimMono)("InventoryAtlas", InventoryAtlas);
    f("DelayBetweenStreamItems", DelayBetweenStreamItems)("StreamDuration", StreamDuration)("DelayBeforeOutroAnim", DelayBeforeOutroAnim);
    f("StreamTargetOffset", StreamTargetOffset)("ControlPoint1", ControlPoint1)("ControlPoint2", ControlPoint2)("EaseType", EaseType);
}

// The signs, -1 for giving and 1 for getting, let ShowShard and Stream serve both sides with the
// same code. The panel stays hidden until SetupRewards.
TradePanelView::TradePanelView(TradePanelMono& mono, WorldSceneServices& services)
    : m_mono(mono), m_services(services), m_give{mono.Give, -1}, m_get{mono.Get, 1} {
    mono.Object().SetActive(false);
    mono.AcceptButton->SetActive(false);
}

// Defined here because the unique_ptr in ShownSide needs the complete view type to delete it, and
// the header merely declares that type.
TradePanelView::~TradePanelView() = default;

void TradePanelView::SetupRewards(const inventory::ItemPtr& giveItemBase, const inventory::ItemPtr& takeItemBase) {
    // One item that is no shard is enough to show both sides as plain rewards, without the accept
    // button.
    const bool areShards = dynamic_cast<events::Shard*>(giveItemBase.get()) && dynamic_cast<events::Shard*>(takeItemBase.get());
    for (const auto& [side, item] : {std::pair(&m_give, giveItemBase), std::pair(&m_get, takeItemBase)}) {
        side->mono.ShardReward->Object().SetActive(areShards);
        side->mono.Reward->Object().SetActive(!areShards);
        areShards ? ShowShard(*side, item) : side->mono.Reward->SetRewardToDisplay({item}, 1);
    }
    m_mono->Object().SetActive(true);
    m_mono->AcceptButton->SetActive(areShards);
}

void TradePanelView::ShowShard(ShownSide& side, const inventory::ItemPtr& item) {
    const auto shard = std::static_pointer_cast<const events::Shard>(item);
    const account::ShardSystemService& shards = *m_services.shardsService;
    side.before = shards.GetShardsCount(shard->Key());
    // Calculated as double so that the sum can't overflow an int, and kept at 0 or above: 3 shards
    // less 5 give 0, not -2.
    side.after = engine::ToInt(std::max(0.0, static_cast<double>(side.before) + side.sign * shard->Count()));
    // At least 1, as the bar's value is divided by it.
    side.requirement = std::max(shards.GetCountRequirement(shard->Key()), 1);

    // Hides the duration that an earlier offer has shown.
    side.mono.ShardReward->ShardInventoryUIElement->RewardUIElement->SetVisibility(false);
    const world_ui::ShardRewardUIElementView::Services services{shards, *m_services.localisationService,
                                                                m_services.accountService->Account().ShardsSystem().ShardInventory()};
    side.view = std::make_unique<world_ui::TradeShardRewardUIElementView>(
        shard, *side.mono.ShardReward, *side.mono.RewardMono, m_mono->InventoryAtlas->GetSpriteForItem(*shard), services, side.sign > 0);
    side.view->Start();
    side.view->ResetView();
    // 4 shards, 1 given away and a requirement of 10 set the bar to 3 / 10 = 0.3.
    side.mono.ProgressBar->SetValue(static_cast<float>(side.after) / static_cast<float>(side.requirement));
}

void TradePanelView::ShowGhosts() {
    if (!HasTrade()) return;
    for (ShownSide* side : {&m_give, &m_get}) {
        engine::SceneObject& ghost = m_services.stage->Create(*side->mono.ShardContainer, &*side->mono.ShardContainerRoot);
        // Kept so that the ceremony and DestroyGhosts can reach the ghost. Another call would
        // replace it, so destroy the old ones first.
        side->ghost = ghost.Find<presentation::TradeShardGhostViewMono>().Get();
        side->ghost->Darken();
    }
    m_mono->TradeViewAnimMono->GoToState("Play");
}

void TradePanelView::DestroyGhosts() {
    for (const ShownSide* side : {&m_give, &m_get}) {
        // Without a trade ShowGhosts has created nothing, and the refs are empty.
        if (side->ghost) side->ghost->DestroyView();
    }
}

engine::Task<> TradePanelView::PlayTradeCeremony(board::GameAvatarPresenter& player, board::GameAvatarPresenter& opponent) {
    m_mono->TradeViewAnimMono->GoToState("Stop");
    for (const ShownSide* side : {&m_give, &m_get}) side->ghost->Hide();
    // One after the other, because both streams share m_receiver and m_arrivalAnimation.
    co_await Stream(m_give, opponent, "Avatar_SocialPayoutOpponent");
    co_await Stream(m_get, player, "Avatar_SocialPayoutReceived");
    co_await engine::GameSeconds(m_mono->DelayBeforeOutroAnim);
}

engine::Task<> TradePanelView::Stream(ShownSide& side, board::GameAvatarPresenter& receiver, const char* arrivalAnimation) {
    const TradePanelMono& mono = *m_mono;
    engine::Canvas& canvas = *mono.Object().FindInParents<engine::Canvas>();
    const glm::vec2 onScreen(
        m_services.cameraService->CameraComponent().WorldToScreen(receiver.View().Position() + mono.StreamTargetOffset));
    // Scales the control points to the canvas and flips x for what the player gets: with a scale
    // of 2, (100, 50, 0) becomes (200, 100, 0) for giving and (-200, 100, 0) for getting.
    const glm::vec3 bend = (side.sign > 0 ? glm::vec3(-1, 1, 0) : glm::vec3(1)) * canvas.ScaleFactor();
    const auto flight = std::make_shared<presentation::RandomStartBezierTweenBuilder>(
        side.mono.StreamSource->Position(), 1.f, canvas.ScreenToWorld(onScreen), mono.ControlPoint1 * bend, mono.ControlPoint2 * bend,
        presentation::TweenTiming{mono.StreamDuration, 0, mono.EaseType});

    side.view->AnimateProgressBar(side.before, side.after, side.requirement);
    const events::Shard& shard = side.view->Shard();
    const auto stream =
        m_services.inventoryStreamService->Request("Shard", canvas.Object(), shard.Count(), mono.DelayBetweenStreamItems, {flight});
    if (stream) {  // with too few free icons there is no stream, and nothing flies
        // Set before the listener is added, since OnShardArrived reads both.
        m_receiver = receiver;
        m_arrivalAnimation = arrivalAnimation;
        m_services.inventoryStreamService->SetSprites(*stream, shard);
        stream->ChildStreamReachedDestination.Add(this, &TradePanelView::OnShardArrived);
    }
    while (m_services.inventoryStreamService->NumberActiveStreamSequences() > 0) co_await engine::NextFrame();
    // Reached when the service counts no active sequence at all, so another stream still running
    // would delay it too.
    side.view->DismissView();
}

void TradePanelView::OnShardArrived() {
    // Shards can land before the animation ends, as they start 0.15 seconds apart by default, so
    // it is stopped and begun anew for each.
    m_receiver->StopAnimation(m_arrivalAnimation);
    m_receiver->PlayAsyncAnim(m_arrivalAnimation);
}

}  // namespace world
