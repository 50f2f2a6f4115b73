#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/account/game_account_provider.h"
#include "rules/experiments/experiment.h"

namespace conditions {
class PrerequisitePackageProviderService;
}

namespace settings {
class IRemoteSettingsService;
}

namespace experiments {

class ExperimentGroupPickerMinuteSplitter;
class ExperimentsSettingsProvider;
class GameAccountExperimentSave;

// Puts the player into a group of each experiment, once, and applies those groups at every start. A list from the backend takes
// the place of the present one as soon as it arrives; for another player so does the game's own, if the backend has none for him.
class GameExperimentsService : public engine::Living, public framework::IService {
public:
    GameExperimentsService(settings::IRemoteSettingsService& remoteSettings, account::GameAccountProvider& accounts,
                           const ExperimentsSettingsProvider& settingsProvider, ExperimentGroupPickerMinuteSplitter& groupPicker,
                           conditions::PrerequisitePackageProviderService& packageProvider,
                           config::GameConfigurationService& configuration);

    // Reads the list of experiments anew, with no group in force. This and what follows needs an active account.
    void Init();
    // Puts the saved groups in force, and draws new ones where there is none yet and the experiment's conditions are met.
    void ApplyExperiments();
    bool ExperimentsApplied() const { return m_experimentsApplied; }
    // Ends all groups for this run; the account keeps them.
    void RevertExperiments();
    // Ends all groups, and the account forgets them too.
    void ClearExperiments();
    // Ends and forgets the groups of these experiments, which also leave the list.
    void RemoveExperiments(const std::vector<std::string>& names);

    // The group that the account remembers; none without an account too.
    std::optional<std::string> TryGetGroupForExperiment(const std::string& experimentName) const;
    // The next three have one entry for each experiment of the list; none where it has no group.
    std::vector<std::string> GetActiveExperiments() const;
    std::vector<std::optional<std::string>> GetActiveExperimentGroups() const;
    std::vector<std::optional<std::string>> GetActiveExperimentsAnalyticsMessage() const;
    // All groups in one text: "Start:L Tiles:!"
    std::string CreateExperimentGroupAssignmentsString() const;
    // The list of experiments as JSON.
    std::string ToString() const;
    // Draws so many times, and tells how the draws fall. The saved groups are lost.
    std::string GenerateDestructiveExperimentGroupDistributionTestReport(int iterations);

private:
    GameAccountExperimentSave SaveManager() const;
    void Apply(Experiment& experiment);
    void Clear(Experiment& experiment);
    void OnRemoteSettingsUpdated();
    // Experiments that have gone lose their groups for good; the others go on.
    void Replace(engine::List<Experiment> experiments);

    const settings::IRemoteSettingsService& m_remoteSettings;
    account::GameAccountProvider& m_gameAccountService;
    const ExperimentsSettingsProvider& m_experimentsSettingsProvider;
    ExperimentGroupPickerMinuteSplitter& m_experimentGroupPicker;
    conditions::PrerequisitePackageProviderService& m_prerequisitePackageProviderService;
    config::GameConfigurationService& m_configuration;
    engine::List<Experiment> m_experiments;
    bool m_isInitialised = false;
    bool m_experimentsApplied = false;
};

}  // namespace experiments
