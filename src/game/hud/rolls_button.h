#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace board {
class CurrentBoardInfoProvider;
class IBoardContentCompletionStateProvider;
}  // namespace board

namespace hud {

// The two looks of the button that rolls the dice.
class RollsButtonMono : public engine::Component {
public:
    void SetState(bool isActive);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_activeView;
    engine::Ref<engine::SceneObject> m_inactiveView;
};

// Greys the button out while the board has nothing left to win.
class RollsButtonView : public engine::Living {
public:
    RollsButtonView(RollsButtonMono& mono, board::IBoardContentCompletionStateProvider& completionState,
                    const board::CurrentBoardInfoProvider& currentBoardInfoProvider);

    bool IsActive() const { return m_isActive; }
    void UpdateButtonState();

private:
    const engine::Ref<RollsButtonMono> m_mono;
    const board::IBoardContentCompletionStateProvider& m_boardContentCompletionStateProvider;
    const board::CurrentBoardInfoProvider& m_currentBoardInfoProvider;
    bool m_isActive = false;
};

}  // namespace hud
