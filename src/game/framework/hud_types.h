#pragma once

namespace framework {

// The elements of the world scene's HUD, which all its screens share.
enum class WorldHUDTypes {
    Currency,
    Lives,
    Profile,
    BottomBar,
    BackgroundFade,
    DiceAndRollButtons,
    EventMedallions,
    GameLogo,
    SettingsButton,
    TabScreenBackground,
    HouseCollectionMedallion
};

// The elements of the match-game scene's HUD.
enum class MatchHUDTypes { Objectives, BackgroundFade, Dice, SettingsBar, MatchBottomBar, Currency, Lives, HighlightTopMatchHUD };

}  // namespace framework
