#pragma once

#include <optional>
#include <stop_token>

#include "engine/base/date_time.h"
#include "engine/scene/component.h"
#include "services/backend/debug/endpoint_exercises.h"

namespace engine {
class Button;
class Dropdown;
class Label;
class TextField;
}  // namespace engine

namespace backend {

// Loads the backend with many calls of one kind, a few at a time, until one fails.
class EndpointTestController : public engine::Component, public engine::IUpdated {
public:
    void OnStartClicked();
    void OnEndClicked() { m_cancellationSource.request_stop(); }
    void OnCopyToClipboard();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    // One of the slots for calls that run at the same time, with its present call or the last one.
    struct TaskTracker {
        std::unique_ptr<IExercise> exerciseObject;
        std::optional<engine::Task<>> runningTask;  // the call; kept until its end has been counted
        int requestNumber = 0;
        engine::DateTime startStamp;
    };

    engine::Task<> RequestWorker(int requestTotal, int requestIntervalMilliseconds, int maxConcurrentRequests, EndPointToExercise endPoint,
                                 std::stop_token cancelToken);
    void StartTask(TaskTracker& slot, EndPointToExercise endPoint);
    // Counts a call that has ended. False when it has failed: the tester reads why.
    bool CountIfCompleted(TaskTracker& slot);
    void SetRunning(bool isRunning);
    std::string ActiveRequestsText() const;

    engine::Ref<engine::Button> m_startButton, m_stopButton;
    engine::Ref<engine::TextField> m_totalRequestsToSendInput, m_requestIntervalInput, m_concurrentRequests, m_longRunningTaskTimeout;
    engine::Ref<engine::Label> m_requestsSentText, m_requestsDebugText, m_exceptionText;
    engine::Ref<engine::Dropdown> m_exerciseDropdown;

    const ExerciseFactory m_exFactory;
    std::stop_source m_cancellationSource;
    std::optional<engine::Task<>> m_workerTask;  // the load test; only set while it runs
    std::vector<TaskTracker> m_activeTasks;
    int m_requestCount = 0;
    int m_responseCount = 0;
    int m_longRunningTimeout = 10000;  // in milliseconds
};

// A button that makes a single call of the load test.
class SimpleEndpointController : public engine::Component {
public:
    engine::Task<> RequestPressed();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    engine::Ref<engine::Dropdown> m_exerciseDropdown;
    engine::Ref<engine::Button> m_requestButton;
    const ExerciseFactory m_exFactory;
    std::unique_ptr<IExercise> m_exercise;  // the call that was made last
};

}  // namespace backend
