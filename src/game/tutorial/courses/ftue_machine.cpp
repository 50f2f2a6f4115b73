/*
 * Connects lists of conditions to the states of a course, block or step. Build makes and registers
 * the lists, Poll evaluates them, and a list that is met comes back through OnProgressChanged to
 * OnMet, which changes the state. That change may drop or rebuild lists while Poll is still in its
 * loop.
 */
#include "game/tutorial/courses/ftue_machine.h"

#include "kit/foundation/log_utils.h"
#include "rules/conditions/game_prerequisite_instances.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/conditions/types/trigger_prerequisites.h"

namespace tutorial {

void FTUEMachine::Build(std::initializer_list<FTUEListKind> kinds) {
    Drop(kinds);
    for (const FTUEListKind kind : kinds) {
        const auto& collection = Definition().Prerequisites(kind);
        // A missing Activation still gets a list, which is empty and so met at once; other missing
        // kinds get none.
        if (!collection && kind != Activation) continue;
        auto list = std::make_shared<conditions::GamePrerequisiteInstanceList>(Definition().Name + "_" + engine::EnumName(kind));
        if (collection) {
            conditions::TriggerPrerequisiteUtils::ResetTriggerPrerequisites(*collection);
            list->AddPrerequisitesAsGamePrerequisteInstancesWithParameters(*collection,
                                                                           m_services.PrerequisitePackageProviderService.DefaultPackage());
        }
        list->RegisterWith(m_services.PrerequisiteCallbackService);
        list->ProgressChangedEvent.Add(this, &FTUEMachine::OnProgressChanged);
        m_lists.at(static_cast<std::size_t>(kind)) = std::move(list);
    }
}

void FTUEMachine::Drop(std::initializer_list<FTUEListKind> kinds) {
    for (const FTUEListKind kind : kinds) {
        const auto& list = m_lists.at(static_cast<std::size_t>(kind));
        if (!list || !list->IsAlive()) continue;
        list->UnregisterFrom(m_services.PrerequisiteCallbackService);
        list->MarkDead();
    }
}

void FTUEMachine::DestroyPrerequisites() { Drop({Activation, Expiry, Postponement, Retry, Abandonment, Completion}); }

void FTUEMachine::Poll() {
    // While a constructor runs, lock gives null where shared_from_this would throw; the course
    // polls from its constructor.
    const auto self = weak_from_this().lock();
    for (const auto& slot : m_lists) {
        // The copy keeps the list alive when a callback fills its slot anew. If Activation and
        // Expiry are both met, Activation comes first and drops Expiry, which is then skipped as
        // dead.
        const auto list = slot;
        if (!list || !list->IsAlive()) continue;
        for (const auto& instance : list->Instances()) instance->Evaluate();
        list->Evaluate(/*evaluatePrerequisites*/ false);
    }
}

void FTUEMachine::OnProgressChanged(framework::PrerequisiteInstanceListBase& list, bool met, float) {
    const auto slot = std::ranges::find_if(m_lists, [&](const auto& held) { return held.get() == &list; });
    if (!met || slot == m_lists.end()) return;
    const auto self = weak_from_this().lock();
    const auto running = *slot;
    // The place in the array gives the kind: slot 3 is Retry.
    OnMet(static_cast<FTUEListKind>(slot - m_lists.begin()));
}

void FTUEMachine::RefuseEntry(std::string_view entered, std::string_view current) {
    foundation::LogUtils::ErrorLog(fmt::format("Can't enter {} state from {}", entered, current));
}

}  // namespace tutorial
