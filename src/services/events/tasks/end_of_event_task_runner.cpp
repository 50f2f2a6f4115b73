#include "services/events/tasks/end_of_event_task_runner.h"

#include "services/dlc/content_engine/gm_content_engine_service.h"

namespace events {

engine::Task<TaskOutputPtr> EndOfEventTaskRunner::RunTaskWithResult(TaskWrapperData&, std::stop_token) {
    const bool isTaken = co_await m_contentEngineService.PutEventTerminated(m_terminationTime, m_hasCompleted, m_playerDataUrl);
    co_return std::make_shared<EndOfEventOutput>(isTaken);
}

}  // namespace events
