#include "services/settings/debug/connectivity_service_debug.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "services/settings/connectivity_service.h"

namespace settings {

namespace {

const engine::Registered<ConnectivityServiceDebug> s_connectivityServiceDebug;
const engine::Registered<ConnectivityServiceDebugMenuPage> s_connectivityServiceDebugMenuPage;

}  // namespace

void ConnectivityServiceDebug::Describe(engine::Fields& f) {
    f("ConnectionStatusText", m_connectionStatusText)("LastEndpointResultText", m_lastEndpointResultText);
    f("NetworkTypeText", m_networkTypeText)("EndPointTime", m_endPointTime)("EndPointTimes", m_endPointTimes);
    f("ErrorShelfLifeMillisecondsText", m_errorShelfLifeMillisecondsText)("RefreshRateInput", m_refreshRateInput);
    f("ConnectivityStateDropdown", m_connectivityStateDropdown)("OverrideNextSessionToggle", m_overrideNextSessionToggle);
    f("ErrorShelflife", &ConnectivityServiceDebug::ErrorShelflife);
}

void ConnectivityServiceDebug::OnStarted() {
    m_connectivityService = foundation::ServiceManager::Get<ConnectivityService>().Get();
    if (!m_connectivityService) return;
    for (const ConnectivityOverrideStates state : engine::EnumValues<ConnectivityOverrideStates>()) {
        m_connectivityStateDropdown->AddOption("Connection Override - " + engine::EnumName(state));
    }
    m_connectivityStateDropdown->SetValueSilently(static_cast<int>(m_connectivityService->ConnectivityOverrideState));
    m_connectivityStateDropdown->Changed().Add(this, &ConnectivityServiceDebug::OnOverrideChanged);
    m_overrideNextSessionToggle->SetOnSilently(false);
    m_overrideNextSessionToggle->Changed().Add(this, &ConnectivityServiceDebug::OnOverrideNextSessionChanged);
    m_connectivityService->ResetOverrideNextSession();
}

void ConnectivityServiceDebug::OnOverrideChanged(int index) {
    m_connectivityService->ConnectivityOverrideState = static_cast<ConnectivityOverrideStates>(index);
    if (m_overrideNextSessionToggle->IsOn()) OnOverrideNextSessionChanged(true);
}

void ConnectivityServiceDebug::OnOverrideNextSessionChanged(bool isOn) {
    m_connectivityService->SetOverrideNextSession(isOn ? m_connectivityService->ConnectivityOverrideState
                                                       : ConnectivityOverrideStates::NoOverride);
}

void ConnectivityServiceDebug::ErrorShelflife() {
    const int milliseconds = engine::ParseInt(m_refreshRateInput->Text()).value_or(0);
    m_refreshRateInput->SetText("");
    if (milliseconds > 0) m_connectivityService->SetErrorShelfLifeInMilliseconds(milliseconds);
}

std::string ConnectivityServiceDebug::ResponseTimes() const {
    const QoS& quality = m_connectivityService->ConnectivityQoS();
    std::vector<std::string> times;
    for (std::size_t i = 0; i < quality.Milliseconds().size(); ++i) {
        times.push_back(fmt::format("{}mS ({} retries)", quality.Milliseconds()[i], quality.RetryCounts()[i]));
    }
    return times.empty() ? "N/A" : engine::Join(times, ", ");
}

void ConnectivityServiceDebug::OnUpdate() {
    if (!m_connectivityService) return;
    const ConnectivityService& service = *m_connectivityService;
    const auto average = service.ConnectivityQoS().AverageMilliseconds();
    m_connectionStatusText->SetText(fmt::format("Connection Status: {}", service.ConnectionStatus()));
    m_lastEndpointResultText->SetText(fmt::format("Last Endpoint Result: {}", service.LastResponseResult()));
    m_networkTypeText->SetText("Network Type: " + engine::EnumName(service.NetworkType()));
    m_errorShelfLifeMillisecondsText->SetText(fmt::format("Error Shelflife Time: {}mS", service.ErrorShelfLifeInMilliseconds()));
    m_endPointTime->SetText("Average Endpoint Response Time: " + (average ? fmt::format("{}mS", *average) : "N/A"));
    m_endPointTimes->SetText("Endpoint Response Times: " + ResponseTimes());
}

}  // namespace settings
