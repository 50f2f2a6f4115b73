#pragma once

#include "game/world/debug/board_only_page.h"
#include "rules/board/board_info.h"

namespace engine {
class Slider;
}

namespace world {

// Gives the player whole groups of deeds, at any level of the board, to see what the city builds for them. It does so while the
// board is idle.
class BuildingDebugPage : public BoardOnlyPage {
public:
    // By the group's number, with its ceremony.
    void OnPropertyGroupPressed(int propertyGroup);
    // All groups, without one.
    void OnBuildAllPressed();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void ShowBoard(WorldSceneServices& services) override;

private:
    void OnSliderChanged(float level);
    // False when the board has no such group.
    bool ForceUnlockBuildings(WorldSceneServices& services, board::PropertyGroupColorEnum propertyGroup) const;

    engine::Ref<engine::Slider> m_slider;  // the level, from 1
    engine::Ref<engine::Label> m_sliderLabel;
};

}  // namespace world
