#include "rules/experiments/experiments_settings_provider.h"

#include "engine/data/fields.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/json.h"

namespace experiments {

namespace {

constexpr const char* k_experimentsPath = "DATA/Experiments.json";

// They may come from afar: a slip in one must neither keep the game from starting nor take the others away.
engine::List<Experiment> ReadEach(const engine::Value& list) {
    engine::List<Experiment> experiments;
    if (list.IsNull()) return experiments;
    for (const engine::Value& experiment : list.AsArray()) {
        engine::Guarded("An experiment is left out", [&] { experiments.Add(foundation::Json::Deserialize<Experiment>(experiment)); });
    }
    return experiments;
}

struct ExperimentsForm : engine::DataForm<engine::List<Experiment>> {
    static void Read(engine::List<Experiment>& target, const engine::Value& from, engine::DataReader&) { target = ReadEach(from); }
};

}  // namespace

void ExperimentRemoteSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("Experiments", Experiments, engine::TypeOf<engine::List<Experiment>, ExperimentsForm>());
}

engine::List<Experiment> ExperimentsSettingsProvider::GetExperiments() const {
    if (auto remote = TryGetRemoteExperiments()) return std::move(*remote);
    engine::List<Experiment> experiments;
    const auto read = [&](const std::string& text) { experiments = ReadEach(engine::ParseJson(text)); };
    engine::Guarded(k_experimentsPath, [&] { m_CAS.ReadText(k_experimentsPath, read); });
    return experiments;
}

std::optional<engine::List<Experiment>> ExperimentsSettingsProvider::TryGetRemoteExperiments() const {
    auto model = m_remoteSettingsService.TryGetDataModelCopy<ExperimentRemoteSettings>();
    if (!model || model->Priority <= 0) return std::nullopt;
    return std::move(model->Experiments);
}

}  // namespace experiments
