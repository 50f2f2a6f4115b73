#pragma once

#include "services/settings/iremote_settings_service.h"

namespace profiling {

// Remote settings that consist of one model.
template <class Model>
class ServedModel : public settings::IRemoteSettingsService {
public:
    Model model;

private:
    engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return model; }
};

}  // namespace profiling
