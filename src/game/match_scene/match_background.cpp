#include "game/match_scene/match_background.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"

namespace match_scene {

namespace {

const engine::Registered<MatchGameBackgroundSettings> s_matchGameBackgroundSettings;
const engine::Registered<MatchGameBackgroundHandlerMono> s_handler;

}  // namespace

void MatchGameBackground::Describe(engine::Fields& f) {
    f("Priority", Priority)("BackgroundPath", BackgroundPath)("BackgroundImage", BackgroundImage);
}

void MatchGameBackgroundSettings::Describe(engine::Fields& f) { f("MatchGameBackgrounds", m_matchGameBackgrounds); }

const MatchGameBackground& MatchGameBackgroundSettings::ForBoard(int boardIndex) const {
    if (m_matchGameBackgrounds.empty()) throw engine::Error("There are no backgrounds for levels");
    return m_matchGameBackgrounds[static_cast<std::size_t>(boardIndex) % m_matchGameBackgrounds.size()];
}

void MatchGameBackgroundHandlerMono::Describe(engine::Fields& f) {
    f("DefaultBackgroundImage", m_defaultBackgroundImage)("OverriddenBackgroundImage", m_overriddenBackgroundImage);
}

void MatchGameBackgroundHandlerMono::ApplyBackground(const MatchGameBackground& background) {
    const auto& picture = background.BackgroundImage;
    if (!picture && background.BackgroundPath.empty()) return;
    m_defaultBackgroundImage->Object().SetActive(!picture);
    m_overriddenBackgroundImage->Object().SetActive(picture != nullptr);
    if (picture) {
        m_overriddenBackgroundImage->SetSprite(picture);
    } else if (const auto found = GetEngine().GetAssets().Load<engine::Sprite>(background.BackgroundPath)) {
        m_defaultBackgroundImage->SetSprite(found);
    } else {
        engine::WriteLog(engine::LogLevel::Error, "There is no picture \"" + background.BackgroundPath + "\" for a level's background");
    }
}

}  // namespace match_scene
