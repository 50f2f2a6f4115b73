#pragma once

#include <string>
#include <string_view>

#include "app/qa/autobot/best_move_player.h"
#include "engine/base/living.h"

namespace account {
class GameAccountService;
}

namespace engine {
class Stage;
}

namespace framework {
class GameTransitionService;
}

namespace match_scene {
class MatchGameSessionService;
}

namespace qa {

struct ClientActionMap;

// This game as the level bot plays it: from the start through the board's screens into levels, and out of them again. It presses
// the buttons that a player would.
class AutobotRegularProgression {
public:
    struct Services {
        engine::Stage& stage;
        account::GameAccountService& gameAccountService;
        const framework::GameTransitionService& gameTransitionService;
    };

    // The settings must outlive this object.
    AutobotRegularProgression(const AutobotSettings& settings, const Services& services);

    ClientActionMap CreateActionMap();

private:
    int GetLevel() const;
    void SetLevel(int index);

    bool InBootFlow() const;
    void TryResolveBootFlow();

    bool InGameplay() const;
    void PerformDebugWin();
    void PerformBestMove();

    // Whether the last move has been made, and the popup that tells how the level ended hasn't come yet.
    bool IsResultDue() const;
    void TryProgressToGameplay();
    void LeaveLevel();
    void GoToNextLevel();
    void LeaveOtherScreen();

    bool HasGameplayStarted(const match_scene::MatchGameSessionService& service);
    // Presses the button while one of these views is on the screen.
    template <class View>
    bool TryPressButtonOnFlowView(std::string_view button) const;
    bool TryPressButton(std::string_view button) const;

    const AutobotSettings& m_settings;
    const Services m_services;
    BestMovePlayer m_bestMovePlayer;
    std::string m_lastActionDescriptor;
};

}  // namespace qa
