/*
 * Translates between authored folders on disk and virtual paths, in both directions.
 * GetContentFolderTypeFromName holds the naming rule that both share: ReformatPathAsVirtual uses
 * it to drop folders from a path, and FileFinder uses it to walk through such folders without
 * using up a part of the virtual path. The TryResolve functions narrow the finder's results to one
 * file, each passing on to the more general one.
 */
#include "kit/content/packs/content_utils.h"

#include <filesystem>
#include <fnmatch.h>

#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "kit/content/variants/game_client_quality_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

namespace fs = std::filesystem;

const char ContentUtils::SystemDirectorySeparator = static_cast<char>(fs::path::preferred_separator);

namespace {

std::string Replace(std::string_view text, char from, char to) {
    std::string replaced(text);
    std::replace(replaced.begin(), replaced.end(), from, to);
    return replaced;
}

// Follows one virtual path through a tree of authored folders.
class FileFinder {
public:
    // The search options are kept by reference, so they must outlive the finder.
    FileFinder(std::string_view virtualPath, const std::string& basePath, const ContentUtils::FileSearch& search)
        : m_parts(engine::Split(virtualPath, ContentUtils::k_virtualFolderSeparator)), m_basePath(basePath), m_search(search) {}

    // Moves the results out, so a finder serves for one search.
    std::vector<std::string> Find() {
        Explore(m_basePath, 0);
        return std::move(m_found);
    }

private:
    // The index counts the virtual parts already matched by folders. When only the last part is
    // left, the files here are candidates. For "DATA/Events.json", entering DATA raises the index
    // from 0 to 1, a Resources folder below it leaves it at 1, and 1 + 1 equals the two parts.
    void Explore(const fs::path& folder, std::size_t index) {
        const engine::FolderListing listing(folder);
        for (const std::string& name : listing.folders) ExploreSubFolder(folder / name, index);
        if (index + 1 == m_parts.size()) AddFile(folder, listing.files);
    }

    void ExploreSubFolder(const fs::path& folder, std::size_t index) {
        const std::string name = folder.filename();
        std::string basicName;
        switch (ContentUtils::GetContentFolderTypeFromName(name, basicName)) {
            case ContentFolderType::Normal:
            case ContentFolderType::SolidDesignation:
                // The last part is the file name, so it is never compared with a folder. Folder
                // names must match exactly; wildcards work in the file name alone.
                if (index + 1 < m_parts.size() && basicName == m_parts[index]) Explore(folder, index + 1);
                break;
            case ContentFolderType::Permutation:
                // A permutation folder that doesn't suit the client is skipped with everything
                // below it.
                if (IsForClient(name)) Explore(folder, index);
                break;
            case ContentFolderType::GhostDesignation:
            case ContentFolderType::Resources: Explore(folder, index); break;
            case ContentFolderType::FormatError: break;
        }
    }

    bool IsForClient(const std::string& folderName) const {
        if (!m_search.permutationSet) return true;
        const auto value = PermutationSet::TryParsePermutationFromFolderName(folderName);
        return value && m_search.permutationSet->CompatibleWith(Permutation(*value->category, value->value, false));
    }

    void AddFile(const fs::path& folder, const std::vector<std::string>& names) {
        const auto isMeant = [this](const std::string& name) { return fnmatch(m_parts.back().c_str(), name.c_str(), 0) == 0; };
        // Several matches in one folder are ambiguous and add nothing: "Events.*" finds no file
        // where both Events.json and Events.txt lie. Matches in different folders are each added.
        if (std::ranges::count_if(names, isMeant) != 1) return;
        const fs::path match = folder / *std::ranges::find_if(names, isMeant), relative = match.lexically_relative(m_basePath);
        // Looks at the folders between the base and the file. The file's own name is left out, and
        // a "Resources" within the base path doesn't count, nor does "DisabledResources".
        const bool isResource = std::find(relative.begin(), std::prev(relative.end()), fs::path(ContentUtils::k_resourcesFolderName)) !=
                                std::prev(relative.end());
        if (m_search.validateAsResource && !isResource) return;
        m_found.push_back(m_search.formatAsResource ? ResourcePath(relative) : match.string());
    }

    // "DATA/Resources/ui/Events.json" becomes "ui/Events": the extension goes first, then all up
    // to and including the first "Resources/". Without that fragment the whole relative path
    // stays.
    static std::string ResourcePath(fs::path relative) {
        const std::string path = ContentUtils::ConvertToVirtualFolderSeparators(relative.replace_extension().string());
        const std::size_t fragment = path.find(ContentUtils::k_resourcesPathFragment);
        return fragment == path.npos ? path : path.substr(fragment + ContentUtils::k_resourcesPathFragment.size());
    }

    const std::vector<std::string> m_parts;
    const fs::path m_basePath;
    const ContentUtils::FileSearch& m_search;
    std::vector<std::string> m_found;
};

}  // namespace

