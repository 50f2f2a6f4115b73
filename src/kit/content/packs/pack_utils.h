#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kit/content/variants/designation.h"
#include "kit/content/variants/permutation_set.h"

namespace content {

struct PackInfo;

// What a pack's name says: whom the pack is for and what it holds.
struct PackNameParts {
    PermutationSet Permutations;
    DesignationList Designations;
};

struct PackNameReading {
    bool allowInvalidPermutations = false;
    bool localOnly = false;  // the name tells only what the pack holds, and not whom it is for
    bool logErrors = false;  // a bad name is reported as an error, which ends the operation
    bool filter = false;     // "*" and "**" are allowed
};

// How packs are called and how their folders are laid out.
struct PackUtils {
    static constexpr char k_packPermutationSpacer = '_';
    static constexpr std::string_view k_packInfoFileName = "Info.json";
    static constexpr std::string_view k_packManifestFileName = "Manifest.json";
    static constexpr std::string_view k_catalogManifestFileName = "Catalog.json";
    static constexpr std::string_view k_invalidPackName = "INVALID_PACK";
    static constexpr std::string_view k_defaultConsolidatedResourcesPackName = "CONSOLIDATEDRESOURCES";

    // What a pack's name begins with: "V1_ANDROID_HI_EN".
    static std::string GetPackPrefix(const PermutationSet& permutations);
    // A pack's full name: "V1_ANDROID_HI_EN_CORE".
    static std::string GetPackName(const PermutationSet& permutations, std::string_view name);
    static std::string GetPackName(const PermutationSet& permutations, const DesignationList& designations);
    static std::optional<PackNameParts> GetPermutationsAndDesignationsFromPackName(std::string_view packName, PackNameReading reading = {});
    // The prefixes, and the names, of all packs that a client with these permutations can use.
    static std::vector<std::string> GetAllCompatiblePackPrefixes(const PermutationSet& permutations);
    static std::vector<std::string> GetAllCompatiblePackNames(const PermutationSet& permutations, const DesignationList& designations);

    static std::string PackInfoRelativeFilePath() { return std::string(k_packInfoFileName); }
    static std::string PackManifestRelativeFilePath() { return std::string(k_packManifestFileName); }
    static std::string GetAssetBundleFileRelativePathInPack(std::string_view assetBundleName);
    static std::string GetDataFileRelativePathInPack(std::string_view dataPath);
    static std::string GetResourceRelativePathInRetainedResources(std::string_view path);

    // Describes a plain folder of files as if it were a pack; its files appear below the mount path.
    static std::shared_ptr<PackInfo> CreatePackInfoForRawDirectory(const std::string& path, const std::string& packName,
                                                                   std::string_view virtualMount, int priority);
};

}  // namespace content
