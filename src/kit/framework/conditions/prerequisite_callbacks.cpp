#include "kit/framework/conditions/prerequisite_callbacks.h"

namespace framework {

IPrerequisiteCallbackLinkup* PrerequisiteCallbackServiceBase::LinkupFor(const IPrerequisite& prerequisite) const {
    const auto found = m_typeLinkups.find(typeid(prerequisite));
    return found == m_typeLinkups.end() ? nullptr : found->second.get();
}

bool PrerequisiteCallbackServiceBase::RegisterPrerequisiteForCallback(const PrerequisiteDelegatePair& registration) {
    IPrerequisiteCallbackLinkup* linkup = LinkupFor(*registration.prerequisite);
    return (linkup && linkup->LinkPrerequisiteCallbacks(registration)) || m_evaluatedLinkup->LinkPrerequisiteCallbacks(registration);
}

bool PrerequisiteCallbackServiceBase::UnregisterPrerequisiteForCallback(const PrerequisiteDelegatePair& registration) {
    IPrerequisiteCallbackLinkup* linkup = LinkupFor(*registration.prerequisite);
    return (linkup && linkup->UnlinkPrerequisiteCallbacks(registration)) || m_evaluatedLinkup->UnlinkPrerequisiteCallbacks(registration);
}

}  // namespace framework