std::string ContentUtils::ConvertToVirtualFolderSeparators(std::string_view text) {
    return Replace(text, SystemDirectorySeparator, k_virtualFolderSeparator);
}

std::string ContentUtils::ConvertToSystemDirectorySeparators(std::string_view text) {
    return Replace(text, k_virtualFolderSeparator, SystemDirectorySeparator);
}

// Judges the text alone and looks up nothing on disk. Any ".." part is refused, even in "a/../b",
// while a name such as "..a" passes because parts are compared whole. A colon in second place
// counts as a drive letter, and a zero byte is refused because C file functions would end the path
// there.
bool ContentUtils::StaysInFolder(std::string_view path) {
    const std::string plain = Replace(path, '\\', '/');
    const bool isAbsolute = plain.starts_with('/') || (plain.size() > 1 && plain[1] == ':');
    const std::vector<std::string> parts = engine::Split(plain, '/');
    return !isAbsolute && std::find(parts.begin(), parts.end(), "..") == parts.end() && path.find('\0') == path.npos;
}

// The order decides: the fixed names come first, then permutations, then designations. A name that
// none of them takes must be free of "_", or it is a FormatError. Only a designation changes the
// basic name; otherwise it equals the name given.
ContentFolderType ContentUtils::GetContentFolderTypeFromName(std::string_view name, std::string& basicName) {
    basicName = name;
    if (name == k_resourcesFolderName || name == k_disabledResourcesFolderName) return ContentFolderType::Resources;
    if (PermutationSet::TryParsePermutationFromFolderName(name)) return ContentFolderType::Permutation;
    ContentFolderType type;
    if (const auto designation = Designation::TryParseDesignationFromFolderName(name, type)) {
        basicName = designation->SolidName;
        return type;
    }
    return name.find(k_controlSymbol) == name.npos ? ContentFolderType::Normal : ContentFolderType::FormatError;
}

bool ContentUtils::FolderTypeIncludedInVirtualPath(ContentFolderType type) {
    // FormatError is included because ReformatPathAsVirtual sends the file name through the same
    // test: "my_events.json" would be lost if neither parser took it.
    return type == ContentFolderType::Normal || type == ContentFolderType::SolidDesignation || type == ContentFolderType::FormatError;
}

std::string ContentUtils::ReformatPathAsVirtual(std::string_view path) {
    std::vector<std::string> names;
    for (const std::string& part : engine::Split(ConvertToVirtualFolderSeparators(path), k_virtualFolderSeparator)) {
        std::string basicName;
        if (FolderTypeIncludedInVirtualPath(GetContentFolderTypeFromName(part, basicName))) names.push_back(std::move(basicName));
    }
    return engine::Join(names, "/");
}

std::vector<std::string> ContentUtils::GetFilePathsForVirtualPath(std::string_view virtualPath, const std::string& basePath,
                                                                  const FileSearch& search) {
    // A blank path or a missing base folder means no matches and is no error.
    const bool isBlank = virtualPath.find_first_not_of(" \t\r\n") == virtualPath.npos;
    if (isBlank || !fs::is_directory(basePath)) return {};
    return FileFinder(virtualPath, basePath, search).Find();
}

std::optional<std::string> ContentUtils::TryResolveSingleFilePathFromVirtualPath(std::string_view virtualPath,
                                                                                 const std::string& resourceBasePath,
                                                                                 const FileSearch& search, bool logFailure) {
    std::vector<std::string> paths = GetFilePathsForVirtualPath(virtualPath, resourceBasePath, search);
    // No match and several matches both give nullopt; the message lists the candidates so that the
    // two can be told apart.
    if (paths.size() == 1) return std::move(paths.front());
    if (logFailure) {
        std::string message = fmt::format(
            "Virtual path {} couldn't be resolved to a single resource because {} resources matched the path.", virtualPath, paths.size());
        for (const std::string& path : paths) message += "\n" + path;
        foundation::LogUtils::ErrorLog(message);
    }
    return std::nullopt;
}

std::optional<std::string> ContentUtils::TryResolveSingleResourcePathFromVirtualPath(std::string_view virtualPath,
                                                                                     const std::string& resourceBasePath,
                                                                                     engine::Maybe<const PermutationSet> permutationSet,
                                                                                     bool logFailure) {
    const FileSearch search{permutationSet, true, true};
    return TryResolveSingleFilePathFromVirtualPath(virtualPath, resourceBasePath, search, logFailure);
}

std::optional<std::string> ContentUtils::TryResolveSingleResourcePathFromVirtualPathUsingEditorDefaults(
    std::string_view virtualPath, const std::string& applicationDataFolder, bool logFailure) {
    // A local variable, so the set lives for the whole search that is handed it.
    const PermutationSet permutations = GameClientQualityUtils::CreateDefaultEditorPermutationSet();
    return TryResolveSingleResourcePathFromVirtualPath(virtualPath, applicationDataFolder + "/Content", permutations, logFailure);
}

}  // namespace content
