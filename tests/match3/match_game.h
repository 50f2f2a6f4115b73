#pragma once

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/levels/match_content.h"
#include "match3/views/bridge/mono_based_entity_view.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/bridge/view_layers.h"
#include "temp_folder.h"

namespace match3::test {

// The content of the game's own levels.
class GameContent {
public:
    const MatchContent& operator*() const { return m_content; }

    // Makes the views of a match whose pieces are to be seen. They are shown in a scene of their own, which runs beside the match.
    std::function<IEntityViewFactory&(MatchLife&)> Views() {
        return [this](MatchLife& match) -> IEntityViewFactory& {
            auto& effects = m_engine.GetStage().Create("Effects").Add<MatchGameSceneEffectsMono>();
            effects.SetViewLayerProvider(m_engine.GetAssets().Load<ViewLayersSO>("Match/Board/Layers")->CreateViewLayerProvider());
            return match.New<EntityViewFactory>(match, effects);
        };
    }
    engine::Stage& Scene() { return m_engine.GetStage(); }
    void RunScene(float seconds = HeadlessMatch::k_frame) { m_engine.RunFrame(seconds); }

private:
    TempFolder m_folder;
    engine::Engine m_engine{{.assetFolder = "assets", .dataFolder = m_folder.Path(), .isOffscreen = true, .isSilent = true}};
    MatchContent m_content{m_engine.GetAssets()};
};

}  // namespace match3::test
