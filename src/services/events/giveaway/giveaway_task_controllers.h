#pragma once

#include <functional>
#include <variant>

#include "engine/base/main_loop.h"
#include "services/events/tasks/task_manager.h"
#include "services/inventory/clients/giveaway_adapter.h"

namespace events {

// Sends one sort of request of a prize draw as tasks of its event, one at a time. A request that equals the one under way shares
// its answer; another waits its turn.
template <class RequestData, class Response>
class GiveawayTaskController : public engine::Living {
public:
    using Call = std::function<engine::Task<Response>(const RequestData&)>;

    GiveawayTaskController(std::string taskId, TaskManager& taskManager, Call call)
        : m_taskId(std::move(taskId)), m_taskManager(taskManager), m_call(std::move(call)) {}

    // Sends a request; the answer is the response's default when the task gave none.
    engine::Task<Response> Request(RequestData requestData) {
        while (IsInFlight() && requestData != m_requestData) co_await engine::NextFrame();
        if (!IsInFlight()) EnqueueTask(requestData);
        const TaskWrapperPtr task = m_wrappedTask;
        while (!task->IsCompleted()) co_await engine::NextFrame();
        const auto output = task->Output().GetTaskOutputDataOrDefault<Output>();
        co_return output ? output->response : Response();
    }

private:
    // The answer to a request. The task succeeds even when the backend refuses, as the response tells that.
    struct Output : TaskOutput {
        explicit Output(Response answer) : TaskOutput(TaskWrapperResult::Succeeded), response(std::move(answer)) {}
        Response response;
    };

    class Runner : public ITaskRunner {
    public:
        Runner(Call call, RequestData requestData) : m_call(std::move(call)), m_requestData(std::move(requestData)) {}

        engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData&, std::stop_token) override {
            co_return std::make_shared<Output>(co_await m_call(m_requestData));
        }

    private:
        const Call m_call;
        const RequestData m_requestData;
    };

    bool IsInFlight() const { return m_wrappedTask && !m_wrappedTask->IsCompleted(); }

    void EnqueueTask(const RequestData& requestData) {
        m_requestData = requestData;
        m_wrappedTask = std::make_shared<TaskWrapper>(m_taskId, TaskWrapper::OnTaskCompleted(),
                                                      TaskWrapper::Runners{std::make_shared<Runner>(m_call, requestData)});
        m_taskManager.EnqueueTask(m_wrappedTask);
    }

    const std::string m_taskId;
    TaskManager& m_taskManager;
    const Call m_call;
    RequestData m_requestData;  // what the last task has sent
    TaskWrapperPtr m_wrappedTask;
};

using GetRegistrationStateTaskController = GiveawayTaskController<std::monostate, inventory::GiveawayState>;
using RegisterTaskController = GiveawayTaskController<inventory::RegisterGiveawayRequest, inventory::GiveawayStatus>;
using SetTicketsTaskController = GiveawayTaskController<inventory::SetGiveawayTicketsRequest, inventory::GiveawaySetTicketsStatus>;

}  // namespace events
