#pragma once

#include <functional>

#include "framework/features/flow_feature.h"

namespace presentation {

// A flow state that is ready, as one of the features of a moment.
class GeneralFlowStateFeature : public framework::FlowStateFeatureBase {
public:
    GeneralFlowStateFeature(framework::FlowState& flowState, int priority, framework::FlowStackOperationType operationType)
        : m_flowState(flowState), m_priority(priority), m_operationType(operationType) {}

    int Priority() const override { return m_priority; }
    framework::FlowStackOperationType OperationType() const override { return m_operationType; }
    engine::Maybe<framework::FlowState> GetOrCreateFeatureFlowState() override { return m_flowState; }

private:
    framework::FlowState& m_flowState;
    const int m_priority;
    const framework::FlowStackOperationType m_operationType;
};

// A screen that may follow: whether there is one turns out when its turn to be made comes.
class FlowStateFeatureSchedular {
public:
    using CreateFlowState = std::function<engine::Maybe<framework::FlowState>()>;

    FlowStateFeatureSchedular(CreateFlowState createFlowState, int priority = 0)
        : m_createFlowState(std::move(createFlowState)), m_priority(priority) {}

    int Priority() const { return m_priority; }
    engine::Maybe<framework::FlowState> TryCreateFlowState() const { return m_createFlowState ? m_createFlowState() : nullptr; }

private:
    CreateFlowState m_createFlowState;
    int m_priority;
};

// Shows the scheduled screens one after another, the highest priority first, and then leaves the way it is told: by default by
// popping the junction's state.
class GenericFeatureJunction : public framework::FlowFeatureServiceBase {
public:
    explicit GenericFeatureJunction(
        engine::List<FlowStateFeatureSchedular> schedule,
        std::shared_ptr<framework::FlowStateFeatureBase> exitFeature = std::make_shared<framework::PopFlowFeature>(0))
        : m_schedule(std::move(schedule)) {
        m_exitFeature = std::move(exitFeature);
    }

    int ScheduleCount() const { return m_schedule.Count(); }
    void AddToSchedule(FlowStateFeatureSchedular entry) { m_schedule.Add(std::move(entry)); }

    void RebuildFeatures() override {
        m_featureQueue.Clear();
        for (const FlowStateFeatureSchedular& entry : m_schedule) {
            const auto state = entry.TryCreateFlowState();
            if (!state) continue;
            m_featureQueue.Add(
                std::make_shared<GeneralFlowStateFeature>(*state, entry.Priority(), framework::FlowStackOperationType::Push));
        }
    }

private:
    engine::List<FlowStateFeatureSchedular> m_schedule;
};

}  // namespace presentation
