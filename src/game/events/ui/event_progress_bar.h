#pragma once

#include "engine/base/listeners.h"
#include "engine/base/routine.h"
#include "engine/scene/component.h"
#include "game/events/ui/reward_icons.h"
#include "kit/presentation/hud_widgets/progress_bar_view.h"

namespace engine {
class Image;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace presentation {
class GameLocalisationService;
}

namespace events {

class IProgressBarProgressProvider;
class ProgressRewardsModule;

// A stretch of a bar's way that lies between two rewards, counted from the first of them.
struct ProgressSegment {
    int goalIndex, starting, reached, size;

    // Splits the pending progress, which begins where the collected ends, into one stretch for each target on its way. Beyond the
    // last target there is none.
    static engine::List<ProgressSegment> Along(const engine::List<int>& targets, int collected, int pending);
    bool operator==(const ProgressSegment&) const = default;
};

// The bar of a popup that shows the way to the next reward of a track. It claims nothing, and consumes no progress.
class EventProgressBarWithRewards : public engine::Component {
public:
    // Provider and rewards belong to an event that the popup holds.
    void Initialise(const IProgressBarProgressProvider& provider, presentation::GameLocalisationService& localisationService,
                    const ProgressRewardsModule& rewards);
    // Whether the last reward stays where it is, rather than fly off, when the bar is full.
    void SetShouldHoldOnToFinalReward(bool shouldHold) { m_shouldHoldFinalReward = shouldHold; }
    // Draws the bar as the player last saw it. With pending progress it returns the routine that fills the bar, reward by reward,
    // and that the caller steps.
    engine::Routine StartAnimationIfRequired();
    engine::Listeners<int> OnRewardReached;  // raised with the index of the goal that the bar has reached

    // The two parts of the bar that a theme may dress.
    presentation::ProgressBarMono& ProgressBar() const { return *m_progressBar; }
    const engine::Ref<engine::Image>& EventTokenImage() const { return m_eventTokenImage; }

    void Describe(engine::Fields& f) override;

private:
    void DrawBar(int progress);
    engine::Routine FillCeremony(engine::List<ProgressSegment> segments);
    engine::Task<> AnimateRewardAtEndOfBar(int goalIndex);
    std::shared_ptr<Reward> RewardAt(int goalIndex) const;
    void SetAllProgressRewardsClaimedView();

    engine::Ref<presentation::ProgressBarMono> m_progressBar;
    engine::Ref<foundation::LocalisedTextLabel> m_progressBarText;
    engine::Ref<engine::Image> m_eventTokenImage;
    engine::Ref<rewards::RewardUIElementMono> m_progressBarReward;
    engine::Ref<engine::ClipPlayer> m_rewardFlyerTemplate;
    engine::Ref<engine::ClipPlayer> m_rewardAnimation;
    engine::Shared<rewards::InventoryItemSpriteAtlas> m_inventoryAtlas;
    float m_progressBarFillDelay = 1;
    float m_postProgressBarFillDelay = 1;

    engine::Maybe<const IProgressBarProgressProvider> m_progressBarProgressProvider;
    engine::Maybe<const ProgressRewardsModule> m_progressRewardsModule;
    engine::Ref<const engine::Living> m_track;  // absent once the event is released
    std::unique_ptr<presentation::ProgressBarView> m_progressBarView;
    std::unique_ptr<RewardAtEndOfBar> m_rewardAtEnd;
    std::string m_countKey;  // the key of the text with the count, which says something else once an event is complete
    bool m_shouldHoldFinalReward = false;
};

}  // namespace events
