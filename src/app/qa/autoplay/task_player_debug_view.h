#pragma once

#include "app/qa/autoplay/autoplay_task.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace qa {

class AutoplayControllerBase;

// A small panel over the game that tells what an automatic run is doing, and can skip the task or end them all.
class TaskPlayerDebugView : public engine::Component {
public:
    void Init(AutoplayControllerBase& controller);

    void Describe(engine::Fields& f) override;

private:
    void ClearText();
    void HandleOnStartTask(AutoplayTask& task);
    void HandleOnTaskComplete(AutoplayTask& task, AutoplayTaskResult result);
    void Hide();

    engine::Ref<engine::Label> m_currentTaskText, m_lastTaskText, m_lastTaskStatusText;
    engine::Ref<engine::Button> m_clearTasksButton, m_skipTaskButton, m_hideButton;
};

}  // namespace qa
