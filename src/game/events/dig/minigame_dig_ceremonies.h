#pragma once

#include <functional>
#include <glm/vec3.hpp>

#include "engine/base/routine.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"
#include "kit/presentation/currency_stream/currency_stream_controller.h"

namespace engine {
class Label;
}

// The ceremonies of which a stage's completion is made. The popup's view updates each once a frame; an update returns true when the
// ceremony has stopped with it.
namespace events {

class FMMinigameDigMainPopup;

// A ceremony that makes one step after a delay, and lasts as long as that step takes.
class TimedStepCeremony {
public:
    // Without `isBusy` the ceremony stops right after its step, else as soon as that is false.
    TimedStepCeremony(float delaySeconds, std::function<void()> step, std::function<bool()> isBusy = {})
        : m_delay(delaySeconds), m_step(std::move(step)), m_isBusy(std::move(isBusy)) {}

    // Play may be called again while the ceremony plays: the delay then begins again, and the step is made twice.
    void Play();
    bool Update(float seconds);
    bool IsPlaying() const { return m_isPlaying; }

private:
    const float m_delay;
    const std::function<void()> m_step;
    const std::function<bool()> m_isBusy;
    float m_timer = 0;
    int m_queuedSteps = 0;
    bool m_isPlaying = false;
};

// A stage's reward rises from its tier, and the list goes on to the next.
class MiniGameDigRewardsClaimCeremony {
public:
    MiniGameDigRewardsClaimCeremony(FMMinigameDigMainPopup& popup, int grandPrizeIndex, std::function<void()> refreshGrandPrizeItemState);

    // Plays the ceremony; the index is that of the next tier.
    void Play(rewards::RewardItems rewards, int index) { m_sequence = PresentScrollingRewards(std::move(rewards), index); }
    void Update() { m_sequence.Step(); }

private:
    engine::Routine PresentScrollingRewards(rewards::RewardItems rewards, int index);
    glm::vec3 PlaceOfRewards(int position) const;

    FMMinigameDigMainPopup& m_popup;
    const int m_grandPrizeIndex;
    const std::function<void()> m_refreshGrandPrizeItemState;
    engine::Routine m_sequence;
};

// A flying token with the amount that it stands for.
class MinigameDigCurrencyStreamMono : public presentation::CurrencyStreamMono {
public:
    engine::Ref<engine::Label> CurrencyLabel;

    void Describe(engine::Fields& f) override;
};

// The tokens in a stage's reward fly from its tier to their count.
class MinigameDigEventCurrencyClaimCeremony {
public:
    explicit MinigameDigEventCurrencyClaimCeremony(FMMinigameDigMainPopup& popup) : m_popup(popup) {}

    // Plays the ceremony; nothing happens for a reward without tokens.
    void Play(int index, const rewards::RewardItems& rewards, const engine::SceneObject& travelTransform);
    bool Update(float seconds);
    bool IsPlaying() const { return static_cast<bool>(m_view); }

private:
    using States = presentation::CurrencyStreamFSM::States;

    void Enter(States state);
    void BuildPath(const glm::vec3& start, const engine::SceneObject& target);
    // Where a flying token is when it has covered that share of its path.
    glm::vec3 PointOnPath(float share) const;

    FMMinigameDigMainPopup& m_popup;
    presentation::CurrencyStreamFSM m_fsm;
    engine::Ref<MinigameDigCurrencyStreamMono> m_view;
    float m_timer = 0;
    std::vector<glm::vec3> m_pathPoints;  // in the space of the ceremony layer
    std::vector<float> m_distances;       // from the start to each of the points
};

}  // namespace events
