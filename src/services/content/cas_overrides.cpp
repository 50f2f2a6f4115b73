/*
 * Lays single files from the remote settings over the game's content. On each settings update the
 * old tree is taken out of the content system, the provider builds a new tree and a table of
 * packed data from the model, and the tree is merged in. When a file is then read, the provider
 * finds its data by path and unpacks it at that moment. The provider belongs to
 * RemoteContentOverrides, and the content system only holds a pointer to it.
 */
#include "services/content/cas_overrides.h"

#include "engine/data/fields.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/content/tree/virtual_utils.h"
#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/codecs/gzip.h"
#include "kit/foundation/log_utils.h"

namespace content {

void CASOverrideFileInfo::Describe(engine::Fields& f) { f("Path", Path)("Data", Data); }

void CASOverrideDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("Files", Files);
}

std::string CASRemoteSettingsUtils::CreateDataStringFromBytes(std::string_view bytes) {
    return foundation::ToBase64(foundation::Gzip(bytes));
}

// Undoes the two steps in reverse order, Base64 first and then gzip; a failure in either gives
// none.
std::optional<std::string> CASRemoteSettingsUtils::CreateBytesFromDataString(std::string_view text) {
    const auto packed = foundation::FromBase64(text);
    return packed ? foundation::Gunzip(*packed) : std::nullopt;
}

// Starts from an empty tree and table, so files dropped from the settings vanish. Each entry is
// guarded by itself, so a bad one doesn't keep the rest from loading.
void CASRemoteSettingsExternalProvider::SetDataModel(const CASOverrideDataModel& model) {
    m_virtualMap = std::make_unique<VirtualFolderInfo>();
    m_overrideFiles.Clear();
    for (const CASOverrideFileInfo& file : model.Files) engine::Guarded(file.Path, [&] { Add(file); });
}

void CASRemoteSettingsExternalProvider::Add(const CASOverrideFileInfo& file) {
    constexpr std::string_view k_prefix = CASRemoteSettingsUtils::k_disablePathPrefix;
    // "DISABLE ui/a.json" gives the path "ui/a.json" with Disabled set and no data stored;
    // "ui/a.json" alone stores its data under that path.
    const bool isDisabled = file.Path.starts_with(k_prefix);
    const std::string path = file.Path.substr(isDisabled ? k_prefix.size() : 0);

    const VirtualPathInfo chain = VirtualUtils::CreateSkeletonVirtualResourcePathFromString(path, true);
    VirtualResourceInfo& resource = *chain.VirtualResource();
    resource.Type = VirtualResourceType::External;
    resource.Pack = "RemoteSettings";
    resource.Priority = 1;
    resource.Disabled = isDisabled;
    resource.SetFileSystemPath(isDisabled ? "" : path);
    // Must come before the data is stored: a path already in the tree fails here, so the data of
    // the first entry isn't overwritten.
    m_virtualMap->Merge(chain.VirtualRoot(), VirtualConflictMode::FailOnExisting, false);
    if (!isDisabled) m_overrideFiles.Set(path, file.Data);
}

std::optional<std::string> CASRemoteSettingsExternalProvider::LoadAllBytes(const VirtualResourceInfo& resource) {
    const std::string* const data = m_overrideFiles.Find(resource.FileSystemPath());
    return data ? CASRemoteSettingsUtils::CreateBytesFromDataString(*data) : std::nullopt;
}

std::shared_ptr<engine::Asset> CASRemoteSettingsExternalProvider::LoadAsset(const VirtualResourceInfo& resource) {
    foundation::LogUtils::WarningLog(
        fmt::format("This provider cannot load assets of type {} for resource {}", resource.Extension(), resource.Name()));
    return nullptr;
}

// The resource is taken by value because the routine lives on into the next frame. The callback
// still comes, with null, so a caller waiting for it isn't left hanging.
engine::Routine CASRemoteSettingsExternalProvider::LoadAssetAsync(VirtualResourceInfo resource, AssetLoaded onLoaded, int) {
    const auto asset = LoadAsset(resource);
    co_yield engine::k_nextFrame;
    onLoaded(asset);
}

RemoteContentOverrides::RemoteContentOverrides(ContentAbstractionSystem& cas, settings::IRemoteSettingsService& remoteSettings)
    : m_CAS(cas), m_remoteSettingsService(remoteSettings) {
    m_remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &RemoteContentOverrides::OnRemoteSettingsServiceUpdate);
    // Settings may have arrived before this object was made, so they are applied once without
    // waiting for an update.
    OnRemoteSettingsServiceUpdate();
}

// m_provider dies with this object, so the content system must let go of its pointer first.
RemoteContentOverrides::~RemoteContentOverrides() { m_CAS.SetExternalProvider(nullptr); }

void RemoteContentOverrides::OnRemoteSettingsServiceUpdate() {
    // A clash with a pack's file is logged and leaves the merge half done; neither that nor undoing it may stop the game.
    if (!m_provider.VirtualMap().Empty())
        engine::Guarded("Content overrides", [&] { m_CAS.RemoveFromVirtualMap(m_provider.VirtualMap()); });

    const auto model = m_remoteSettingsService.TryGetDataModelCopy<CASOverrideDataModel>().value_or(CASOverrideDataModel());
    // Destroys the previous tree, which is why it had to be removed from the content system above.
    m_provider.SetDataModel(model);
    m_CAS.SetExternalProvider(model.HasContent() ? &m_provider : nullptr);
    if (!model.HasContent()) return;
    engine::Guarded("Content overrides",
                    [&] { m_CAS.MergeIntoVirtualMap(m_provider.VirtualMap(), VirtualConflictMode::FailOnEqualPriority); });
}

}  // namespace content
