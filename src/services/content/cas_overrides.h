#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "kit/content/tree/cas_external_provider.h"
#include "kit/content/tree/virtual_folder_info.h"
#include "services/settings/iremote_settings_service.h"

namespace content {

class ContentAbstractionSystem;

struct CASOverrideFileInfo {
    std::string Path;  // the path of the file that is replaced; with "DISABLE " in front, the file is hidden instead
    std::string Data;  // its bytes, packed with gzip and written in Base64

    void Describe(engine::Fields& f);
};

// Single files that the backend replaces or hides without shipping a pack.
class CASOverrideDataModel : public settings::GameSettingsDataModel {
public:
    engine::List<CASOverrideFileInfo> Files;

    bool HasContent() const { return !Files.empty(); }

    std::string_view GetTargetTypeAndVersion() const override { return "kq.cas-override-model.v1"; }
    void Describe(engine::Fields& f) override;
};

struct CASRemoteSettingsUtils {
    static constexpr std::string_view k_disablePathPrefix = "DISABLE ";

    static std::string CreateDataStringFromBytes(std::string_view bytes);
    // Unpacks the bytes that CreateDataStringFromBytes has packed into a text; none when the text can't be unpacked.
    static std::optional<std::string> CreateBytesFromDataString(std::string_view text);
};

// Serves the replaced files, and knows the tree in which they stand.
class CASRemoteSettingsExternalProvider : public ICASExternalProvider {
public:
    // Takes over the files. Of a path that is listed twice the first entry counts; the second is logged.
    void SetDataModel(const CASOverrideDataModel& model);
    VirtualFolderInfo& VirtualMap() { return *m_virtualMap; }

    std::optional<std::string> LoadAllBytes(const VirtualResourceInfo& resource) override;
    std::optional<std::string> LoadAllText(const VirtualResourceInfo& resource) override { return LoadAllBytes(resource); }
    // The provider holds data only, so no asset is ever found here.
    std::shared_ptr<engine::Asset> LoadAsset(const VirtualResourceInfo& resource) override;
    engine::Routine LoadAssetAsync(VirtualResourceInfo resource, AssetLoaded onLoaded, int priority) override;
    bool ReleaseAsset(const std::shared_ptr<engine::Asset>&) override { return false; }

private:
    void Add(const CASOverrideFileInfo& file);

    std::unique_ptr<VirtualFolderInfo> m_virtualMap = std::make_unique<VirtualFolderInfo>();
    engine::OrderedMap<std::string, std::string> m_overrideFiles;
};

// Keeps the files of the present settings over the game's content.
class RemoteContentOverrides : public engine::Living {
public:
    RemoteContentOverrides(ContentAbstractionSystem& cas, settings::IRemoteSettingsService& remoteSettings);
    ~RemoteContentOverrides() override;

private:
    void OnRemoteSettingsServiceUpdate();

    ContentAbstractionSystem& m_CAS;
    settings::IRemoteSettingsService& m_remoteSettingsService;
    CASRemoteSettingsExternalProvider m_provider;
};

}  // namespace content
