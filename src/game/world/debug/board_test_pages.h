#pragma once

#include <memory>

#include "game/world/debug/board_only_page.h"
#include "kit/debug/created_rows.h"

namespace board {
class IPropertyInfo;
}

namespace world {

// Brings up what the board's tiles, and the end of a group or a board, bring. All of it counts, as in play.
class TestBoardStatesDebugPage : public BoardOnlyPage {
public:
    // The next functions do nothing unless the board is idle.
    void LaunchTaxPopup();
    void LaunchFreeParkingPopup();
    void LaunchGoPopup();
    // Sends the token to tile 2, whatever the board has there.
    void GoToTreasureCrate();
    void GoToJail();
    void LaunchBoardCompletePopup();
    void LaunchSetCompletePopup();
    void LaunchRateUsPopup();

    void Describe(engine::Fields& f) override;
};

// The button of one property, in the colour of its group. Pressed, it gives the player the deed.
class PropertyDebugItem : public engine::Component {
public:
    void Init(const board::IPropertyInfo& propertyInfo);
    void OnPressed();

    void Describe(engine::Fields& f) override;

private:
    engine::Maybe<const board::IPropertyInfo> m_propertyInfo;
};

class PropertiesDebugPage : public BoardOnlyPage {
public:
    void OnPageClosed() override { m_activeItems.Clear(); }
    void Describe(engine::Fields& f) override;

protected:
    void ShowBoard(WorldSceneServices& services) override;

private:
    engine::Shared<engine::Template> m_itemTemplate;
    debug::CreatedRows m_activeItems;
};

// Dice that show what they are told. They cost nothing.
class DebugDiceMono : public engine::Component {
public:
    void OnButtonPressed(int amount);

    void Describe(engine::Fields& f) override;
};

}  // namespace world
