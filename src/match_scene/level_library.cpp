/*
 * Loads a level's text by its id and parses it into shared, read-only data; a missing file leaves
 * the result null.
 */
#include "match_scene/level_library.h"

#include "foundation/files/resource_loader.h"
#include "match3/core/level_file.h"

namespace match_scene {

std::shared_ptr<const match3::LevelData> LevelDataProvider::Provide(const std::string& levelId) const {
    std::shared_ptr<const match3::LevelData> level;
    engine::Guarded("Level " + levelId, [&] {
        if (const auto text = m_resources.LoadText("DATA/MATCH/LEVELS/" + levelId)) {
            // Assigned only after ReadLevel has returned, so a level that fails halfway is not
            // handed out.
            level = std::make_shared<match3::LevelData>(match3::ReadLevel(*text));
        }
    });
    return level;
}

}  // namespace match_scene
