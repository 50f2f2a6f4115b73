/*
 * Finds a scene's view component by its class, and judges how well a variant of a view fits the
 * player. The variant providers take the first Chosen variant they meet and keep a Fallback for
 * when there is none.
 */
#include "game/framework/flow_view_providers.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/framework/conditions/prerequisite.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/experiments/game_experiments_service.h"

namespace framework {

static const engine::Registered<FlowViewMonoProviderService> s_flowViewMonoProviderService;

void FlowViewMonoProviderService::Describe(engine::Fields& f) { f("FlowViewMonos", m_flowViewMonos); }

IFlowViewMono* FlowViewMonoProviderService::Find(const std::type_info& type) const {
    for (auto reference = m_flowViewMonos.rbegin(); reference != m_flowViewMonos.rend(); ++reference) {
        IFlowViewMono* const mono = reference->Get();
        // Only the exact class matches: a component of a derived class is not found under its
        // base. Empty entries are passed over.
        if (mono && typeid(*mono) == type) return mono;
    }
    return nullptr;
}

VariantFit FitOf(const IExperimentFlowMonoVariant& variant, const experiments::GameExperimentsService& experiments) {
    if (experiments.TryGetGroupForExperiment(variant.TargetExperiment()) == variant.TargetGroup()) return VariantFit::Chosen;
    // A variant that names just one of the two is no fallback.
    return variant.TargetExperiment().empty() && variant.TargetGroup().empty() ? VariantFit::Fallback : VariantFit::Unfit;
}

VariantFit FitOf(const IFlowMonoVariantPrerequisites& variant, conditions::PrerequisitePackageProviderService& packages) {
    const auto conditions = variant.Prerequisites();
    // Sorted out before the check: if an empty collection passed it, this variant would be Chosen
    // and could win over a later one whose conditions are met.
    if (!conditions || conditions->Prerequisites().prerequisites.empty()) return VariantFit::Fallback;
    return conditions->CheckPrerequisites(packages.DefaultPackage()) ? VariantFit::Chosen : VariantFit::Unfit;
}

}  // namespace framework
