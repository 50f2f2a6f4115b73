#pragma once

#include "engine/base/ref.h"
#include "kit/framework/services/service.h"
#include "services/analytics/property_value.h"

namespace analytics {
class AnalyticsManager;
}

namespace engine {
class Preferences;
}

namespace framework {
class FlowState;
}

namespace world {
struct WorldSceneServices;
}

namespace deep_links {

struct DeepLinkData {
    analytics::Properties Payload;
};

// Keeps the last link that marketing has sent the player, until the board's scene begins and leads them where it points.
class DeepLinkingService : public engine::Living, public framework::IService {
public:
    static constexpr const char* k_deepLinkValue = "deep_link_value";
    static constexpr const char* k_debugDeepLinkDataPrefsKey = "DebugDeepLinkData";

    DeepLinkingService(const analytics::AnalyticsManager& analyticsManager, engine::Preferences& preferences)
        : m_analyticsManager(analyticsManager), m_preferences(preferences) {}

    // Begins to listen for links. Call it when analytics have their providers; only the first call of a run counts.
    void Initialise();

    const std::optional<DeepLinkData>& TryGetPendingDeepLinkData() const { return m_pendingDeepLink; }
    // Returns the link that waits, and forgets it; an error when there is none.
    DeepLinkData ConsumePendingDeepLink();
    // A state that shows the target and then starts the board as usual; none for an unknown target.
    static engine::Maybe<framework::FlowState> HandleDeepLink(const DeepLinkData& deepLinkData, world::WorldSceneServices& services);

    // Testers can keep a link on the device, which then comes at every start.
    std::optional<DeepLinkData> LoadDeepLinkDataFromDevicePreferences() const;
    void SaveDeepLinkDataToDevicePreferences(const DeepLinkData& deepLinkData);

private:
    void OnDeepLinkReceived(const analytics::Properties& payload) { m_pendingDeepLink = DeepLinkData{payload}; }

    const analytics::AnalyticsManager& m_analyticsManager;
    engine::Preferences& m_preferences;
    std::optional<DeepLinkData> m_pendingDeepLink;
    bool m_isInitialised = false;
};

}  // namespace deep_links
