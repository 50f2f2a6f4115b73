#pragma once

#include "engine/app/engine.h"
#include "match3/core/levels/match_content.h"
#include "temp_folder.h"

namespace match3::test {

// What the game's own levels are made of.
class GameContent {
public:
    const MatchContent& operator*() const { return m_content; }

private:
    TempFolder m_folder;
    engine::Engine m_engine{{.assetFolder = "assets", .dataFolder = m_folder.Path(), .isOffscreen = true, .isSilent = true}};
    MatchContent m_content{m_engine.GetAssets()};
};

}  // namespace match3::test
