#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"

namespace engine {
class Button;
class Fields;
class Label;
class SceneObject;
}  // namespace engine

namespace world {

class BoardAutoBot;

// A button that shows whether something is on: green, or else red.
struct BoardDebugButton {
    engine::Ref<engine::Button> Button;

    void SetVisibility(bool visible);
    void SetState(bool on);

    void Describe(engine::Fields& f);
};

// The part of the board's page that drives the board's bot. The bot outlives scenes and the menu's pages, so a new page takes up
// the one that is there.
class AutoBotDebugPage : public engine::Living {
public:
    // The bot that plays the board. It is made at the first call, and switched off then.
    BoardAutoBot& AutoBot();
    bool IsAutoBotEnabled();
    void EnableAutoBot();
    void ToggleAutoBot();

    // Sets how many rolls the bot may make; 0 is no limit.
    void OnAutoBotSliderChanged(float rolls);

    // Shows or hides the bot's switch. What else there is to set is shown for as long as the bot plays.
    void SetUIVisibility(bool visible);

    void Describe(engine::Fields& f);

private:
    void ShowState(bool isEnabled);
    void OnEnabledChanged(bool isEnabled);

    engine::Ref<engine::Label> m_sliderLabel;
    BoardDebugButton m_autoBotBtn;
    engine::List<engine::Ref<engine::SceneObject>> m_autoBotSubComponents;
    engine::Ref<BoardAutoBot> m_autoBot;
};

}  // namespace world
