#pragma once

#include "rules/experiments/experiment.h"
#include "services/settings/iremote_settings_service.h"

namespace content {
class ContentAbstractionSystem;
}

namespace experiments {

class ExperimentRemoteSettings : public settings::GameSettingsDataModel {
public:
    engine::List<Experiment> Experiments;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.experiment-settings-model.v1"; }
    std::vector<settings::EntryList> IndependentEntries() const override { return {{"Experiments", "Profile.Name"}}; }
    void Describe(engine::Fields& f) override;
};

// Knows which experiments there are: the backend's, or else those of the game's content.
class ExperimentsSettingsProvider {
public:
    ExperimentsSettingsProvider(const settings::IRemoteSettingsService& remoteSettings, content::ContentAbstractionSystem& cas)
        : m_remoteSettingsService(remoteSettings), m_CAS(cas) {}

    engine::List<Experiment> GetExperiments() const;
    // The backend's list, if it has sent one that counts.
    std::optional<engine::List<Experiment>> TryGetRemoteExperiments() const;

private:
    const settings::IRemoteSettingsService& m_remoteSettingsService;
    content::ContentAbstractionSystem& m_CAS;
};

}  // namespace experiments
