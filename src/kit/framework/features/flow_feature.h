#pragma once

#include <memory>
#include <string>

#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "kit/framework/arbitration/arbitrator.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/fs_base.h"
#include "kit/framework/services/service.h"

namespace framework {

// One of the optional screens of a moment in the game: what follows a landing on a tile, an offer after the start. It knows
// how it gets onto the flow stack.
class FlowStateFeatureBase {
public:
    virtual ~FlowStateFeatureBase() = default;

    // The class's full name.
    virtual std::string Name() const;
    // How important the feature is; higher ones come first.
    virtual int Priority() const = 0;
    // Asked when the feature's turn comes: others were shown since it was added.
    virtual bool IsStillDue() { return true; }
    virtual FlowStackOperationType OperationType() const = 0;
    // The state to be shown; none for a feature that only takes the top state off.
    virtual engine::Maybe<FlowState> GetOrCreateFeatureFlowState() = 0;

    virtual void MoveToFeature(FlowStack& stack);
};

// A feature that only takes the top state off the flow stack, and so leads back to the one below.
class PopFlowFeature : public FlowStateFeatureBase {
public:
    explicit PopFlowFeature(int priority) : m_priority(priority) {}

    int Priority() const override { return m_priority; }
    FlowStackOperationType OperationType() const override { return FlowStackOperationType::Pop; }
    engine::Maybe<FlowState> GetOrCreateFeatureFlowState() override { return {}; }

private:
    const int m_priority;
};

// The features that wait, by the priority that they had when they were added.
class FlowFeatureQueue {
public:
    void Add(std::shared_ptr<FlowStateFeatureBase> feature);
    // Takes out the next feature; none when the queue is empty.
    std::shared_ptr<FlowStateFeatureBase> TryGetNext();
    void Clear() { m_arbitrator.RemoveAllContestants(); }

private:
    SortedListArbitrator<int, std::shared_ptr<FlowStateFeatureBase>> m_arbitrator;
};

// Knows which features apply at one moment of the game, and which exit feature ends their series.
class FlowFeatureServiceBase : public engine::Living, public IService {
public:
    // Fills the queue anew.
    virtual void RebuildFeatures() = 0;
    // The next feature that is still due. When the queue is empty, it is the exit feature each time.
    std::shared_ptr<FlowStateFeatureBase> GetNextFeature();

protected:
    virtual void OnExit() {}

    FlowFeatureQueue m_featureQueue;
    std::shared_ptr<FlowStateFeatureBase> m_exitFeature;
};

// Hands out a service's features, one each time it becomes the active state. One that does not get onto the stack is logged,
// and the next one follows.
class FSFeatureJunction : public FSBase {
public:
    explicit FSFeatureJunction(FlowFeatureServiceBase& featureService) : m_featureService(featureService) {}

protected:
    // Whether the junction has handed out a feature since it last became active.
    bool HasMovedOn() const { return m_hasMovedOn; }

    void StateEntry_Active() override { m_hasMovedOn = false; }
    void StateUpdate_Active() override;

private:
    FlowFeatureServiceBase& m_featureService;
    bool m_hasMovedOn = false;
    bool m_isStuckLogged = false;
};

}  // namespace framework
