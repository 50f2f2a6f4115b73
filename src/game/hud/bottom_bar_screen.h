#pragma once

#include <string>
#include <string_view>

namespace hud {

// A flow state that the bottom bar follows, however the player got there.
class IBottomBarScreen {
public:
    virtual ~IBottomBarScreen() = default;

    // The input name of the tab that is focused when the state comes to the front, given the id of the one that is focused
    // now. Empty leaves the bar as it is.
    virtual std::string TabToFocus(std::string_view focusedTabId) const = 0;
    // Whether "Home" is focused as soon as the state begins to leave.
    virtual bool FocusesHomeWhenDetaching() const { return false; }
};

}  // namespace hud
