#pragma once

#include <optional>
#include <string>
#include <vector>

namespace engine {
class Fields;
class Assets;
}  // namespace engine

namespace content {

// How the build prepared content. The game itself has no use for it.
struct PreBuildInfo {
    std::vector<std::string> PrepackFilters;
    std::vector<std::string> MinimizePNGs;
    std::vector<std::string> DeleteFiles;

    void Describe(engine::Fields& f);
};

// What the build produced.
struct PostBuildInfo {
    std::string ManifestName;           // version of the game-content manifest to use
    bool UseAsFallbackSetting = false;  // use ManifestName only when the remote settings name no manifest
    std::vector<std::string> PrePackedLocalPackNames;
    std::vector<std::string> PrePackedZips;  // packs inside the app, unpacked at the first start

    void Describe(engine::Fields& f);
};

// Reads the two records that the build leaves among the app's built-in resources.
class BuildInfoProvider {
public:
    static constexpr const char* k_preBuildInfoResourcesPath = "BuildInfo/PreBuildInfo";
    static constexpr const char* k_postBuildInfoResourcesPath = "BuildInfo/PostBuildInfo";

    explicit BuildInfoProvider(const engine::Assets& resources) : m_resources(resources) {}

    // The record of how content was prepared; none when the app has none.
    const std::optional<PreBuildInfo>& GetPreBuildInfo();
    // The record of what the build produced; an empty one when the app has none.
    const PostBuildInfo& GetPostBuildInfo();
    bool LoadPreBuildInfo();
    bool LoadPostBuildInfo();

    // The build's own tools write the records.
    void SetPreBuildInfo(PreBuildInfo info) { m_preBuildInfo = std::move(info); }
    void SetPostBuildInfo(PostBuildInfo info) { m_postBuildInfo = std::move(info); }
    void SavePreBuildInfo(const std::string& applicationDataFolder);
    void SavePostBuildInfo(const std::string& applicationDataFolder);
    static std::string PreBuildInfoFilePath(const std::string& applicationDataFolder);
    static std::string PostBuildInfoFilePath(const std::string& applicationDataFolder);

private:
    const engine::Assets& m_resources;
    std::optional<PreBuildInfo> m_preBuildInfo;
    std::optional<PostBuildInfo> m_postBuildInfo;
};

}  // namespace content
