#include "services/settings/game_settings_data_model_provider.h"

namespace settings {

std::shared_ptr<GameSettingsDataModel> DataModelClass::Deserialise(const engine::Value& json,
                                                                   engine::Maybe<const GameSettingsDataModel> present) const {
    auto model = create();
    if (present && !present->Stated.IsNull()) model->Read(present->Stated);
    model->Read(json);
    return model;
}

GameSettingsDataModelProvider::GameSettingsDataModelProvider(const DataModelClasses& classes) {
    for (const DataModelClass& modelClass : classes) {
        const auto model = modelClass.create();
        const GameSettingsDataModel& made = *model;
        m_dataModels.TryAdd(typeid(made), {modelClass, model});
    }
}

void GameSettingsDataModelProvider::Reset() {
    for (auto& [type, entry] : m_dataModels) entry.model = entry.modelClass.create();
}

void GameSettingsDataModelProvider::SetDataModel(std::shared_ptr<const GameSettingsDataModel> model) {
    if (!model) return;
    const GameSettingsDataModel& incoming = *model;
    Entry* const entry = m_dataModels.Find(typeid(incoming));
    if (entry && incoming.Priority > entry->model->Priority) entry->model = std::move(model);
}

engine::Maybe<const GameSettingsDataModel> GameSettingsDataModelProvider::TryGetDataModel(const std::type_info& type) const {
    const Entry* const entry = m_dataModels.Find(type);
    return entry ? entry->model.get() : nullptr;
}

engine::Maybe<const GameSettingsDataModelProvider::Entry> GameSettingsDataModelProvider::TryGetEntry(
    std::string_view typeAndVersion) const {
    for (const auto& [type, entry] : m_dataModels) {
        if (entry.model->GetTargetTypeAndVersion() == typeAndVersion) return entry;
    }
    return {};
}

}  // namespace settings
