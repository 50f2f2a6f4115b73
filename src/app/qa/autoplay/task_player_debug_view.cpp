/*
 * Joins a panel on the screen to the controller that plays the tasks. After Init, control flows
 * both ways: the controller's start and completion events fill the three labels, while two of the
 * buttons call the controller to drop all tasks or skip the present one. Labels and buttons come
 * in through Describe and are used untested, so they must be set before Init.
 */
#include "app/qa/autoplay/task_player_debug_view.h"

#include "app/qa/autoplay/autoplay_controller.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"

namespace qa {

static const engine::Registered<TaskPlayerDebugView> s_taskPlayerDebugView;

void TaskPlayerDebugView::Describe(engine::Fields& f) {
    f("CurrentTaskText", m_currentTaskText)("LastTaskText", m_lastTaskText)("LastTaskStatusText", m_lastTaskStatusText);
    f("ClearTasksButton", m_clearTasksButton)("SkipTaskButton", m_skipTaskButton)("HideButton", m_hideButton);
}

void TaskPlayerDebugView::Init(AutoplayControllerBase& controller) {
    controller.OnAutoplayTaskStart.Add(this, &TaskPlayerDebugView::HandleOnStartTask);
    controller.OnAutoplayTaskComplete.Add(this, &TaskPlayerDebugView::HandleOnTaskComplete);
    m_clearTasksButton->Clicked().Add(&controller, &AutoplayControllerBase::ClearTasks);
    m_skipTaskButton->Clicked().Add(&controller, &AutoplayControllerBase::SkipCurrentTask);
    m_hideButton->Clicked().Add(this, &TaskPlayerDebugView::Hide);
    ClearText();
}

void TaskPlayerDebugView::ClearText() {
    for (const auto& label : {m_currentTaskText, m_lastTaskText, m_lastTaskStatusText}) label->SetText("");
}

void TaskPlayerDebugView::HandleOnStartTask(AutoplayTask& task) { m_currentTaskText->SetText(task.GetDescription()); }

void TaskPlayerDebugView::HandleOnTaskComplete(AutoplayTask& task, AutoplayTaskResult result) {
    // Emptied here because the next task may start in a later frame, or there may be none.
    m_currentTaskText->SetText("");
    m_lastTaskText->SetText(task.GetDescription());
    m_lastTaskStatusText->SetText(engine::EnumName(result));
}

// Nothing is unsubscribed, so the controller's events still reach the hidden panel and update its
// labels.
void TaskPlayerDebugView::Hide() { Object().SetActive(false); }

}  // namespace qa
