#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "services/settings/game_settings_data_model.h"

namespace engine {
class Value;
}

namespace settings {

// One class of settings model.
struct DataModelClass {
    std::string_view name;  // the model's key in the built-in settings
    std::shared_ptr<GameSettingsDataModel> (*create)();

    template <class T>
    static DataModelClass Of(std::string_view name) {
        return {name, []() -> std::shared_ptr<GameSettingsDataModel> { return std::make_shared<T>(); }};
    }

    // A new model from its JSON. What that leaves out is as in the present model, if there is one. What doesn't fit throws an
    // engine::DataError.
    std::shared_ptr<GameSettingsDataModel> Deserialise(const engine::Value& json,
                                                       engine::Maybe<const GameSettingsDataModel> present = {}) const;
    // The model's JSON with the earlier one's entry in place of each independent one that can't be read, or without it where there is none.
    engine::Value WithReadableEntries(engine::Value json, const engine::Value& earlier) const;
};

using DataModelClasses = std::vector<DataModelClass>;
using DataModelList = std::vector<std::shared_ptr<GameSettingsDataModel>>;

// The present model of each class. The models themselves never change, so a copy of the store keeps the settings of its moment.
class GameSettingsDataModelProvider {
public:
    struct Entry {
        DataModelClass modelClass;
        std::shared_ptr<const GameSettingsDataModel> model;
    };

    // The store begins with each class and its defaults.
    explicit GameSettingsDataModelProvider(const DataModelClasses& classes);
    void Reset();
    // Puts a model in the place of the one of its class, but only when its priority is higher.
    void SetDataModel(std::shared_ptr<const GameSettingsDataModel> model);

    const engine::OrderedMap<std::type_index, Entry>& DataModels() const { return m_dataModels; }
    engine::Maybe<const GameSettingsDataModel> TryGetDataModel(const std::type_info& type) const;
    template <class T>
    std::optional<T> TryGetDataModelCopy() const {
        const auto model = TryGetDataModel(typeid(T));
        return model ? std::optional(static_cast<const T&>(*model)) : std::nullopt;
    }
    // The entry of the class whose data has that type and version: "kq.lives-settings-model.v1".
    engine::Maybe<const Entry> TryGetEntry(std::string_view typeAndVersion) const;

private:
    engine::OrderedMap<std::type_index, Entry> m_dataModels;
};

}  // namespace settings
