#include "rules/experiments/experiments_settings_provider.h"

#include "engine/data/fields.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/json.h"

namespace experiments {

static constexpr const char* k_experimentsPath = "DATA/Experiments.json";

void ExperimentRemoteSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("Experiments", Experiments);
}

engine::List<Experiment> ExperimentsSettingsProvider::GetExperiments() const {
    if (auto remote = TryGetRemoteExperiments()) return std::move(*remote);
    engine::List<Experiment> experiments;
    // The file may come from afar; a slip in it must not keep the game from starting, nor take the other experiments away.
    const auto read = [&](const std::string& text) {
        const engine::Value file = engine::ParseJson(text);
        for (const engine::Value& experiment : file.AsArray())
            engine::Guarded(k_experimentsPath, [&] { experiments.Add(foundation::Json::Deserialize<Experiment>(experiment)); });
    };
    engine::Guarded(k_experimentsPath, [&] { m_CAS.ReadText(k_experimentsPath, read); });
    return experiments;
}

std::optional<engine::List<Experiment>> ExperimentsSettingsProvider::TryGetRemoteExperiments() const {
    auto model = m_remoteSettingsService.TryGetDataModelCopy<ExperimentRemoteSettings>();
    if (!model || model->Priority <= 0) return std::nullopt;
    return std::move(model->Experiments);
}

}  // namespace experiments
