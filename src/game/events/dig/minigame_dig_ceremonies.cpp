/*
 * Plays the steps that follow a completed dig stage: a delayed action, the showing of the tier's
 * rewards and the flight of its tokens. The delayed action and the flight are driven by a timer in
 * Update, while the showing of rewards is a routine that is resumed step by step. The latter two
 * place their objects in the popup's ceremony layer and take the index of the next tier, so the
 * tier just finished is at index - 1. A flight's path is worked out once in Play, and Update then
 * only looks up points on it.
 */
#include "game/events/dig/minigame_dig_ceremonies.h"

#include <glm/geometric.hpp>

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "game/events/dig/minigame_dig_event.h"
#include "game/events/dig/minigame_dig_main_popup_mono.h"
#include "game/events/dig/minigame_dig_top_panel.h"
#include "game/events/ui/reward_tiers_display.h"
#include "game/rewards/ceremonies/tiered_reward_presentation_ceremony.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "kit/foundation/maths/spline_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/widgets/scroll_view_animator.h"
#include "rules/events/event_items.h"

namespace events {

static const engine::Registered<MinigameDigCurrencyStreamMono> s_digCurrencyStream;

static glm::vec3 MiddleOfWidget(const engine::SceneObject& widget) { return widget.ToWorld({widget.LocalRect().Centre(), 0}); }

void TimedStepCeremony::Play() {
    m_timer = 0;
    ++m_queuedSteps;
    m_isPlaying = true;
}

bool TimedStepCeremony::Update(float seconds) {
    // The time is added only while the ceremony plays. The timer is not reset after a step, so
    // with a delay of 0.5 and two queued steps, updates of 0.3 seconds make the first step on the
    // second update and the other on the third, without a new delay.
    if (!m_isPlaying || (m_timer += seconds) < m_delay) return false;
    if (m_queuedSteps > 0) {
        // Lowered before the step is made, so that a step which calls Play itself queues a further
        // one.
        --m_queuedSteps;
        m_step();
    }
    // With no steps left, later updates only ask m_isBusy. True is returned just once, by the
    // update that ends the ceremony.
    m_isPlaying = m_queuedSteps > 0 || (m_isBusy && m_isBusy());
    return !m_isPlaying;
}

MiniGameDigRewardsClaimCeremony::MiniGameDigRewardsClaimCeremony(FMMinigameDigMainPopup& popup, int grandPrizeIndex,
                                                                 std::function<void()> refreshGrandPrizeItemState)
    : m_popup(popup), m_grandPrizeIndex(grandPrizeIndex), m_refreshGrandPrizeItemState(std::move(refreshGrandPrizeItemState)) {}

// Where a tier's rewards appear: above the tier, but with room for several items on both sides. The grand prize stands at the
// screen's edge.
glm::vec3 MiniGameDigRewardsClaimCeremony::PlaceOfRewards(int position) const {
    const engine::SceneObject& landscape = m_popup.TopPanel->Object();
    // The limits are applied in the panel's own space. With a width of 1000 and a cell of 200
    // there is room for 300 to either side, so a tier at x = 450 gets its rewards at 300. A cell
    // must not be wider than half the panel, as std::clamp needs ordered limits.
    const float room = landscape.LocalRect().Size().x / 2 - m_popup.RewardCeremonyConfig->MultiRewardCellSize;
    glm::vec3 place = landscape.ToLocal(MiddleOfWidget(m_popup.TierItem(position).Object()));
    place.x = std::clamp(place.x, -room, room);
    return landscape.ToWorld(place);
}

// The rewards are taken by value because the routine outlives the call that starts it; a reference
// could dangle after the first pause. The user cannot scroll from here until the last line, so
// that the tier stays where the rewards were placed.
engine::Routine MiniGameDigRewardsClaimCeremony::PresentScrollingRewards(rewards::RewardItems rewards, int index) {
    m_popup.ScrollViewAnimator->SetUserScrollAbility(false);
    m_popup.RewardTiersDisplay->MarkRewardAtIndexClaimed(index - 1);
    m_popup.RewardTiersDisplay->MarkRewardAtIndexUnlocked(index);
    m_refreshGrandPrizeItemState();

    // A bare object that marks the place for the presentation. It has to live until the
    // presentation has finished and is destroyed right after.
    engine::SceneObject& origin = m_popup.Object().GetStage().Create("Reward", m_popup.CeremonyLayer.Get());
    origin.SetPosition(PlaceOfRewards(index - 1));
    const rewards::TieredRewardPresentationCeremony presentation{m_popup.RewardElementTemplate, origin, m_popup.RewardCeremonyConfig,
                                                                 m_popup.InventoryAtlas};
    co_yield presentation.Play(std::move(rewards));
    origin.Destroy();

    // With the grand prize at index 5, the list scrolls for indices 0 to 3 and stays put from 4
    // on.
    if (index >= 0 && index + 1 < m_grandPrizeIndex) {
        co_yield m_popup.ScrollViewAnimator->HorizontalScrollToTargetIndex(index);
    }
    m_popup.ScrollViewAnimator->SetUserScrollAbility(true);
}

void MinigameDigCurrencyStreamMono::Describe(engine::Fields& f) {
    CurrencyStreamMono::Describe(f);
    f("CurrencyLabel", CurrencyLabel);
}

void MinigameDigEventCurrencyClaimCeremony::Play(int index, const rewards::RewardItems& rewards,
                                                 const engine::SceneObject& travelTransform) {
    const auto tokens = std::ranges::find(rewards, MinigameDigEvent::k_progressCollectibleId, &inventory::ItemBase::ItemName);
    // Leaves before anything is touched, so a token that is still flying goes on. With tokens in
    // the reward, the old one is destroyed and the new flight replaces it.
    if (tokens == rewards.end()) return;
    if (m_view) m_view->Object().Destroy();
    BuildPath(m_popup.CeremonyLayer->ToLocal(MiddleOfWidget(m_popup.TierItem(index - 1).Object())), travelTransform);

    engine::SceneObject& view = m_popup.Object().GetStage().Create(*m_popup.CurrencyStreamTemplate, m_popup.CeremonyLayer.Get());
    m_view = view.Find<MinigameDigCurrencyStreamMono>().Get();
    m_view->SetSprite(m_popup.InventoryAtlas->GetSpriteForItem(tokens->get()), 0);
    if (const auto* const currency = dynamic_cast<const EventCurrencyItem*>(tokens->get())) {
        m_view->CurrencyLabel->SetText(std::to_string(currency->Amount()));
    }
    m_timer = 0;
    Enter(States::Active);
    // Puts the token on its start at once, so that it is not seen elsewhere before the first
    // Update.
    view.SetLocalPosition(m_pathPoints.front());
}

void MinigameDigEventCurrencyClaimCeremony::Enter(States state) {
    m_fsm.ForceState(state);
    // Raises the events set up on the view for this state, so m_view must be set before Enter is
    // called.
    for (const auto& change : m_view->StateChangeEvents()) {
        if (change.state == state) change.engineEvent.Raise();
    }
}

void MinigameDigEventCurrencyClaimCeremony::BuildPath(const glm::vec3& start, const engine::SceneObject& target) {
    const MinigameDigEventCurrencyCollectionCeremonyConfig& config = m_popup.EventCurrencyCollectionCeremonyConfig;
    const glm::vec3 end = m_popup.CeremonyLayer->ToLocal(target.ToWorld({target.LocalRect().Size() * glm::vec2(0.25f, -0.5f), 0}));
    constexpr int k_mostSteps = 100;
    const int steps = std::clamp(config.SplineStepsCount, 1, k_mostSteps);
    // The middle point lies halfway across and MaxHeight above the start, whatever the height of
    // the end: from (0, 0) to (400, 300) with a MaxHeight of 200 it is (200, 200).
    const glm::vec3 wayPoints[] = {start, {(start.x + end.x) / 2, start.y + config.MaxHeight, 0}, end};
    m_pathPoints = foundation::SplineUtils::BuildPathC2Continuity(wayPoints, steps, config.JoiningCPOffset);
    m_pathPoints.insert(m_pathPoints.begin(), start);
    // Running lengths, one per point, so both vectors must keep the same size and order for
    // PointOnPath.
    m_distances = {0};
    for (std::size_t i = 1; i < m_pathPoints.size(); ++i) {
        m_distances.push_back(m_distances.back() + glm::distance(m_pathPoints[i - 1], m_pathPoints[i]));
    }
}

glm::vec3 MinigameDigEventCurrencyClaimCeremony::PointOnPath(float share) const {
    const float distance = std::max(share, 0.f) * m_distances.back();
    // Finds the first point beyond the distance. With lengths 0, 3 and 10, a share of 0.5 means 5,
    // which lies 2/7 of the way from the second point to the third. Points at the same place are
    // skipped, so the division below is never by zero. A share of 1 or more finds none and gives
    // the last point.
    const auto next = static_cast<std::size_t>(std::ranges::upper_bound(m_distances, distance) - m_distances.begin());
    if (next == m_distances.size()) return m_pathPoints.back();
    const float along = (distance - m_distances[next - 1]) / (m_distances[next] - m_distances[next - 1]);
    return glm::mix(m_pathPoints[next - 1], m_pathPoints[next], along);
}

bool MinigameDigEventCurrencyClaimCeremony::Update(float seconds) {
    if (!m_view) return false;
    if (m_fsm.IsInState(States::Active)) {
        const MinigameDigEventCurrencyCollectionCeremonyConfig& config = m_popup.EventCurrencyCollectionCeremonyConfig;
        m_timer += seconds;
        // A duration of 0 gives a share of 1 at once and is never divided by. The curve bends only
        // the position; the end of the flight depends on the plain share.
        const float share = m_timer < config.TravelDuration ? m_timer / config.TravelDuration : 1;
        m_view->Object().SetLocalPosition(PointOnPath(config.TravelCurve.IsEmpty() ? share : config.TravelCurve.Evaluate(share)));
        if (share >= 1) Enter(States::Deactivating);
        return false;
    }
    // After the flight the view stays until its animation has ended. m_view is emptied as the
    // object is destroyed, so IsPlaying turns false and true is returned once.
    if (m_view->Animation() && m_view->Animation()->IsPlaying()) return false;
    std::exchange(m_view, {})->Object().Destroy();
    return true;
}

}  // namespace events
