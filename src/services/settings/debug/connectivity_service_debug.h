#pragma once

#include <string>

#include "kit/debug/debug_menu_page.h"

namespace engine {
class Dropdown;
class TextField;
class Toggle;
}  // namespace engine

namespace settings {

class ConnectivityService;

// Shows testers how the connection is doing, and lets them force the game online or offline.
class ConnectivityServiceDebug : public engine::Component, public engine::IUpdated {
public:
    // Sets how long a failed request keeps the game offline, to the milliseconds in the text field.
    void ErrorShelflife();
    std::string ResponseTimes() const;

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void OnOverrideChanged(int index);
    void OnOverrideNextSessionChanged(bool isOn);

    engine::Ref<engine::Label> m_connectionStatusText, m_lastEndpointResultText, m_networkTypeText;
    engine::Ref<engine::Label> m_endPointTime, m_endPointTimes, m_errorShelfLifeMillisecondsText;
    engine::Ref<engine::TextField> m_refreshRateInput;
    engine::Ref<engine::Dropdown> m_connectivityStateDropdown;
    engine::Ref<engine::Toggle> m_overrideNextSessionToggle;
    engine::Ref<ConnectivityService> m_connectivityService;
};

class ConnectivityServiceDebugMenuPage : public debug::DebugMenuPage {};

}  // namespace settings
