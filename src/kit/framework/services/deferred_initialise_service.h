#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "kit/framework/services/service.h"

namespace foundation::tasks {
class Sequence;
}

namespace framework {

// Set-up that needs the network or takes long, and so runs while the game goes on. Others start when it has completed, which it
// does whether or not its steps fail.
class BaseDeferredInitialiseService : public engine::Living, public IService {
public:
    // Starts the set-up; each call runs the steps anew.
    void Start() { Run(); }
    engine::Listeners<> DeferredCompletedEvent;
    // Whether the first run has ended and its listeners have heard of it.
    bool IsComplete() const { return m_isComplete; }
    void ReleaseReferences() { DeferredCompletedEvent.Clear(); }

protected:
    virtual std::unique_ptr<foundation::tasks::Sequence> CreateSequence() = 0;

private:
    engine::Task<> Run();

    bool m_isComplete = false;
};

// A set-up that has a single step, as is usual.
class DeferredStepService : public BaseDeferredInitialiseService {
public:
    using Work = std::function<engine::Task<>()>;

    DeferredStepService(std::string sequenceName, std::string stepName, Work work)
        : m_sequenceName(std::move(sequenceName)), m_stepName(std::move(stepName)), m_work(std::move(work)) {}

protected:
    std::unique_ptr<foundation::tasks::Sequence> CreateSequence() override;

private:
    const std::string m_sequenceName, m_stepName;
    const Work m_work;
};

// Knows whether everything that was put off at the start has been done.
class DeferredServiceInitialisationTracker {
public:
    void AddDeferredServiceInitialisation(const BaseDeferredInitialiseService& service) { m_services.Add(&service); }
    bool IsAllDeferredServiceInitialisationComplete() const;

private:
    engine::List<const BaseDeferredInitialiseService*> m_services;
};

}  // namespace framework
