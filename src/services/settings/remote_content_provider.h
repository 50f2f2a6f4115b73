#pragma once

#include <string>

#include "services/settings/game_settings_data_model_provider.h"

namespace settings {

// The settings in the backend's catalogue.
class IOtaCatalog {
public:
    virtual ~IOtaCatalog() = default;
    // Freshly reads the settings of the classes that the store knows, each with its key and the source Remote.
    virtual DataModelList BuildSettingsList(const GameSettingsDataModelProvider& provider) const = 0;
};

class IContentCatalogModel {
public:
    virtual ~IContentCatalogModel() = default;
    // Whether the catalogue came from the backend.
    virtual bool IsRemote() const = 0;
    // The player to whom the backend has offered this catalogue.
    virtual const std::string& PlayerId() const = 0;
    virtual const IOtaCatalog& GetOtaCatalog() const = 0;
    // Whether the catalogue's settings came, too.
    virtual bool HasSettings() const { return IsRemote(); }
};

// Fetches the backend's catalogue.
class IRemoteContentProvider {
public:
    virtual ~IRemoteContentProvider() = default;
    // Makes the content that was fetched last the present catalogue.
    virtual void UpdateData() = 0;
    // Sets the settings over which those of a catalogue are read. One that can't be read is taken from the earlier catalogue.
    virtual void SetKnownSettings(const GameSettingsDataModelProvider& known) = 0;
    virtual const IContentCatalogModel& ContentData() const = 0;
};

}  // namespace settings
