/*
 * Passes the wishes in packages on to the scene's shared UI service and remembers the active
 * packages, so that their wishes can be withdrawn later. AddPackage records and forwards,
 * RemovePackage reverses that, and OnDisabled withdraws what is left. The service is looked up
 * anew for each call; without one, only the list changes.
 */
#include "kit/presentation/shared_ui/arbitrated_ui_trigger.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/framework/roots/scene_mono.h"
#include "kit/presentation/shared_ui/shared_ui_service.h"

namespace presentation {

namespace {

const engine::Registered<ArbitratedUITriggerPackage> s_package;
const engine::Registered<ArbitratedUITrigger> s_trigger;

}  // namespace

void ArbitratedUITriggerPackage::Describe(engine::Fields& f) { f("ArbitrationPreferences", m_arbitrationPreferences); }

void ArbitratedUITrigger::Describe(engine::Fields& f) {
    f("AddPackage", &ArbitratedUITrigger::AddPackage)("RemovePackage", &ArbitratedUITrigger::RemovePackage);
}

engine::Maybe<ISharedUIService> ArbitratedUITrigger::FindSharedUIService() {
    const auto scene = framework::SceneMono::Instance();
    return scene ? scene->GetServiceManager().GetServiceImplementing<ISharedUIService>() : nullptr;
}

void ArbitratedUITrigger::AddPackage(std::shared_ptr<ArbitratedUITriggerPackage> package) {
    if (!package) return;
    m_activePackages.Add(package);
    if (const auto service = FindSharedUIService()) service->AddContestants(package->ArbitrationPreferences());
}

void ArbitratedUITrigger::RemovePackage(std::shared_ptr<ArbitratedUITriggerPackage> package) {
    // A package that isn't in the list ends here, so this trigger withdraws no wishes that it
    // didn't add. Null ends here too, as AddPackage keeps it out of the list.
    if (!m_activePackages.Remove(package)) return;
    if (const auto service = FindSharedUIService()) service->RemoveContestants(package->ArbitrationPreferences());
}

void ArbitratedUITrigger::OnDisabled() {
    const auto service = FindSharedUIService();
    // The list is already empty when the first package is withdrawn; the loop runs over its former
    // content.
    for (const auto& package : std::exchange(m_activePackages, {})) {
        if (service) service->RemoveContestants(package->ArbitrationPreferences());
    }
}

}  // namespace presentation
