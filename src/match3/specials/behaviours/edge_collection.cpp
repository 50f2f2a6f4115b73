/*
 * Waits until the entity is supported by the grid's edge, plays an animation and then destroys or
 * collects the entity. Update checks the edge each frame until it holds; from then on the
 * animation driver's existence carries the sequence, and Finish ends it.
 */
#include "match3/specials/behaviours/edge_collection.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/dynamics/movement/claim.h"
#include "match3/dynamics/movement/support.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<DestroyOrCollectWhenReachGridEdgeBehaviourExtraSO> s_edgeExtra;

void DestroyOrCollectWhenReachGridEdgeBehaviourExtraSO::Describe(engine::Fields& f) {
    f("InhibitingModifiers", inhibitingModifiers)("ObjectiveType", objectiveType, engine::FieldStyle::ByName);
    f("ReachedGridEdgeAnimationSpecification", reachedGridEdgeAnimationSpecification);
}

void DestroyOrCollectWhenReachGridEdgeBehaviourModule::Initialise() {
    // When no modifier was added, the condition is evaluated here, so that RestsOnEdge reads a
    // settled state.
    if (AddInhibitingModifiers(m_availabilityCondition, Entity(), m_settings.inhibitingModifiers) == 0) m_availabilityCondition.Evaluate();
}

bool DestroyOrCollectWhenReachGridEdgeBehaviourModule::RestsOnEdge() const {
    const Maybe<IEntitySupportable> supportable = Entity().Supportable();
    if (!Entity().Lifecycle() || !supportable || !m_availabilityCondition.CurrentState()) return false;
    const auto& supporters = supportable->Supporters();
    // The edge appears among the supporters as its redirect object, so the search compares with
    // that pointer. An entity that rests on another piece doesn't count.
    return std::find(supporters.begin(), supporters.end(), Entity().Grid()->GridEdge().SupportRedirect().Get()) != supporters.end();
}

void DestroyOrCollectWhenReachGridEdgeBehaviourModule::Update() {
    Maybe<EVDAnimation>& driver = m_gridEdgeReachedAnimationViewDriver;
    // The edge is checked only before the driver exists. A piece that loses its support during the
    // animation still finishes.
    if (!driver && RestsOnEdge()) {
        driver = AddAnimationDriver(Entity(), "GridEdgeReached", m_settings.reachedGridEdgeAnimationSpecification, false);
    }
    if (driver) {
        driver->Value()->Update(Delta());
        Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
        // An inactive driver counts as finished too, otherwise the piece would wait for an
        // animation that has been switched off. Returning here skips the next scheduling, so
        // Finish isn't reached again from this chain of updates.
        if (driver->Value()->Complete() || !driver->Active()) {
            driver->SetActive(false);
            Finish();
            return;
        }
    }
    ScheduleUpdateNextFrame();
}

void DestroyOrCollectWhenReachGridEdgeBehaviourModule::Finish() {
    switch (m_settings.objectiveType) {
        case ObjectiveTypeEnum::Destroy: TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::Destroy); return;
        case ObjectiveTypeEnum::Collect: {
            IEntityLifecycleModule& lifecycle = *Entity().Lifecycle();
            if (lifecycle.Specification()) {
                // The claim has to be attached before the lifecycle ends. Without a specification
                // the lifecycle ends with no claim added here.
                lifecycle.TryAddEndDelegate(Entity().Match().New<EntityObjectiveClaimLifecycleDelegate>(*lifecycle.Specification()));
            }
            lifecycle.TryEndLifecycle();
            return;
        }
        case ObjectiveTypeEnum::Create: break;
    }
    foundation::LogUtils::ErrorLog("ObjectiveTypeEnum value not recognised");
}

}  // namespace match3
