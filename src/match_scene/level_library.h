#pragma once

#include <memory>
#include <optional>
#include <string>

namespace foundation {
class IResourceLoader;
}

namespace match3 {
class LevelData;
}

namespace match_scene {

// A sequence of levels.
class ILevelLibrary {
public:
    virtual ~ILevelLibrary() = default;
    // None while it is not known.
    virtual std::optional<int> TryGetLevelCount() const = 0;
};

// Reads the files of levels.
class LevelDataProvider {
public:
    explicit LevelDataProvider(const foundation::IResourceLoader& resources) : m_resources(resources) {}

    // None when there is no such level or it can't be played.
    std::shared_ptr<const match3::LevelData> Provide(const std::string& levelId) const;

private:
    const foundation::IResourceLoader& m_resources;
};

}  // namespace match_scene
