#pragma once

#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "rules/account/progress/level_loss_information.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace match_scene {

// One thing that is at stake in the level: a picture and a few words.
class LevelLossItemMono : public engine::Component {
public:
    void SetLevelLossInformation(const account::LevelLossInformation& information);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_layoutGroup;
    engine::Ref<foundation::LocalisedTextLabel> m_summaryText;
};

class LevelLossSummaryMono : public engine::Component {
public:
    engine::Maybe<LevelLossItemMono> LevelLossItem() const { return m_levelLossItemMono.Get(); }
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<LevelLossItemMono> m_levelLossItemMono;
};

// Shows a player who is about to give up a level what they lose, one thing after another.
class LevelLossSummaryView {
public:
    void Reset(const account::LevelLossInformationProvider& provider);
    // Goes on to the next thing that is at stake. Returns false when all have been shown, or nothing is at stake. An event may end
    // while the player thinks, so what is at stake is asked for only when the first is shown.
    bool TryShowNextItem(engine::Maybe<LevelLossSummaryMono> mono);

private:
    engine::Maybe<const account::LevelLossInformationProvider> m_provider;
    std::vector<account::LevelLossInformation> m_levelLossInformation;
    std::size_t m_nextItemIndex = 0;
};

}  // namespace match_scene
