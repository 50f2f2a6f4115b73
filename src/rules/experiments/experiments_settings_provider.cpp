#include "rules/experiments/experiments_settings_provider.h"

#include "engine/data/fields.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/json.h"
#include "kit/foundation/records/lenient_list.h"

namespace experiments {

namespace {

constexpr const char* k_experimentsPath = "DATA/Experiments.json";

struct BuiltInExperiments {
    engine::List<Experiment> Experiments;

    void Describe(engine::Fields& f) { f("Experiments", Experiments, foundation::LenientList(Experiments)); }
};

}  // namespace

void ExperimentRemoteSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("Experiments", Experiments);
}

engine::List<Experiment> ExperimentsSettingsProvider::GetExperiments() const {
    if (auto remote = TryGetRemoteExperiments()) return std::move(*remote);
    BuiltInExperiments builtIn;
    const auto read = [&](const std::string& text) {
        foundation::Json::Populate(engine::Value(engine::Value::Object{{"Experiments", engine::ParseJson(text)}}), builtIn);
    };
    engine::Guarded(k_experimentsPath, [&] { m_CAS.ReadText(k_experimentsPath, read); });
    return std::move(builtIn.Experiments);
}

std::optional<engine::List<Experiment>> ExperimentsSettingsProvider::TryGetRemoteExperiments() const {
    auto model = m_remoteSettingsService.TryGetDataModelCopy<ExperimentRemoteSettings>();
    if (!model || model->Priority <= 0) return std::nullopt;
    return std::move(model->Experiments);
}

}  // namespace experiments
