#include "kit/framework/services/deferred_initialise_service.h"

#include "kit/foundation/sequences/task_sequence.h"

namespace framework {

engine::Task<> BaseDeferredInitialiseService::Run() {
    const auto sequence = CreateSequence();  // each run has a sequence of its own, as another run may begin before this one ends
    co_await sequence->Run();
    DeferredCompletedEvent.RaiseEach("DeferredCompletedEvent");
    m_isComplete = true;
}

std::unique_ptr<foundation::tasks::Sequence> DeferredStepService::CreateSequence() {
    auto sequence = std::make_unique<foundation::tasks::Sequence>(m_sequenceName, foundation::StepExecutionMode::Blocking);
    sequence->Add(m_stepName, foundation::StepExecutionMode::Blocking, m_work);
    return sequence;
}

bool DeferredServiceInitialisationTracker::IsAllDeferredServiceInitialisationComplete() const {
    return std::all_of(m_services.begin(), m_services.end(), [](const auto* service) { return service->IsComplete(); });
}

}  // namespace framework
