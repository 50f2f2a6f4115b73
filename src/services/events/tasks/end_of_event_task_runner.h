#pragma once

#include "engine/base/date_time.h"
#include "services/events/tasks/task_wrapper.h"

namespace dlc {
class GmContentEngineService;
}

namespace events {

struct EndOfEventOutput : TaskOutput {
    explicit EndOfEventOutput(bool response) : TaskOutput(response ? TaskWrapperResult::Succeeded : TaskWrapperResult::Failed) {}
};

// Tells the backend that an event is over for this player.
class EndOfEventTaskRunner : public ITaskRunner {
public:
    EndOfEventTaskRunner(dlc::GmContentEngineService& contentEngineService, std::string playerDataUrl, engine::DateTime terminationTime,
                         bool hasCompleted)
        : m_contentEngineService(contentEngineService),
          m_playerDataUrl(std::move(playerDataUrl)),
          m_terminationTime(terminationTime),
          m_hasCompleted(hasCompleted) {}

    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) override;

private:
    dlc::GmContentEngineService& m_contentEngineService;
    const std::string m_playerDataUrl;
    const engine::DateTime m_terminationTime;
    const bool m_hasCompleted;
};

}  // namespace events
