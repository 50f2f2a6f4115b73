#pragma once

#include "engine/base/routine.h"
#include "game/events/board_collection/board_collection_event.h"
#include "game/events/ui/collecting_medallion.h"
#include "game/hud/medallions/medallion_input.h"
#include "kit/presentation/hud_widgets/progress_bar_view.h"

namespace engine {
class Label;
}

namespace hud {
class MedallionFadeOverrideMono;
}

namespace events {

// The button of the medallion. It opens the introduction until the first reward is reached, the rewards from then on, and the farewell at
// the end.
class FIBoardCollectionMedallion : public hud::FIEventMedallion {
public:
    engine::Ref<events::BoardCollectionEvent> BoardCollectionEvent;

    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override;
};

class BoardCollectionMedallionMono : public CollectingMedallionMono {
public:
    engine::Ref<FIBoardCollectionMedallion> Button;
    engine::Ref<presentation::ProgressBarMono> ProgressBarMono;
    engine::Ref<hud::MedallionFadeOverrideMono> MedallionFadeOverride;

    void SetRewardsClaimablePip(int rewards);
    // Shows "open" in place of the countdown.
    void SetOpenLabelVisible(bool isVisible);
    void PlayOpenLabelVisibleAnimation(bool isVisible) { GoToState(isVisible ? "CallToAction" : "Idle"); }

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_claimableRewardsRoot, m_openLabelRoot, m_timerLabelRoot;
    engine::Ref<engine::Label> m_claimableRewardsText;
};

// Shows the way to the next reward, and asks to be opened while rewards wait there.
class BoardCollectionMedallionView : public CollectingMedallionView {
public:
    BoardCollectionMedallionView(BoardCollectionMedallionMono& mono, BoardCollectionEvent& event,
                                 const world::WorldSceneServices& services);

    MedallionCeremonyType CeremonyType() const override { return MedallionCeremonyType::BoardCollectionEvent; }

    // Bring the medallion back for the tokens that fly to it, and let it go again: while the player's figure moves, the rest of the
    // HUD has faded.
    void FadeMedallionIn();
    void FadeMedallionOut() { m_isFadingOut = true; }
    // Whether the bar fills or the medallion fades. The board waits for both.
    bool GetIsAnimatingProgress() const;

protected:
    void UpdateBadges() override;

private:
    void UpdateRewardsClaimableVisuals();
    void OnProgressMade();
    // Fills the bar reward by reward, up to the event's progress.
    engine::Routine FillProgressBar();

    const engine::Ref<BoardCollectionMedallionMono> m_collectionMono;
    const engine::Ref<BoardCollectionEvent> m_collection;
    presentation::ProgressBarView m_progressBarView;
    engine::Routine m_progressSequence;
    bool m_isAnimatingProgressSequence = false;
    int m_lastProgress;  // the progress that the bar has shown
    bool m_isOverridingOpenLabelVisibility = false;
    bool m_isFadingOut = false;
};

class BoardCollectionMedallionKind
    : public MedallionKindOf<BoardCollectionEvent, BoardCollectionMedallionMono, BoardCollectionMedallionView> {
public:
    engine::List<Look> LooksOf(const IEvent& event, const world::WorldSceneServices& services) const override;
};

}  // namespace events
