/*
 * Takes a gate from an unresolved dependency to a resolved one and then to open. ProgressGate
 * picks the step by the state: TryResolve asks the catalog, TryOpen the availability manager. Both
 * refresh the status that Progress reads, and both set the new state before they raise their own
 * event.
 */
#include "services/content/gates/content_gate.h"

#include "engine/base/enum_names.h"
#include "kit/content/content_service.h"
#include "kit/foundation/log_utils.h"

namespace content {

ContentGate::ContentGate(std::string name, content::VirtualContentDependency dependency, IContentDLCService& contentDLCService,
                         bool verboseLogging)
    : m_name(std::move(name)),
      m_virtualContentDependency(std::move(dependency)),
      m_contentDLCService(contentDLCService),
      m_verboseLogging(verboseLogging) {
    SetState(ContentGateState::WaitingForDependencyResolution);
}

void ContentGate::SetState(ContentGateState state) {
    m_state = state;
    if (m_verboseLogging) foundation::LogUtils::DebugLog(fmt::format("Gate {}: {}", m_name, engine::EnumName(state)));
    OnGateStateChanged(state);
}

void ContentGate::ProgressGate() {
    // Two plain ifs without an else, so a gate that resolves here can open in the same step. An
    // open or cancelled gate matches neither and stays as it is.
    if (m_state == ContentGateState::WaitingForDependencyResolution) TryResolve();
    if (m_state == ContentGateState::WaitingForDependencyFulfilment) TryOpen();
}

void ContentGate::TryResolve() {
    m_contentDLCService.AvailabilityManager().PopulateAggregateAvailabilityStatus(m_status, nullptr);
    auto resolved = m_virtualContentDependency.TryResolve(m_contentDLCService.ContentService().CatalogManager());
    if (!resolved) return;
    // Stored before the state changes, so that listeners can already read it.
    m_resolvedContentDependency = std::make_shared<const ContentDependency>(std::move(*resolved));
    SetState(ContentGateState::WaitingForDependencyFulfilment);
    OnDependencyResolved(*this);
}

void ContentGate::TryOpen() {
    m_contentDLCService.AvailabilityManager().PopulateAggregateAvailabilityStatus(m_status, m_resolvedContentDependency.get());
    // One part that is not Available yet keeps the whole gate shut; the next step asks again.
    if (m_status.GetMostPessimisticAvailabilityState() != AvailabilityState::Available) return;
    SetState(ContentGateState::Open);
    OnGateOpened();
}

bool GatingUtils::IsAvailabilityStateError(AvailabilityState state) {
    return state == AvailabilityState::NoInformationAvailable || state == AvailabilityState::DoesNotExist ||
           state == AvailabilityState::NotRequested || state == AvailabilityState::NotProgressing;
}

}  // namespace content
