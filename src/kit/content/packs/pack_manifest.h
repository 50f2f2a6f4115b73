#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ref.h"

namespace engine {
class Fields;
}

namespace content {

struct ManifestFile {
    std::string Name;
    std::string Hash;
    std::int64_t Size = 0;  // bytes

    void Describe(engine::Fields& f);
};

struct ManifestDirectory {
    std::string Name;
    std::vector<ManifestFile> Files;
    std::vector<ManifestDirectory> SubDirectories;

    void Describe(engine::Fields& f);

    std::int64_t DirectorySize() const;
    std::int64_t HierarchySize() const;
    std::int64_t HierarchyFileCount() const;
};

// Lists the files of a pack, so that its size is known before it is on the device.
struct PackManifest {
    static constexpr char DirectorySeparator = '/';

    std::string Name;
    std::optional<ManifestDirectory> Root;

    void Describe(engine::Fields& f);

    std::int64_t TotalFiles() const { return Root ? Root->HierarchyFileCount() : 0; }
    std::int64_t TotalSize() const { return Root ? Root->HierarchySize() : 0; }

    static std::vector<std::string> GetParts(std::string_view path);
    // What the manifest says of a folder. The empty path is the root; a path that leads nowhere answers nothing.
    engine::Maybe<const ManifestDirectory> GetDirectoryManifest(std::string_view path) const;
    engine::Maybe<const ManifestFile> GetFileManifest(std::string_view path) const;
};

}  // namespace content
