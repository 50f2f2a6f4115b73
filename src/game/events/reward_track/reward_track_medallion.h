#pragma once

#include "game/events/ui/event_progress_bar.h"
#include "game/hud/medallions/brisa_event_medallion_factory.h"
#include "game/hud/medallions/medallion_input.h"
#include "game/hud/medallions/timed_medallion.h"

namespace presentation {
class SpriteAtlas;
}

namespace events {

class RewardTrackEvent;

// The medallion's button. It opens the introduction until the first reward is claimed, and then the list of rewards.
class FIRewardTrackMedallion : public hud::FIEventMedallion {
public:
    engine::Ref<RewardTrackEvent> Event;

    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override;
};

// Shows what is collected, the bar of the present goal and the reward at its end. The track's popups show one too.
class RewardTrackMedallionMono : public hud::TimedMedallionMono {
public:
    engine::Ref<FIRewardTrackMedallion> Button;
    engine::Ref<framework::IFlowInput> RewardInfoButton;
    engine::Shared<presentation::SpriteAtlas> EntityTypeSpriteAtlas;
    engine::Ref<engine::Image> TargetMatchEntityImage;
    engine::Ref<engine::ClipPlayer> TargetMatchEntityAnimation;  // played when a token lands
    engine::Ref<presentation::ProgressBarMono> ProgressBarMono;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<rewards::RewardUIElementMono> RewardElementMono;
    engine::Ref<engine::ClipPlayer> RewardFlyer;
    engine::Ref<engine::ClipPlayer> RewardAnimation;
    float ProgressBarFillDelay = 1;
    float PostProgressBarFillDelay = 1;

    void SetTargetTokenImage(const std::string& objectiveType);
    void Describe(engine::Fields& f) override;
};

// Shows the progress that the player has seen, and plays the rest into its bar when the tokens of a level land.
class RewardTrackMedallionView : public hud::EventMedallionView,
                                 public hud::IInteractiveMedallionMultipleSources,
                                 public hud::IMedallionRewardCeremonyParticipant,
                                 public hud::IRewardTrackMedallion {
public:
    RewardTrackMedallionView(RewardTrackMedallionMono& mono, RewardTrackEvent& event, world::WorldSceneServices& services);

    void Update() override;
    void Release() override;
    void DestroyMedallion() override;
    bool IsProgressBarAnimating() const override { return m_isProgressBarAnimating; }

    framework::IFlowInput& FlowInputComponent() const override { return *m_trackMono->Button; }
    engine::List<framework::IFlowInput*> FlowInputComponents() const override;

    MedallionCeremonyType CeremonyType() const override { return MedallionCeremonyType::RewardTrackEvent; }
    engine::SceneObject& StreamDestinationPosition() override;
    engine::SceneObject& StreamCeremonyParent() override { return StreamDestinationPosition(); }
    engine::SceneObject& StreamSpawnPosition() override;
    float StreamSpawnRadius() const override { return std::numeric_limits<float>::denorm_min(); }
    void PlayArrivalAnimation() override {}
    void StopArrivalAnimation() override {}

private:
    void DrawBar(int progress);
    void OnTokenLanded();
    void PlayProgressBarFillCeremony();
    engine::Routine ProgressBarFillCeremony(int pending);
    engine::Task<> AnimateRewardAtEndOfBar(int goalIndex);
    void SetAnimating(bool isAnimating);
    void ShowHeldBackRewards();
    void HandleEventTerminated(bool completed);
    // Whether the bar has shown all progress. Before that, the medallion of a track that is over doesn't turn grey: a level that
    // outlasts the track still pays.
    bool IsThroughWithItsCeremony() const { return m_totalPendingProgress <= 0 && !m_isProgressBarAnimating; }

    const engine::Ref<RewardTrackMedallionMono> m_trackMono;
    const engine::Ref<RewardTrackEvent> m_track;
    world::WorldSceneServices& m_services;
    presentation::ProgressBarView m_progressBarView;
    RewardAtEndOfBar m_rewardAtEnd;
    int m_totalPendingProgress;  // what the bar doesn't show yet
    float m_secondsWithoutTokens = 0;
    bool m_isProgressBarAnimating = false;
    bool m_isOver = false;
    engine::Routine m_progressBarCeremony;
};

class RewardTrackMedallionKind : public hud::EventMedallionKind {
public:
    std::string EventClassName() const override;
    bool IsFor(const IEvent& event) const override;
    bool CanShowMedallion(const IEvent& event) const override;
    engine::List<Look> LooksOf(const IEvent& event, const world::WorldSceneServices& services) const override;
    std::shared_ptr<hud::EventMedallionView> CreateView(hud::TimedMedallionMono& mono, IEvent& event,
                                                        world::WorldSceneServices& services) const override;
};

}  // namespace events
