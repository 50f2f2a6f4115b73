#include "game/conditions/game_prerequisites.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/account/game_account.h"

namespace conditions {

using framework::PrerequisiteDelegatePair;
using framework::PrerequisitePackage;

static const engine::Registered<MatchLevelPrerequisite> s_matchLevelPrerequisite;

std::optional<int> MatchLevelPrerequisite::FirstValue(const PrerequisitePackage& parameters) const {
    if (const auto level = parameters.GetInt(GamePrerequisiteParamTypes::k_overrideLevelIndex)) return level;
    const auto account = parameters.Get<account::GameAccount*>(GamePrerequisiteParamTypes::k_gameAccount);
    return account ? std::optional((*account)->MatchGameProgress().GetLevelIndex()) : std::nullopt;
}

void MatchLevelPrerequisite::Describe(engine::Fields& f) {
    framework::IntComparisonPrerequisiteBase::Describe(f);
    f("MatchLevel", m_matchLevel)("Comparison", m_comparison);
}

void GamePrerequisiteInstance::Evaluate() {
    if (m_met) return;
    const auto* const withProgress = dynamic_cast<const framework::IPrerequisiteProgress*>(Prerequisite().get());
    const auto progress = withProgress ? withProgress->TryGetProgress(m_parameters) : std::nullopt;
    m_met = progress ? progress->met : Prerequisite()->IsMet(m_parameters);
    m_progress = progress ? progress->share : m_met ? 1.f : 0.f;
}

GamePrerequisiteInstanceList::GamePrerequisiteInstanceList(const framework::PrerequisiteCollection& prerequisites,
                                                           const PrerequisitePackage& parameters)
    : PrerequisiteInstanceListBase({}, CallbackResponseModeEnum::EvaluateOneAndCheckAll) {
    for (const auto& prerequisite : prerequisites.prerequisites) {
        AddPrerequisiteInstance(std::make_shared<GamePrerequisiteInstance>(prerequisite, parameters));
    }
}

void GamePrerequisiteInstanceList::Evaluate(bool evaluatePrerequisites) {
    if (m_met) return;
    for (const auto& instance : Instances()) {
        if (evaluatePrerequisites) instance->Evaluate();
        if (!instance->Met()) return;
    }
    m_met = true;
    InvokeProgressChangedEvent();
}

class GamePrerequisiteCallbackService::Polled : public framework::IPrerequisiteCallbackLinkup {
public:
    bool LinkPrerequisiteCallbacks(const PrerequisiteDelegatePair& registration) override {
        m_registrations.Add(registration);
        return true;
    }
    bool UnlinkPrerequisiteCallbacks(const PrerequisiteDelegatePair& registration) override { return m_registrations.Remove(registration); }
    void Invoke() const {
        const auto registrations = m_registrations;  // callbacks may change them
        for (const auto& [prerequisite, callback] : registrations) callback(*prerequisite);
    }

private:
    engine::List<PrerequisiteDelegatePair> m_registrations;
};

GamePrerequisiteCallbackService::GamePrerequisiteCallbackService() {
    auto polled = std::make_unique<Polled>();
    m_updateCallbacks = *polled;
    m_evaluatedLinkup = std::move(polled);
}

void GamePrerequisiteCallbackService::Update() { m_updateCallbacks->Invoke(); }

}  // namespace conditions
