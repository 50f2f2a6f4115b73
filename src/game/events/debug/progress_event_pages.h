#pragma once

#include "game/events/debug/event_debug_page.h"

namespace engine {
class Label;
}

// The pages that move the player forth and back in the earliest event of their kind.
namespace events {

class ChainOfferEvent;
class EndOfContentEvent;
class MinigameDigEvent;
class MultiplierLeaderboardEvent;
class PictureRevealEvent;

// Changes the player's progress in a chain offer. The rewards are reset, and the tiers up to the new progress are claimed anew.
class ChainOfferEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;

protected:
    void OnProgressMade() override;

private:
    void SetAdditionalData();

    engine::Ref<ChainOfferEvent> m_event;
};

// Puts a dig at the beginning of any stage. The rewards of the stages before it then count as claimed.
class MinigameDigEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

    // Completes the stage on the dig's screen, if it is open, where the tester can see it.
    void CompleteCurrentStage();
    void ClosePage();

protected:
    void OnCreated() override;
    void OnProgressMade() override;

private:
    void OnStageProgressMade();

    engine::Ref<debug::GenericIntDebugItem> m_currentInProgressStageDebug;
    engine::Ref<MinigameDigEvent> m_event;
};

class PictureRevealEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnProgressMade() override;

private:
    engine::Ref<debug::GenericIntDebugItem> m_currentInProgressPictureDebug;
    engine::Ref<PictureRevealEvent> m_event;
};

class MultiplierLeaderboardEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

    // Shows the changed score on the leaderboard at once.
    void SyncLeaderboard();

private:
    engine::Ref<debug::GenericIntDebugItem> m_multiplierDebug;
    engine::Ref<MultiplierLeaderboardEvent> m_event;
};

// Moves the player from stage to stage of the league, and lists the levels of the stages.
class EndOfContentEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

    void SyncLeaderboard();

private:
    void ShowLevels();

    engine::Ref<debug::GenericIntDebugItem> m_stageIndexDebug;
    engine::Ref<engine::Label> m_seedLabel, m_levelListOutput;
    engine::Ref<EndOfContentEvent> m_event;
};

}  // namespace events
