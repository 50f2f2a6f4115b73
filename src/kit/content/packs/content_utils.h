#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "kit/content/variants/designation.h"
#include "kit/content/variants/permutation_set.h"

namespace content {

// How folders of authored content are called, and which virtual path a file in them gets: folders that only say whom
// their content is for add nothing to it.
struct ContentUtils {
    static constexpr std::string_view k_resourcesFolderName = "Resources";
    static constexpr std::string_view k_resourcesPathFragment = "Resources/";
    static constexpr std::string_view k_disabledResourcesFolderName = "DisabledResources";
    static constexpr char k_virtualFolderSeparator = '/';
    static constexpr char k_controlSymbol = '_';
    // Files that an asset source can hand out as text.
    static constexpr std::string_view k_dataAssetExtensions[] = {"txt", "json", "bytes", "xml", "csv", "yaml", "fnt", "htm", "html"};

    static const char SystemDirectorySeparator;
    static std::string ConvertToVirtualFolderSeparators(std::string_view text);
    static std::string ConvertToSystemDirectorySeparators(std::string_view text);

    // Whether a relative path, with either separator, stays below the folder that it is joined to. Paths and names that come from packs and
    // archives must.
    static bool StaysInFolder(std::string_view path);

    // The basic name is what the folder is called in virtual paths.
    static ContentFolderType GetContentFolderTypeFromName(std::string_view name, std::string& basicName);
    static bool FolderTypeIncludedInVirtualPath(ContentFolderType type);
    // "P_ANDROID/DATA/_EVENTS_/Resources/Events.json" becomes "DATA/Events.json".
    static std::string ReformatPathAsVirtual(std::string_view path);

    // The files below the base folder that a virtual path can mean, for one kind of client or for any.
    struct FileSearch {
        engine::Maybe<const PermutationSet> permutationSet;
        bool formatAsResource = false;    // paths as the built-in resources are asked for: relative, without extension
        bool validateAsResource = false;  // only files in a folder "Resources"
    };
    static std::vector<std::string> GetFilePathsForVirtualPath(std::string_view virtualPath, const std::string& basePath,
                                                               const FileSearch& search);
    // The one file that a virtual path means; none unless there is exactly one.
    static std::optional<std::string> TryResolveSingleFilePathFromVirtualPath(std::string_view virtualPath,
                                                                              const std::string& resourceBasePath, const FileSearch& search,
                                                                              bool logFailure);
    static std::optional<std::string> TryResolveSingleResourcePathFromVirtualPath(std::string_view virtualPath,
                                                                                  const std::string& resourceBasePath,
                                                                                  engine::Maybe<const PermutationSet> permutationSet,
                                                                                  bool logFailure);
    static std::optional<std::string> TryResolveSingleResourcePathFromVirtualPathUsingEditorDefaults(
        std::string_view virtualPath, const std::string& applicationDataFolder, bool logFailure);
};

}  // namespace content
