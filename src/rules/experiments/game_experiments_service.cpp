#include "rules/experiments/game_experiments_service.h"

#include <fmt/format.h>

#include "engine/base/text.h"
#include "kit/foundation/json.h"
#include "rules/account/game_account.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/experiments/experiment_group_picker.h"
#include "rules/experiments/experiments_settings_provider.h"
#include "rules/experiments/game_account_experiment_save.h"

namespace experiments {

GameExperimentsService::GameExperimentsService(settings::IRemoteSettingsService& remoteSettings, account::GameAccountProvider& accounts,
                                               const ExperimentsSettingsProvider& settingsProvider,
                                               ExperimentGroupPickerMinuteSplitter& groupPicker,
                                               conditions::PrerequisitePackageProviderService& packageProvider,
                                               config::GameConfigurationService& configuration)
    : m_remoteSettings(remoteSettings),
      m_gameAccountService(accounts),
      m_experimentsSettingsProvider(settingsProvider),
      m_experimentGroupPicker(groupPicker),
      m_prerequisitePackageProviderService(packageProvider),
      m_configuration(configuration) {
    remoteSettings.OnRemoteSettingsUpdated.Add(this, &GameExperimentsService::OnRemoteSettingsUpdated);
}

GameAccountExperimentSave GameExperimentsService::SaveManager() const { return GameAccountExperimentSave(m_gameAccountService.Account()); }

void GameExperimentsService::Init() {
    RevertExperiments();
    m_experiments = m_experimentsSettingsProvider.GetExperiments();
    m_isInitialised = true;
}

void GameExperimentsService::ApplyExperiments() {
    // Each experiment is applied in a guard of its own, as its conditions may come from the backend: an error in them costs only
    // that experiment.
    for (Experiment& experiment : m_experiments) engine::Guarded(experiment.Profile.Name, [&] { Apply(experiment); });
    m_experimentsApplied = true;
}

void GameExperimentsService::Apply(Experiment& experiment) {
    const ExperimentProfile& profile = experiment.Profile;
    const auto saved = SaveManager().TryGetGroupForExperiment(profile.Name);
    auto group = saved ? profile.TryGetGroup(*saved) : nullptr;
    if (!group) {
        const auto& package = m_prerequisitePackageProviderService.DefaultPackage();
        if (profile.Prerequisites.CheckPrerequisites(package)) {
            group = m_experimentGroupPicker.TryPickGroupForExperiment(experiment, package);
        }
        if (!group) return;
        SaveManager().SetGroupForExperiment(profile.Name, group->Name);
    }
    experiment.Apply(*group, m_configuration);
}

void GameExperimentsService::RevertExperiments() {
    for (Experiment& experiment : m_experiments) experiment.Revert(m_configuration);
}

void GameExperimentsService::Clear(Experiment& experiment) {
    experiment.Revert(m_configuration);
    SaveManager().ClearGroupForExperiment(experiment.Profile.Name);
}

void GameExperimentsService::ClearExperiments() {
    for (Experiment& experiment : m_experiments) Clear(experiment);
    m_experimentsApplied = false;
}

void GameExperimentsService::RemoveExperiments(const std::vector<std::string>& names) {
    const auto isNamed = [&](const Experiment& experiment) {
        return std::find(names.begin(), names.end(), experiment.Profile.Name) != names.end();
    };
    for (Experiment& experiment : m_experiments) {
        if (isNamed(experiment)) Clear(experiment);
    }
    std::erase_if(m_experiments, isNamed);
}

void GameExperimentsService::OnRemoteSettingsUpdated() {
    if (!m_isInitialised) return;
    if (m_remoteSettings.HasPlayerChanged()) return Replace(m_experimentsSettingsProvider.GetExperiments());
    if (auto remote = m_experimentsSettingsProvider.TryGetRemoteExperiments()) Replace(std::move(*remote));
}

void GameExperimentsService::Replace(engine::List<Experiment> experiments) {
    RevertExperiments();
    for (Experiment& old : m_experiments) {
        const auto isSame = [&](const Experiment& experiment) { return experiment.Profile.Name == old.Profile.Name; };
        if (std::none_of(experiments.begin(), experiments.end(), isSame)) Clear(old);
    }
    m_experiments = std::move(experiments);
    ApplyExperiments();
}

std::optional<std::string> GameExperimentsService::TryGetGroupForExperiment(const std::string& experimentName) const {
    return m_gameAccountService.ActiveAccount() ? SaveManager().TryGetGroupForExperiment(experimentName) : std::nullopt;
}

std::vector<std::string> GameExperimentsService::GetActiveExperiments() const {
    std::vector<std::string> names;
    for (const Experiment& experiment : m_experiments) names.push_back(experiment.Profile.Name);
    return names;
}

std::vector<std::optional<std::string>> GameExperimentsService::GetActiveExperimentGroups() const {
    std::vector<std::optional<std::string>> groups;
    for (const Experiment& experiment : m_experiments) {
        const auto& group = experiment.ActiveGroupProfile();
        groups.push_back(group ? std::optional(group->Name) : std::nullopt);
    }
    return groups;
}

std::vector<std::optional<std::string>> GameExperimentsService::GetActiveExperimentsAnalyticsMessage() const {
    auto messages = GetActiveExperimentGroups();
    for (std::size_t i = 0; i < messages.size(); ++i) {
        if (messages[i]) messages[i] = m_experiments[i].Profile.Name + " > " + *messages[i];
    }
    return messages;
}

std::string GameExperimentsService::CreateExperimentGroupAssignmentsString() const {
    std::vector<std::string> assignments;
    for (const Experiment& experiment : m_experiments) assignments.push_back(experiment.CreateGroupAssignmentString());
    return engine::Join(assignments, " ");
}

std::string GameExperimentsService::ToString() const { return foundation::Json::Serialize(m_experiments, true); }

std::string GameExperimentsService::GenerateDestructiveExperimentGroupDistributionTestReport(int iterations) {
    const auto originalGroups = GetActiveExperimentGroups();
    std::vector<engine::OrderedMap<std::string, int>> counts(m_experiments.size());
    for (int iteration = 0; iteration < iterations; ++iteration) {
        ClearExperiments();
        ApplyExperiments();
        const auto groups = GetActiveExperimentGroups();
        for (std::size_t i = 0; i < groups.size(); ++i) ++counts[i][groups[i].value_or("<none>")];
    }

    std::string report = fmt::format("Experiment Group Distribution Test after {} iterations:\n", iterations);
    for (std::size_t i = 0; i < counts.size(); ++i) {
        report += fmt::format("  {}\n", m_experiments[i].Profile.Name);
        for (const auto& [group, count] : counts[i])
            report += fmt::format("    {}: {} ({:.1f}%)\n", group, count, 100. * count / iterations);
    }

    ClearExperiments();
    for (std::size_t i = 0; i < originalGroups.size(); ++i) {
        if (!originalGroups[i]) continue;
        Experiment& experiment = m_experiments[i];
        report += fmt::format("Restoring original group {} to experiment {}\n", *originalGroups[i], experiment.Profile.Name);
        experiment.Apply(*experiment.Profile.TryGetGroup(*originalGroups[i]), m_configuration);
    }
    return report;
}

}  // namespace experiments
