#include "game/events/board_collection/board_collection_medallion.h"

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "game/events/board_collection/board_collection_reward_popup.h"
#include "game/hud/medallions/medallion_fade_override_mono.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"

namespace events {

static const engine::Registered<FIBoardCollectionMedallion> s_boardCollectionMedallionInput;
static const engine::Registered<BoardCollectionMedallionMono> s_boardCollectionMedallion;

engine::Maybe<framework::FlowState> FIBoardCollectionMedallion::TryCreateNextFlowState(world::WorldSceneServices& services) {
    if (!BoardCollectionEvent) return {};
    events::BoardCollectionEvent& event = *BoardCollectionEvent;
    if (event.CanShowEndPopup()) return services.life->New<FSBoardCollectionEventEndPopup>(services, event);
    if (!event.CanShowStartPopup()) return services.life->New<FSBoardCollectionEventRewardPopup>(services, event);
    return services.life->New<FSBoardCollectionEventStartPopup>(services, event, /*canReturnToRewardPopup*/ false);
}

void BoardCollectionMedallionMono::Describe(engine::Fields& f) {
    CollectingMedallionMono::Describe(f);
    f("Button", Button)("ProgressBarMono", ProgressBarMono)("MedallionFadeOverride", MedallionFadeOverride);
    f("ClaimableRewardsRoot", m_claimableRewardsRoot)("ClaimableRewardsText", m_claimableRewardsText);
    f("OpenLabelRoot", m_openLabelRoot)("TimerLabelRoot", m_timerLabelRoot);
}

void BoardCollectionMedallionMono::SetRewardsClaimablePip(int rewards) {
    m_claimableRewardsRoot->SetActive(rewards > 0);
    m_claimableRewardsText->SetText(std::to_string(rewards));
}

void BoardCollectionMedallionMono::SetOpenLabelVisible(bool isVisible) {
    m_openLabelRoot->SetActive(isVisible);
    m_timerLabelRoot->SetActive(!isVisible);
}

BoardCollectionMedallionView::BoardCollectionMedallionView(BoardCollectionMedallionMono& mono, BoardCollectionEvent& event,
                                                           const world::WorldSceneServices& services)
    : CollectingMedallionView(mono, event, services),
      m_collectionMono(mono),
      m_collection(event),
      m_progressBarView({}, *mono.ProgressBarMono) {
    mono.Button->BoardCollectionEvent = event;
    event.OnRewardsClaimed.Add(this, &BoardCollectionMedallionView::UpdateRewardsClaimableVisuals);
    event.OnProgressMade.Add(this, &BoardCollectionMedallionView::OnProgressMade);
    event.OnEventTerminated.Add(this, &BoardCollectionMedallionView::DestroyMedallion);

    // The bar fills from the last reward that was reached.
    const ProgressRewardsModule& rewards = event.ProgressRewardsModule();
    const auto reached = rewards.GetPreviousRewardFromProgress(event.GetTotalProgress()).reward;
    m_lastProgress = reached ? reached->Target : 0;
    m_progressBarView.SetValue(rewards.GetNextRewardFromProgress(m_lastProgress).reward ? 0 : 1);
    mono.GoToState("In");
    OnProgressMade();
}

void BoardCollectionMedallionView::UpdateRewardsClaimableVisuals() {
    const int claimable = m_collection->GetClaimableRewards();
    m_collectionMono->SetRewardsClaimablePip(claimable);
    if (m_isOverridingOpenLabelVisibility) return;
    m_collectionMono->SetOpenLabelVisible(claimable > 0);
    m_collectionMono->PlayOpenLabelVisibleAnimation(claimable > 0);
}

// Starts to fill the bar. One that is filling already goes on to the new total by itself.
void BoardCollectionMedallionView::OnProgressMade() {
    UpdateRewardsClaimableVisuals();
    if (!std::exchange(m_isAnimatingProgressSequence, true)) m_progressSequence = FillProgressBar();
}

// The routine that fills the bar. It is only stepped while the event is there.
engine::Routine BoardCollectionMedallionView::FillProgressBar() {
    const ProgressRewardsModule& rewards = m_collection->ProgressRewardsModule();
    while (m_lastProgress < m_collection->GetTotalProgress()) {
        const auto next = rewards.GetNextRewardFromProgress(m_lastProgress).reward;
        if (!next) break;
        const auto previous = rewards.GetPreviousRewardFromProgress(m_lastProgress).reward;
        const int start = previous ? previous->Target : 0;
        const int reached = std::min(m_collection->GetTotalProgress(), next->Target);
        co_yield m_progressBarView.AnimateProgressSequence(m_lastProgress - start, reached - start, next->Target - start);
        m_lastProgress = reached;
        if (reached < next->Target) continue;
        m_collectionMono->GoToState("Filled");
        UpdateRewardsClaimableVisuals();
        if (rewards.GetNextRewardFromProgress(reached).reward) m_progressBarView.SetValue(0);
    }
}

void BoardCollectionMedallionView::FadeMedallionIn() {
    if (!m_collectionMono) return;
    m_isOverridingOpenLabelVisibility = true;
    m_isFadingOut = false;
    m_collectionMono->SetOpenLabelVisible(false);
    m_collectionMono->PlayOpenLabelVisibleAnimation(false);
    if (m_collectionMono->MedallionFadeOverride->TryFadeIn()) m_collectionMono->GoToState("InNoIdle");
}

void BoardCollectionMedallionView::UpdateBadges() {
    m_isAnimatingProgressSequence = m_progressSequence.Step();
    if (!m_isFadingOut || m_isAnimatingProgressSequence) return;
    // FadeOut is called in each frame until the medallion has gone: it does nothing before the medallion has faded in fully.
    m_collectionMono->MedallionFadeOverride->FadeOut();
    if (m_collectionMono->MedallionFadeOverride->IsRunning()) return;
    m_isFadingOut = m_isOverridingOpenLabelVisibility = false;
    UpdateRewardsClaimableVisuals();
}

bool BoardCollectionMedallionView::GetIsAnimatingProgress() const {
    return m_collectionMono && (m_isAnimatingProgressSequence || m_collectionMono->MedallionFadeOverride->IsRunning());
}

engine::List<hud::EventMedallionKind::Look> BoardCollectionMedallionKind::LooksOf(const IEvent& event,
                                                                                  const world::WorldSceneServices&) const {
    const std::string& variation = dynamic_cast<const BoardCollectionEvent&>(event).Variation();
    if (variation.empty()) return {Look{}};
    return {Look{variation}, Look{}};
}

}  // namespace events
