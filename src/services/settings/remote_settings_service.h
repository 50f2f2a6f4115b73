#pragma once

#include <optional>
#include <string>

#include "engine/base/task.h"
#include "kit/foundation/service_manager.h"
#include "services/settings/game_settings_data_model_provider.h"
#include "services/settings/iremote_settings_service.h"

namespace foundation {
class IResourceLoader;
}

namespace settings {

class IContentCatalogModel;
class IRemoteContentProvider;

// The game's tuning data: the built-in values of each model, and over them those from the backend that have a higher priority.
class RemoteSettingsService : public engine::Living, public IRemoteSettingsService, public foundation::IService {
public:
    static constexpr const char* k_typeName = "Quorvel.Core.RemoteSettingsService.RemoteSettingsService";

    // Without a content provider the built-in values hold for good.
    RemoteSettingsService(engine::Maybe<IRemoteContentProvider> contentEngineService, const DataModelClasses& classes,
                          const foundation::IResourceLoader& resources, std::string settingsFileInResources);

    // Takes the backend's settings, when the content engine has had its chance to fetch the catalogue.
    engine::Task<> CompleteInitialisation();
    // Takes the present catalogue's settings. False, and nothing changes, while none have come from the backend.
    bool RefreshSettingsFromContentEngine();
    // Takes the present catalogue's settings if it has come since they were last taken. Call it between two screens: a player who
    // keeps the game open for weeks connects only once.
    void TakeNewSettings();
    void NoteNewCatalog(const IContentCatalogModel&) { m_isCatalogNew = true; }

    GameSettingsDataModelProvider GetSettingsDataModelProviderCopy() const { return m_provider; }
    static bool IsDataModelFromRemote(const GameSettingsDataModel& model) {
        return model.DataSource == GameSettingsDataModel::Source::Remote;
    }

    // Takes a new player's first settings when their catalogue comes late. A player who has some keeps them until the next connect
    // or board.
    void HandleUpdate(float) override;

protected:
    engine::Maybe<const GameSettingsDataModel> FindDataModel(const std::type_info& type) const override {
        return m_provider.TryGetDataModel(type);
    }

private:
    void LoadFromResourcesAndMerge();
    void LoadFromContentEngineAndMerge(const IContentCatalogModel& catalog);
    void Merge(const DataModelList& models);

    const engine::Maybe<IRemoteContentProvider> m_contentEngineService;
    const std::string m_settingsInResourcesRelativePath;
    const DataModelList m_embeddedDataModels;
    GameSettingsDataModelProvider m_provider;
    std::optional<std::string> m_playerId;  // the player whose settings were taken last
    bool m_isCatalogNew = false;            // whether the settings of the last catalogue have yet to be taken
};

// The settings as they were when a scene began, for what must not change while it runs.
class SceneRemoteSettingsDataProvider {
public:
    explicit SceneRemoteSettingsDataProvider(const RemoteSettingsService& service)
        : m_provider(service.GetSettingsDataModelProviderCopy()) {}

    template <class T>
    std::optional<T> GetSettingsData() const {
        return m_provider.TryGetDataModelCopy<T>();
    }

private:
    const GameSettingsDataModelProvider m_provider;
};

}  // namespace settings
