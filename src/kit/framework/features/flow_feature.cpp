/*
 * Picks the next optional screen and puts it onto the flow stack. The active junction asks its
 * service, which draws features from the queue by priority, drops those no longer due and falls
 * back on the exit feature.
 */
#include "kit/framework/features/flow_feature.h"

#include "engine/base/type_name.h"
#include "kit/foundation/log_utils.h"

namespace framework {

std::string FlowStateFeatureBase::Name() const { return engine::FullTypeName(typeid(*this)); }

void FlowStateFeatureBase::MoveToFeature(FlowStack& stack) { stack.RequestOperation({OperationType(), GetOrCreateFeatureFlowState()}); }

void FlowFeatureQueue::Add(std::shared_ptr<FlowStateFeatureBase> feature) {
    using Contestant = ArbitrationContestant<int, std::shared_ptr<FlowStateFeatureBase>>;
    m_arbitrator.AddContestant(std::make_shared<Contestant>(feature->Priority(), feature, feature->Name()));
}

std::shared_ptr<FlowStateFeatureBase> FlowFeatureQueue::TryGetNext() {
    const auto winner = m_arbitrator.CurrentWinner();
    if (!winner) return nullptr;
    // Without the removal, GetNextFeature would be given the same feature forever once it is no
    // longer due.
    m_arbitrator.RemoveContestant(winner);
    return winner->Value();
}

std::shared_ptr<FlowStateFeatureBase> FlowFeatureServiceBase::GetNextFeature() {
    while (auto next = m_featureQueue.TryGetNext()) {
        if (next->IsStillDue()) return next;
    }
    OnExit();
    return m_exitFeature;
}

void FSFeatureJunction::StateUpdate_Active() {
    if (!Stack()->ReadyForRequest()) return;
    // Entry clears m_hasMovedOn, so finding it set means the last feature left the junction
    // active. This is logged once per junction.
    if (m_hasMovedOn && !std::exchange(m_isStuckLogged, true)) foundation::LogUtils::ErrorLog("Stuck in active state", true);
    m_hasMovedOn = true;
    m_featureService.GetNextFeature()->MoveToFeature(*Stack());
}

}  // namespace framework
