#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/scene/component.h"
#include "kit/framework/arbitration/arbitrator.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace match_scene {

// A picture behind the board: one of the content, or one that is at hand already.
struct MatchGameBackground {
    int Priority = 0;
    std::string BackgroundPath;
    engine::Shared<engine::Sprite> BackgroundImage;

    friend bool operator==(const MatchGameBackground&, const MatchGameBackground&) = default;
    void Describe(engine::Fields& f);
};

// The board's own background bids its priority; a higher bid takes its place.
using MatchGameBackgroundArbitrator = framework::SortedListArbitrator<int, MatchGameBackground>;
using MatchGameBackgroundArbitrationContestant = framework::ArbitrationContestant<int, MatchGameBackground>;

// A background for each board of the world; after the last they begin again.
class MatchGameBackgroundSettings : public engine::Asset {
public:
    const MatchGameBackground& ForBoard(int boardIndex) const;

    void Describe(engine::Fields& f) override;

private:
    engine::List<MatchGameBackground> m_matchGameBackgrounds;
};

// Shows the background with the highest bid.
class MatchGameBackgroundHandlerMono : public engine::Component {
public:
    void ApplyBackground(const MatchGameBackground& background);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_defaultBackgroundImage;
    engine::Ref<engine::Image> m_overriddenBackgroundImage;
};

}  // namespace match_scene
