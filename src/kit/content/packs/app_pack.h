#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace content {

class ContentPackManager;
struct PackInfo;

// The game's own files: everything below the folder assets/ is one pack. A file is added by putting it there: the pack
// is described in memory when the game starts.
//
// In the virtual tree a file has the path that it has in the folder. Its extension says what it is: a template is a
// ".prefab" and any other asset written in JSON an ".asset", a drawing is a ".png"; plain data keeps its own.
struct AppPack {
    static constexpr std::string_view k_name = "V1_ALL_ANY_UNI_CONSOLIDATEDRESOURCES";
    static constexpr int k_priority = -1;  // everything else may replace its files

    static void Mount(ContentPackManager& packs, const std::string& assetFolder);
    static std::shared_ptr<PackInfo> Describe(const std::string& assetFolder);
};

}  // namespace content
