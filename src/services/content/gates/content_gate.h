#pragma once

#include <memory>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "kit/content/catalog/content_dependency.h"
#include "services/content/content_availability.h"

namespace content {

class ContentGate;
class IContentService;

enum class ContentGateState { Uninitialized, WaitingForDependencyResolution, WaitingForDependencyFulfilment, Open, Cancelled };

class IContentGateBumpResponder {
public:
    virtual ~IContentGateBumpResponder() = default;
    // Called when the gate's content is to be downloaded before everything else.
    virtual void OnGateBumped(const std::shared_ptr<ContentGate>& gate) = 0;
};

// What gates need of the download side.
class IContentDLCService {
public:
    virtual ~IContentDLCService() = default;
    virtual ContentAvailabilityManager& AvailabilityManager() = 0;
    virtual IContentService& ContentService() = 0;
    virtual IContentGateBumpResponder& ContentPriorityProcessor() = 0;
};

// Holds the player back until the content that comes next is on the device. Its owner steps it once a frame.
class ContentGate : public engine::Living {
public:
    engine::Listeners<ContentGateState> OnGateStateChanged;
    engine::Listeners<ContentGate&> OnDependencyResolved;
    engine::Listeners<> OnGateOpened;

    ContentGate(std::string name, VirtualContentDependency dependency, IContentDLCService& contentDLCService, bool verboseLogging);

    void ProgressGate();
    void Update() { ProgressGate(); }
    void SetState(ContentGateState state);
    void Cancel() { SetState(ContentGateState::Cancelled); }

    const std::string& Name() const { return m_name; }
    ContentGateState State() const { return m_state; }
    const AggregateAvailabilityStatus& Status() const { return m_status; }
    // How much of the content is there, from 0 to 1.
    float Progress() const { return m_status.GetAggregate().Progress; }
    const content::VirtualContentDependency& VirtualContentDependency() const { return m_virtualContentDependency; }
    // The packs that the gate waits for; none until the catalog can tell which are meant.
    const std::shared_ptr<const ContentDependency>& ResolvedContentDependency() const { return m_resolvedContentDependency; }
    bool HasResolvedContentDependency() const { return m_resolvedContentDependency != nullptr; }

private:
    void TryResolve();
    void TryOpen();

    const std::string m_name;
    const content::VirtualContentDependency m_virtualContentDependency;
    std::shared_ptr<const ContentDependency> m_resolvedContentDependency;
    ContentGateState m_state = ContentGateState::Uninitialized;
    AggregateAvailabilityStatus m_status;
    IContentDLCService& m_contentDLCService;
    const bool m_verboseLogging;
};

struct GatingUtils {
    static bool IsCatalogAvailabilityStateError(CatalogAvailabilityState state) { return state == CatalogAvailabilityState::Retrying; }
    static bool IsAvailabilityStateError(AvailabilityState state);
};

}  // namespace content
