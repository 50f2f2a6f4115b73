#pragma once

#include <optional>
#include <typeinfo>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "services/settings/game_settings_data_model.h"

namespace settings {

// Holds the present settings of every feature. Consumers take copies, and take new ones after each update.
class IRemoteSettingsService {
public:
    virtual ~IRemoteSettingsService() = default;

    engine::Listeners<> OnRemoteSettingsUpdated;
    // Whether the last update brought another player's settings. Values that were taken for the former player no longer count then.
    bool HasPlayerChanged() const { return m_hasPlayerChanged; }

    template <class T>
    std::optional<T> TryGetDataModelCopy() const {
        const auto* const model = dynamic_cast<const T*>(FindDataModel(typeid(T)).Get());
        return model ? std::optional(*model) : std::nullopt;
    }
    // A copy of the present model. Unlike TryGetDataModelCopy, it logs an error for a class that isn't among the game's models.
    template <class T>
    std::optional<T> GetDataModelCopy() const {
        auto copy = TryGetDataModelCopy<T>();
        if (!copy) ReportUnknownModel(typeid(T));
        return copy;
    }

protected:
    bool m_hasPlayerChanged = false;

    virtual engine::Maybe<const GameSettingsDataModel> FindDataModel(const std::type_info& type) const = 0;

private:
    static void ReportUnknownModel(const std::type_info& type);
};

}  // namespace settings
