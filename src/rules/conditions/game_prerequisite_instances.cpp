#include "rules/conditions/game_prerequisite_instances.h"

#include <fmt/format.h>

#include "engine/data/type_registry.h"
#include "kit/foundation/account/base_data.h"
#include "kit/framework/conditions/comparison_prerequisite.h"

namespace conditions {

GamePrerequisiteInstanceBase::GamePrerequisiteInstanceBase(std::shared_ptr<const framework::IPrerequisite> prerequisite,
                                                           const framework::PrerequisitePackage& parameters, float weight)
    : PrerequisiteInstanceBase(std::move(prerequisite)), m_parameters(parameters) {
    m_progressWeight = weight;
}

void GamePrerequisiteInstanceBase::Evaluate() {
    if (Met()) return;
    const auto* const withProgress = dynamic_cast<const framework::IPrerequisiteProgress*>(Prerequisite().get());
    if (const auto progress = withProgress ? withProgress->TryGetProgress(m_parameters) : std::nullopt) {
        SetResult(progress->met, progress->share);
    } else {
        const bool met = Prerequisite()->IsMet(m_parameters);
        SetResult(met, met ? 1 : 0);
    }
}

void GamePrerequisiteInstance::SetResult(bool met, float progress) {
    m_met = met;
    m_progress = progress;
}

GameAccountPrerequisiteInstance::GameAccountPrerequisiteInstance(const std::string& name,
                                                                 std::shared_ptr<const framework::IPrerequisite> prerequisite,
                                                                 const framework::PrerequisitePackage& parameters,
                                                                 foundation::IBufferedDataProvider& gameAccount, float weight)
    : GamePrerequisiteInstanceBase(std::move(prerequisite), parameters, weight), m_gameAccount(gameAccount), m_metKey("Prereq_" + name) {}

bool GameAccountPrerequisiteInstance::Met() const { return m_gameAccount.Bools().GetValueOrDefault(m_metKey); }

float GameAccountPrerequisiteInstance::Progress() const { return m_gameAccount.Floats().GetValueOrDefault(m_metKey); }

void GameAccountPrerequisiteInstance::SetResult(bool met, float progress) {
    m_gameAccount.Bools().Set(m_metKey, met);
    m_gameAccount.Floats().Set(m_metKey, progress);
}

void GamePrerequisiteInstanceList::AddPrerequisitesAsGamePrerequisteInstancesWithParameters(
    const framework::PrerequisiteCollection& prerequisites, const framework::PrerequisitePackage& parameters) {
    for (const auto& prerequisite : prerequisites.prerequisites) {
        AddPrerequisiteInstance(std::make_shared<GamePrerequisiteInstance>(prerequisite, parameters));
    }
}

void GamePrerequisiteInstanceList::AddPrerequisitesAsGameAccountPrerequisiteInstancesWithParameters(
    const framework::PrerequisiteCollection& prerequisites, const framework::PrerequisitePackage& parameters,
    foundation::IBufferedDataProvider& gameAccount) {
    int index = 0;
    for (const auto& prerequisite : prerequisites.prerequisites) {
        const std::string name = fmt::format("{}_{}_{}", Name(), index++, engine::TypeRegistry::NameOf(*prerequisite));
        AddPrerequisiteInstance(std::make_shared<GameAccountPrerequisiteInstance>(name, prerequisite, parameters, gameAccount));
    }
}

void GamePrerequisiteInstanceList::Evaluate(bool evaluatePrerequisites) {
    if (m_met && !m_modes.allowRegression) return;

    const bool isWeighted = m_modes.weightMode == WeightModeEnum::Enabled;
    bool met = true;
    float weightSum = 0, weightedTotal = 0;
    for (const auto& instance : Instances()) {
        if (evaluatePrerequisites) instance->Evaluate();
        met = met && instance->Met();
        if (!met && !isWeighted) break;
        weightSum += instance->ProgressWeight();
        weightedTotal += instance->ProgressWeight() * (instance->Met() ? 1 : instance->Progress());
    }

    const float progress = isWeighted && weightSum != 0 ? weightedTotal / weightSum : 0;
    const bool isNews = met != m_met || (m_modes.eventMode == ProgressEventModeEnum::InvokeOnProgress && progress != m_progress);
    m_met = met;
    m_progress = progress;
    if (isNews) InvokeProgressChangedEvent();
}

}  // namespace conditions
