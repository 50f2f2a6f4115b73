#include "services/backend/debug/endpoint_test_controller.h"

#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/base/text.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/service_manager.h"
#include "services/settings/time_service.h"

namespace backend {

using engine::Task;
using engine::TimeSpan;

namespace {

const engine::Registered<EndpointTestController> s_endpointTestController;
const engine::Registered<SimpleEndpointController> s_simpleEndpointController;
const auto s_endpointDebug = foundation::DebugManager::GetDebug<EndpointTestController>();

engine::DateTime TrustedNow() { return foundation::ServiceManager::Get<settings::TimeService>()->UtcNow(); }

std::optional<int> NumberIn(const engine::TextField& field) { return engine::ParseInt(engine::Trim(field.Text())); }

}  // namespace

void EndpointTestController::Describe(engine::Fields& f) {
    f("StartButton", m_startButton)("StopButton", m_stopButton)("TotalRequestsToSendInput", m_totalRequestsToSendInput);
    f("RequestIntervalInput", m_requestIntervalInput)("ConcurrentRequests", m_concurrentRequests);
    f("LongRunningTaskTimeout", m_longRunningTaskTimeout)("RequestsSentText", m_requestsSentText);
    f("RequestsDebugText", m_requestsDebugText)("ExceptionText", m_exceptionText)("ExerciseDropdown", m_exerciseDropdown);
    f("OnStartClicked", &EndpointTestController::OnStartClicked)("OnEndClicked", &EndpointTestController::OnEndClicked);
    f("OnCopyToClipboard", &EndpointTestController::OnCopyToClipboard);
}

void EndpointTestController::OnCreated() {
    m_exerciseDropdown->SetOptions(m_exFactory.GUINames());
    SetRunning(false);
}

void EndpointTestController::SetRunning(bool isRunning) {
    m_startButton->SetInteractable(!isRunning);
    m_stopButton->SetInteractable(isRunning);
}

void EndpointTestController::OnStartClicked() {
    const auto total = NumberIn(*m_totalRequestsToSendInput), interval = NumberIn(*m_requestIntervalInput),
               concurrent = NumberIn(*m_concurrentRequests), timeout = NumberIn(*m_longRunningTaskTimeout);
    if (!total || !interval || !concurrent || !timeout) return;
    m_longRunningTimeout = *timeout;
    m_cancellationSource = std::stop_source();
    m_exceptionText->SetText("");
    SetRunning(true);
    m_workerTask = RequestWorker(*total, *interval, *concurrent, static_cast<EndPointToExercise>(m_exerciseDropdown->Value()),
                                 m_cancellationSource.get_token());
}

Task<> EndpointTestController::RequestWorker(int requestTotal, int requestIntervalMilliseconds, int maxConcurrentRequests,
                                             EndPointToExercise endPoint, std::stop_token cancelToken) {
    if (maxConcurrentRequests < 0) throw engine::Error("No fewer than 0 requests can run at a time");
    const engine::IDeviceClock& clock = GetEngine().Clock();
    m_requestCount = m_responseCount = 0;
    m_activeTasks = std::vector<TaskTracker>(static_cast<std::size_t>(maxConcurrentRequests));
    while (m_responseCount < requestTotal) {
        for (TaskTracker& slot : m_activeTasks) {
            if (!CountIfCompleted(slot)) co_return;
            if (slot.runningTask || m_requestCount >= requestTotal) continue;
            StartTask(slot, endPoint);
            co_await engine::Delay(clock, TimeSpan::Milliseconds(requestIntervalMilliseconds), cancelToken);
        }
        co_await engine::Delay(clock, TimeSpan::Milliseconds(10), cancelToken);
    }
}

void EndpointTestController::StartTask(TaskTracker& slot, EndPointToExercise endPoint) {
    slot.exerciseObject = m_exFactory.GetExercise(endPoint);
    slot.requestNumber = ++m_requestCount;
    slot.startStamp = TrustedNow();
    slot.runningTask = slot.exerciseObject->Start();
}

bool EndpointTestController::CountIfCompleted(TaskTracker& slot) {
    if (!slot.runningTask || !slot.runningTask->IsCompleted()) return true;
    try {
        std::exchange(slot.runningTask, std::nullopt)->Result();
        ++m_responseCount;
        return true;
    } catch (const std::exception& error) {
        m_exceptionText->SetText(fmt::format("testbed request={} :{}", slot.requestNumber, error.what()));
        s_endpointDebug.Error(m_exceptionText->Text());
        return false;
    }
}

void EndpointTestController::OnUpdate() {
    if (!m_activeTasks.empty()) m_requestsDebugText->SetText(ActiveRequestsText());
    if (!m_workerTask) return;
    m_requestsSentText->SetText(fmt::format("{} requests sent - {} responses received", m_requestCount, m_responseCount));
    if (!m_workerTask->IsCompleted()) return;
    SetRunning(false);
    const Task<> worker = *std::exchange(m_workerTask, std::nullopt);
    if (worker.Status() == engine::TaskStatus::Failed) engine::Guarded(*this, "RequestWorker", [&] { worker.Result(); });
}

std::string EndpointTestController::ActiveRequestsText() const {
    std::string text = "Active Requests -";
    for (const TaskTracker& slot : m_activeTasks) {
        const bool isRunning = slot.runningTask && !slot.runningTask->IsCompleted();
        const bool isLate = isRunning && TrustedNow() - slot.startStamp > TimeSpan::Milliseconds(m_longRunningTimeout);
        text += isRunning ? fmt::format("[{}{}] ", slot.requestNumber, isLate ? "!" : "") : "[-] ";
    }
    return text;
}

void EndpointTestController::OnCopyToClipboard() { GetEngine().GetInput().SetClipboard(m_exceptionText->Text()); }

void SimpleEndpointController::Describe(engine::Fields& f) {
    f("ExerciseDropdown", m_exerciseDropdown)("RequestButton", m_requestButton)("RequestPressed",
                                                                                &SimpleEndpointController::RequestPressed);
}

void SimpleEndpointController::OnCreated() { m_exerciseDropdown->SetOptions(m_exFactory.GUINames()); }

Task<> SimpleEndpointController::RequestPressed() {
    m_requestButton->SetInteractable(false);
    m_exercise = m_exFactory.GetExercise(static_cast<EndPointToExercise>(m_exerciseDropdown->Value()));
    co_await engine::WhenAny(m_exercise->Start());  // the button comes back however the call ends; a failure is logged
    m_requestButton->SetInteractable(true);
}

}  // namespace backend
