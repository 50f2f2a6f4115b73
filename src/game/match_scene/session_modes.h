#pragma once

#include "engine/app/device_clock.h"
#include "engine/base/list.h"
#include "match3/core/session/session_mode.h"
#include "match3/core/session/touch_grid_input.h"

namespace account {
class MatchGameManagerService;
}

namespace match3 {
class MatchGameHintService;
}

namespace tutorial {
class GameHighlightingSystem;
}

namespace match_scene {

// What the board of a level is for at the moment. The names are the modes' keys.
enum class ZELKMatchGameSessionModeEnum {
    WaitForHerald,
    PreGameBoostPlacement,
    WinStreakBoostPlacement,
    OpenPlay,
    InGameBoostPlacement,
    Shuffle,
    PlayOnBoostPlacement,
    HeroModeSpecialPlacement,
    HeroModeSpecialActivation,
    WaitForFTUE
};

// Base of the game's modes.
class ZELKMatchGameSessionModeBase : public match3::MatchGameSessionModeBase {
public:
    static constexpr float k_timeBetweenPlacement = 0.25f;  // seconds between boosts that are placed one after the other

    explicit ZELKMatchGameSessionModeBase(ZELKMatchGameSessionModeEnum mode,
                                          engine::Maybe<match3::IGridInputCommandTranslator> translator = {});

    ZELKMatchGameSessionModeEnum ModeEnum() const { return m_mode; }
    bool IsSessionMode(ZELKMatchGameSessionModeEnum mode) const { return m_mode == mode; }

protected:
    bool TrySetMode(ZELKMatchGameSessionModeEnum mode);
    // Whether the player has chosen a boost and is to place it.
    bool IsBoostChosen() const;
    // Leads from the placing of boosts back to the game.
    void GoToNextMode();

private:
    const ZELKMatchGameSessionModeEnum m_mode;
};

// The mode while the scene is set up.
class MatchGameWaitForHeraldMode : public ZELKMatchGameSessionModeBase {
public:
    MatchGameWaitForHeraldMode() : ZELKMatchGameSessionModeBase(ZELKMatchGameSessionModeEnum::WaitForHerald) {}
};

// The mode for as long as a tutorial holds the level.
class MatchGameWaitForFTUEMode : public ZELKMatchGameSessionModeBase {
public:
    explicit MatchGameWaitForFTUEMode(const account::MatchGameManagerService& matchGameManagerService)
        : ZELKMatchGameSessionModeBase(ZELKMatchGameSessionModeEnum::WaitForFTUE, m_translator),
          m_matchGameManagerService(matchGameManagerService) {}
    void Update() override;

private:
    match3::OpenPlayInputCommandTranslator m_translator;
    const account::MatchGameManagerService& m_matchGameManagerService;
};

// The mode in which the player plays. Everything else begins and ends here.
class MatchGameSessionOpenPlayMode : public ZELKMatchGameSessionModeBase {
public:
    MatchGameSessionOpenPlayMode(match3::MatchGameHintService& hintService, const tutorial::GameHighlightingSystem& highlighting)
        : ZELKMatchGameSessionModeBase(ZELKMatchGameSessionModeEnum::OpenPlay, m_translator),
          m_hintService(hintService),
          m_highlighting(highlighting) {}
    void Update() override;

private:
    // Begins to place boosts, where there are some and the board has room for them.
    bool TryPlaceBoosts();

    match3::OpenPlayInputCommandTranslator m_translator;
    match3::MatchGameHintService& m_hintService;
    const tutorial::GameHighlightingSystem& m_highlighting;
};

// The mode in which the next tap on the board places the chosen boost.
class MatchGameInGameBoostPlacementMode : public ZELKMatchGameSessionModeBase {
public:
    MatchGameInGameBoostPlacementMode() : ZELKMatchGameSessionModeBase(ZELKMatchGameSessionModeEnum::InGameBoostPlacement, m_translator) {}
    bool CanActivate() override { return Session().GridHasSettled(); }
    void Update() override;

private:
    match3::BoostPlacementInputCommandTranslator m_translator;
};

// The mode in which the pieces change places, because no move is left or because the player wants it.
class MatchGameShuffleMode : public ZELKMatchGameSessionModeBase {
public:
    MatchGameShuffleMode() : ZELKMatchGameSessionModeBase(ZELKMatchGameSessionModeEnum::Shuffle) {}
    bool CanActivate() override;
    void OnActivation() override;
    void Update() override;

private:
    bool m_shuffleStartedSuccessfully = false;
};

}  // namespace match_scene
