#pragma once

#include <functional>

#include "kit/framework/features/flow_feature.h"

namespace presentation {

// A feature that shows a flow state which exists already.
class GeneralFlowStateFeature : public framework::FlowStateFeatureBase {
public:
    GeneralFlowStateFeature(framework::FlowState& flowState, int priority,
                            framework::FlowStackOperationType operationType = framework::FlowStackOperationType::Push)
        : m_flowState(flowState), m_priority(priority), m_operationType(operationType) {}

    int Priority() const override { return m_priority; }
    framework::FlowStackOperationType OperationType() const override { return m_operationType; }
    engine::Maybe<framework::FlowState> GetOrCreateFeatureFlowState() override { return m_flowState; }

private:
    framework::FlowState& m_flowState;
    const int m_priority;
    const framework::FlowStackOperationType m_operationType;
};

// A screen that is lined up behind others, and made when its turn comes. There is none when it is no longer due by then: its event is
// over or withdrawn, its offer bought, its news told elsewhere.
class ScreenIfStillDue : public framework::FlowStateFeatureBase {
public:
    using TryCreate = std::function<engine::Maybe<framework::FlowState>()>;

    ScreenIfStillDue(TryCreate tryCreate, int priority) : m_tryCreate(std::move(tryCreate)), m_priority(priority) {}

    int Priority() const override { return m_priority; }
    bool IsStillDue() override { return static_cast<bool>(GetOrCreateFeatureFlowState()); }
    framework::FlowStackOperationType OperationType() const override { return framework::FlowStackOperationType::Push; }
    engine::Maybe<framework::FlowState> GetOrCreateFeatureFlowState() override {
        if (!m_state) m_state = m_tryCreate();
        return m_state;
    }

private:
    const TryCreate m_tryCreate;
    const int m_priority;
    engine::Maybe<framework::FlowState> m_state;
};

// A screen that may follow: whether there is one turns out when its turn comes.
class FlowStateFeatureSchedular {
public:
    explicit FlowStateFeatureSchedular(int priority) : m_priority(priority) {}
    virtual ~FlowStateFeatureSchedular() = default;

    int Priority() const { return m_priority; }
    virtual engine::Maybe<framework::FlowState> TryCreateFlowState() = 0;

private:
    const int m_priority;
};

// A screen that any function makes.
class GeneralFlowStateFeatureSchedular : public FlowStateFeatureSchedular {
public:
    using CreateFlowState = std::function<engine::Maybe<framework::FlowState>()>;

    explicit GeneralFlowStateFeatureSchedular(CreateFlowState createFlowState, int priority = 0)
        : FlowStateFeatureSchedular(priority), m_createFlowState(std::move(createFlowState)) {}

    engine::Maybe<framework::FlowState> TryCreateFlowState() override { return m_createFlowState ? m_createFlowState() : nullptr; }

private:
    const CreateFlowState m_createFlowState;
};

// Shows the scheduled screens one after another, the highest priority first, and then leaves the way it is told: by default by
// popping the junction's state.
class GenericFeatureJunction : public framework::FlowFeatureServiceBase {
public:
    using Schedule = engine::List<std::shared_ptr<FlowStateFeatureSchedular>>;

    explicit GenericFeatureJunction(
        Schedule schedule, std::shared_ptr<framework::FlowStateFeatureBase> exitFeature = std::make_shared<framework::PopFlowFeature>(0))
        : m_schedule(std::move(schedule)) {
        m_exitFeature = std::move(exitFeature);
        RebuildFeatures();
    }

    int ScheduleCount() const { return m_schedule.Count(); }
    // Adds a screen, which is shown when the features have been rebuilt.
    void AddToSchedule(std::shared_ptr<FlowStateFeatureSchedular> entry) { m_schedule.Add(std::move(entry)); }

    void RebuildFeatures() final {
        m_featureQueue.Clear();
        for (const auto& entry : m_schedule)
            m_featureQueue.Add(std::make_shared<ScreenIfStillDue>([entry] { return entry->TryCreateFlowState(); }, entry->Priority()));
    }

private:
    Schedule m_schedule;
};

}  // namespace presentation
