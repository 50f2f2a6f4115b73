#pragma once

#include "engine/base/listeners.h"
#include "engine/scene/component.h"

namespace engine {
class Stage;
}

namespace framework {
class FlowState;
class IFlowMessage;
}  // namespace framework

namespace world {

// Implemented by flow states that give the bot their answer themselves, since it depends on what they show, or is more than a word.
class IAnswersAutoBot {
public:
    virtual ~IAnswersAutoBot() = default;
    virtual std::shared_ptr<const framework::IFlowMessage> AutoBotAnswer() const = 0;
};

// Plays the board by itself, for testers: it answers each screen as a player would, rolls while there are dice, and pretends to
// win a level when there are none. It stays across scenes, and plays while it is enabled.
class BoardAutoBot : public engine::Component, public engine::IUpdated {
public:
    // Makes a bot that is switched off.
    static BoardAutoBot& Create(engine::Stage& stage);

    engine::Listeners<bool> OnEnabledChanged;
    // After how many rolls since it was enabled the bot only wins levels; 0 is no limit.
    int TargetRolls = 0;
    int NumberRolls() const { return m_numberRolls; }

    // Whether rolls aim at nothing but deeds that the player lacks.
    static bool GetExclusivePropertyMode();
    static void SetExclusivePropertyMode(bool isOn);

    // Ends the tutorial, which would keep a bot's answers from the screens.
    static void DisableGameFTUEService();
    // Gives a screen of the board the answer that lets the game go on. False when it needs none, or the bot knows none.
    static bool TryAnswerScreen(framework::FlowState& state);

    // Gives the player what the present level is worth, and the next level.
    static void MockPlayLevel();

    void OnUpdate() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override { OnEnabledChanged(false); }

private:
    void Answer(framework::FlowState& state);
    void TakeTurn(framework::FlowState& idleState);

    int m_numberRolls = 0;
};

}  // namespace world
