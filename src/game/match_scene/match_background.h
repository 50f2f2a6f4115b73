#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
}  // namespace engine

namespace match_scene {

// A picture behind the board.
struct MatchGameBackground {
    int Priority = 0;
    std::string BackgroundPath;  // in the content

    void Describe(engine::Fields& f);
};

// One for each board of the world; after the last they begin again.
class MatchGameBackgroundSettings : public engine::Asset {
public:
    const MatchGameBackground& ForBoard(int boardIndex) const;
    void Describe(engine::Fields& f) override;

private:
    engine::List<MatchGameBackground> m_matchGameBackgrounds;
};

// Shows it.
class MatchGameBackgroundHandlerMono : public engine::Component {
public:
    void ApplyBackground(const MatchGameBackground& background);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_defaultBackgroundImage;
};

}  // namespace match_scene
