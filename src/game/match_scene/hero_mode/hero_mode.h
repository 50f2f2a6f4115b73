#pragma once

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "game/match_scene/boosts/pre_game_boost_placer.h"
#include "game/match_scene/session_modes.h"
#include "kit/framework/flow/flow_message.h"
#include "match3/core/grid/grid_coordinates.h"

namespace account {
class HeroModeService;
}

namespace framework {
class FlowService;
}

namespace match_scene {

struct MatchResultData;

// The finale of a won level: each move that is left becomes a special piece, then all specials go off, and each is worth
// something. Two modes run it on the board, two flow states show it. A state that is covered or just leaving drops its
// messages, so both sides bear to hear everything again: a mode repeats a message until it sees that it had its effect.

class MatchGameHeroModeBoostPlacementMode;
class MatchGameHeroModeBoostActivationMode;

// Says that the board has come to rest and awaits what the moves turn into.
class HeroModeBoostPlacementMessage : public framework::StringFlowMessage {
public:
    explicit HeroModeBoostPlacementMessage(MatchGameHeroModeBoostPlacementMode& mode)
        : StringFlowMessage("HeroModeBoostPlacementMessage"), HeroModeBoostPlacementMode(mode) {}

    MatchGameHeroModeBoostPlacementMode& HeroModeBoostPlacementMode;
};

// Says that the first special has gone off.
class HeroModeBoostActivationMessage : public framework::StringFlowMessage {
public:
    explicit HeroModeBoostActivationMessage(MatchGameHeroModeBoostActivationMode& mode)
        : StringFlowMessage("HeroModeBoostActivationMessage"), HeroModeBoostActivationMode(mode) {}

    MatchGameHeroModeBoostActivationMode& HeroModeBoostActivationMode;
};

// Says that there is no finale: the won popup is next.
class HeroModeSkipMessage : public framework::StringFlowMessage {
public:
    HeroModeSkipMessage() : StringFlowMessage("HeroModeSkipMessage") {}
};

// The mode that begins when the objectives are reached: no more touches count, and moves become specials.
class MatchGameHeroModeBoostPlacementMode : public ZELKMatchGameSessionModeBase, public engine::Living {
public:
    MatchGameHeroModeBoostPlacementMode(match3::IMatchGameSession& session, account::HeroModeService& heroModeService,
                                        account::MatchGameManagerService& matchGameManagerService, framework::FlowService& flowService);

    void OnActivation() override;
    void Update() override;

    // Called when the flow is about to show the placement. True once; chooses the pieces whose places the specials take.
    bool TryBegin();
    // The piece that the special of that index replaces; none when the board had no piece to replace.
    engine::Maybe<match3::IEntity> GetTargetEntityAtIndex(int index);
    // Called when a move has arrived at its piece, which becomes a special.
    void TryDeploySpecial(int index);
    // Called when whatever can be placed has been, and the player has seen it.
    void OnPlacementCompleted() { m_finished = true; }
    // Called when the player skips the finale; he has its reward already.
    void OnPlacementSkipped();

private:
    // Grants the finale's predicted reward together with the win itself: whoever ends the app now loses nothing, and nobody gets it
    // twice.
    void OnMatchResult(const MatchResultData& data);
    float CalculateScorePrediction() const;
    // Whether there is a finale to show. There is none when the last move has won and left no special: it would flash up with a
    // bonus of 0.
    bool HasAnythingToShow() const;
    void DetermineTargetPositions();
    void OnSpecialWentOff(match3::IEntity& special);

    account::HeroModeService& m_heroModeService;
    framework::FlowService& m_flowService;
    PreGameBoostEntityPlacer m_preGameBoostPlacer;
    engine::List<match3::GridCoordinates> m_targetableEntityCoordinates;
    bool m_hasBegun = false;
    bool m_finished = false;
    float m_predictedScore = 0;
    float m_actualScore = 0;  // the score of the specials on the board
};

// The mode that sets all specials off, one in each frame, also those that form meanwhile.
class MatchGameHeroModeBoostActivationMode : public ZELKMatchGameSessionModeBase, public engine::Living {
public:
    MatchGameHeroModeBoostActivationMode(account::HeroModeService& heroModeService, framework::FlowService& flowService);

    void OnActivation() override;
    void Update() override;

    // Raised when a special goes off, with its score. The score then flies to the counter, and counts when it arrives.
    engine::Listeners<match3::IEntity&, float> OnSpecialActivated;

    void StartActivatingSpecials() { m_shouldActivateBoosts = true; }
    void OnActivationSkipped();

private:
    void Await(match3::IEntity& special, float score);
    bool TrySetOffNext();
    // Finds the specials that have formed since. False when there are none, and the finale is over.
    bool TryLocateNewSpecials();
    void OnUpdateScore(match3::IEntity& special);
    void OnRewardCeremonyComplete() { m_areScoresInFlight = false; }

    account::HeroModeService& m_heroModeService;
    framework::FlowService& m_flowService;
    engine::List<match3::IEntity*> m_specialsOnBoard;      // still to be set off
    engine::OrderedMap<match3::IEntity*, float> m_scores;  // the score of each special that earns something
    bool m_shouldActivateBoosts = false;
    bool m_messageSent = false;
    bool m_areScoresInFlight = false;
};

}  // namespace match_scene
