/*
 * Sets up a scene with two pairs of advert panels, so that the game's own adverts can be compared
 * with scripted ones. When the scene starts, the scripted pair gets a service that is built here
 * and owned by the scene, and the other pair gets the one that the game has registered, or is
 * hidden if there is none.
 */
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "services/adverts/debug/ad_service_debug.h"
#include "services/adverts/debug/interstitial_ads_ui.h"
#include "services/adverts/editor_ad_provider.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/remote_settings_service.h"

namespace qa {

namespace {

// Gives the panels their services: the game's own to two, if the device has adverts, and one with the scripted provider to the
// others.
class AdTestScene : public engine::Component {
public:
    void Describe(engine::Fields& f) override {
        f("Rewarded", m_rewarded)("Interstitial", m_interstitial);
        f("ScriptedRewarded", m_scriptedRewarded)("ScriptedInterstitial", m_scriptedInterstitial);
    }

protected:
    void OnStarted() override {
        using foundation::ServiceManager;
        // The placements must come first, because the scripted service is built on them.
        m_placements.emplace(*ServiceManager::Get<settings::RemoteSettingsService>(), nullptr, foundation::StoreVendor::GooglePlay);
        m_scriptedService.emplace(m_provider, *m_placements, *ServiceManager::Get<settings::ConnectivityService>(), GetEngine().GetSound());
        m_scriptedRewarded->OnAdServiceCreated(*m_scriptedService);
        m_scriptedInterstitial->OnAdServiceCreated(*m_scriptedService);

        const auto service = ServiceManager::Get<adverts::AdService>();
        if (service) {
            m_rewarded->OnAdServiceCreated(*service);
            m_interstitial->OnAdServiceCreated(*service);
        } else {
            // Without a service these panels are never given one, so they are switched off.
            m_rewarded->Object().SetActive(false);
            m_interstitial->Object().SetActive(false);
        }
    }

private:
    engine::Ref<adverts::AdServiceDebug> m_rewarded, m_scriptedRewarded;
    engine::Ref<adverts::InterstitialAdsUI> m_interstitial, m_scriptedInterstitial;
    adverts::EditorAdProvider m_provider{adverts::EditorAdProvider::Requester::Delaying};
    std::optional<adverts::AdPlacementsProvider> m_placements;
    // Declared after the provider and the placements it is given, so that it is destroyed before
    // them.
    std::optional<adverts::AdService> m_scriptedService;
};

const engine::Registered<AdTestScene> s_adTestScene;

}  // namespace

}  // namespace qa
