/*
 * Builds the game's present settings in layers: class defaults, then the built-in JSON file, then
 * the backend's catalogue. The file is parsed once, at construction, and its models are merged
 * anew before each catalogue, so every refresh starts from the same base. A refresh makes the
 * fetched content current, merges its models by version and priority, notes the player and only
 * then tells the listeners. The constructor, the end of initialisation, a change of player and a
 * new catalogue can all lead to that same refresh.
 */
#include "services/settings/remote_settings_service.h"

#include "engine/base/type_name.h"
#include "engine/data/fields.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/json.h"
#include "services/settings/remote_content_provider.h"

namespace settings {

namespace {

const foundation::IDebug& SettingsLog() {
    static const auto s_debug = foundation::DebugManager::GetDebug<RemoteSettingsService>();
    return s_debug;
}

// The file of built-in settings.
struct GameSettingsGroupDataModel {
    std::string UserId;
    engine::OrderedMap<std::string, engine::Value> DataModels;

    void Describe(engine::Fields& f) {
        f("UserId", UserId, engine::FieldStyle::Required)("DataModels", DataModels, engine::FieldStyle::Required);
    }
};

GameSettingsGroupDataModel ReadSettingsGroup(const foundation::IResourceLoader& resources, const std::string& path) {
    constexpr std::string_view k_failure = "[RemoteSettingsService] Impossible to deserialise the local data";
    GameSettingsGroupDataModel group;
    std::string text;
    // The text is kept outside the lambda so that the handlers below can log it. When parsing
    // throws, the assignment to group doesn't happen, and the models it would have filled stay at
    // their defaults.
    const auto read = [&](const std::string& next) {
        text = next;
        group = foundation::Json::Deserialize<GameSettingsGroupDataModel>(text);
    };
    try {
        resources.ReadText(path, read);
    } catch (const engine::SyntaxError& error) {
        SettingsLog().ErrorFormat("{} '{}'. The Json is malformed: {}", k_failure, text, error.what());
    } catch (const engine::DataError& error) {
        SettingsLog().ErrorFormat("{} '{}'. The Json doesn't match some deserialisation rules: {}", k_failure, text, error.what());
    }
    return group;
}

DataModelList LoadFromFileInResources(const foundation::IResourceLoader& resources, const std::string& path,
                                      const DataModelClasses& classes) {
    DataModelList models;
    for (const auto& [name, json] : ReadSettingsGroup(resources, path).DataModels) {
        const auto modelClass = std::find_if(classes.begin(), classes.end(), [&](const auto& known) { return known.name == name; });
        // Names in the file that no class goes by are skipped without a message.
        if (modelClass == classes.end()) continue;
        try {
            models.push_back(modelClass->Deserialise(json));
            models.back()->DataSource = GameSettingsDataModel::Source::Embedded;
        } catch (const engine::DataError&) {
            // An error isn't reported here, as the merge reports the missing model.
        }
    }
    return models;
}

}  // namespace

void IRemoteSettingsService::ReportUnknownModel(const std::type_info& type) {
    SettingsLog().Error("[RemoteSettingsService] Unable to retrieve " + engine::FullTypeName(type));
}

// The initialisers run in the order of the header's declarations. The path must stay declared
// before the embedded models, which are loaded through the member because the parameter has been
// moved from.
RemoteSettingsService::RemoteSettingsService(engine::Maybe<IRemoteContentProvider> contentEngineService, const DataModelClasses& classes,
                                             const foundation::IResourceLoader& resources, std::string settingsFileInResources)
    : m_contentEngineService(contentEngineService),
      m_settingsInResourcesRelativePath(std::move(settingsFileInResources)),
      m_embeddedDataModels(LoadFromFileInResources(resources, m_settingsInResourcesRelativePath, classes)),
      m_provider(classes) {
    LoadFromResourcesAndMerge();
    // Comes after the built-in merge and before the first refresh, so that the catalogue's
    // settings are read over the built-in values rather than bare defaults.
    if (m_contentEngineService) m_contentEngineService->SetKnownSettings(m_provider);
    RefreshSettingsFromContentEngine();
}

engine::Task<> RemoteSettingsService::CompleteInitialisation() {
    RefreshSettingsFromContentEngine();
    co_return;
}

bool RemoteSettingsService::RefreshSettingsFromContentEngine() {
    if (!m_contentEngineService) return false;
    // Must come before ContentData(), which otherwise would still give the former catalogue.
    m_contentEngineService->UpdateData();
    const IContentCatalogModel& catalog = m_contentEngineService->ContentData();
    if (!catalog.HasSettings()) return false;
    LoadFromContentEngineAndMerge(catalog);
    return true;
}

void RemoteSettingsService::TakeNewSettings() {
    if (m_contentEngineService) m_contentEngineService->UpdateData();
    // If the catalogue has no settings, the refresh returns false and the flag stays set, so the
    // next call tries again.
    if (m_isCatalogNew) RefreshSettingsFromContentEngine();
}

void RemoteSettingsService::HandleUpdate(float) {
    if (!m_contentEngineService) return;
    const IContentCatalogModel& catalog = m_contentEngineService->ContentData();
    // An unset m_playerId differs from every id, even an empty one, so the first settings to
    // arrive are also taken here.
    if (catalog.HasSettings() && m_playerId != catalog.PlayerId()) RefreshSettingsFromContentEngine();
}

void RemoteSettingsService::LoadFromResourcesAndMerge() {
    // SetDataModel only accepts higher priorities, so without the reset a remote model of priority
    // 5 would keep out a built-in one of priority 1.
    m_provider.Reset();
    Merge(m_embeddedDataModels);
    for (const auto& [type, entry] : m_provider.DataModels()) {
        // A class that got no built-in model still has its default, whose "INVALID_VALUE" and
        // priority -1 fail this test.
        if (entry.model->IsValid()) continue;
        SettingsLog().ErrorFormat(
            "[RemoteSettingsService] The data '{}' in the embedded settings 'Resources/{}.json'"
            "doesn't match the target version or is missing! Please update it ASAP!",
            entry.modelClass.name, m_settingsInResourcesRelativePath);
    }
}

void RemoteSettingsService::LoadFromContentEngineAndMerge(const IContentCatalogModel& catalog) {
    LoadFromResourcesAndMerge();  // starts from the built-in values, so that nothing of an earlier catalogue stays
    Merge(catalog.GetOtaCatalog().BuildSettingsList(m_provider));
    // Compares before the id is overwritten. The first player "A" gives false, "B" after "A" gives
    // true, and "B" again gives false.
    m_hasPlayerChanged = m_playerId && *m_playerId != catalog.PlayerId();
    m_playerId = catalog.PlayerId();
    m_isCatalogNew = false;
    // Raised last, because listeners such as OverrideableSettingsProvider read HasPlayerChanged()
    // and copy the merged models during the call.
    OnRemoteSettingsUpdated.RaiseEach("OnRemoteSettingsUpdated");
}

void RemoteSettingsService::Merge(const DataModelList& models) {
    for (const auto& model : models) {
        // The store itself looks only at class and priority, so a model that states another
        // version has to be dropped here, however high its priority.
        if (model->TypeAndVersion == model->GetTargetTypeAndVersion()) m_provider.SetDataModel(model);
    }
}

}  // namespace settings
