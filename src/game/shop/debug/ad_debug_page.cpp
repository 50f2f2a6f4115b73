/*
 * Builds a page of the debug menu for trying out adverts, with one row for each known placement.
 * Opening the page fetches the advert service and makes the rows anew. Each row holds its
 * placement's id and three callbacks, so a press travels from the row to the page and from there
 * to the service. Answers come back in the status label or in a note on the stage.
 */
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "kit/debug/created_rows.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/shop/game_ad_service.h"

namespace shop {

namespace {

// A row with the name of an advert's placement, and buttons for what can be done there.
class PlacementEntryMono : public engine::Component {
public:
    using PlacementAction = std::function<void(const std::string& placementId)>;

    // Must run before a button of the row can be pressed, because calling an empty std::function
    // throws.
    void Initialise(const std::string& placementId, PlacementAction onCheckAvailability, PlacementAction onRequestAd,
                    PlacementAction onShowAd) {
        m_placementID = placementId;
        m_onCheckAvailability = std::move(onCheckAvailability);
        m_onRequestAd = std::move(onRequestAd);
        m_onShowAd = std::move(onShowAd);
        m_placementLabel->SetText(placementId);
    }
    void OnCheckAvailabilityButtonPressed() { m_onCheckAvailability(m_placementID); }
    void OnRequestAdButtonPressed() { m_onRequestAd(m_placementID); }
    void OnShowAdButtonPressed() { m_onShowAd(m_placementID); }

    void Describe(engine::Fields& f) override {
        using Entry = PlacementEntryMono;
        // Methods are bound by name just as fields are, which gives the template's buttons
        // something to call.
        f("PlacementLabel", m_placementLabel)("OnCheckAvailabilityButtonPressed", &Entry::OnCheckAvailabilityButtonPressed);
        f("OnRequestAdButtonPressed", &Entry::OnRequestAdButtonPressed)("OnShowAdButtonPressed", &Entry::OnShowAdButtonPressed);
    }

private:
    engine::Ref<engine::Label> m_placementLabel;
    std::string m_placementID;
    PlacementAction m_onCheckAvailability, m_onRequestAd, m_onShowAd;
};

// Shows adverts as the game would. The advert service decides what an advert brings the player.
class AdDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override {
        DebugMenuPage::OnPageOpened();
        // Has to come before InitialisePlacements, which asks the service at once whether the
        // device has adverts.
        m_gameAdService = framework::AppMono::Service<GameAdService>();
        InitialisePlacements();
    }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("PlacementsParent", m_placementsParent)("PlacementEntryTemplate", m_placementEntryTemplate)("Status", m_status);
        f("OnPlacementsButtonPressed", &AdDebugPage::TogglePlacementsVisibility)("OnShowTestSuiteButtonPressed",
                                                                                 &AdDebugPage::ShowTestSuite);
    }

private:
    void InitialisePlacements() {
        // Asks the service directly and not through HasAdverts, which would put up a note each
        // time the page opens.
        m_status->SetText(m_gameAdService->AdService() ? "" : "This device has no adverts.");
        // The page may be opened again, and without this the rows would pile up.
        m_placementEntries.Clear();
        // Turns a method of the page into a callback that a row can keep. It captures the bare
        // page pointer, so the rows must not be used after the page is gone.
        const auto bind = [this](void (AdDebugPage::*action)(const std::string&)) {
            return [this, action](const std::string& placementId) { (this->*action)(placementId); };
        };
        for (const char* const id : AdPlacements::k_all) {
            m_placementEntries.Create(*m_placementEntryTemplate, *m_placementsParent)
                .Find<PlacementEntryMono>()
                ->Initialise(id, bind(&AdDebugPage::OnCheckAvailabilityButtonPressed), bind(&AdDebugPage::OnRequestAdButtonPressed),
                             bind(&AdDebugPage::OnShowAdButtonPressed));
        }
    }
    // Hides the rows through their parent and keeps them, so showing them again needs no
    // rebuilding.
    void TogglePlacementsVisibility() { m_placementsParent->SetActive(!m_placementsParent->IsActive()); }
    // Whether the device has adverts. If not, the tester is told so.
    bool HasAdverts() {
        if (m_gameAdService->AdService()) return true;
        debug::MenuNote::Show(Object().GetStage(), "This device has no adverts.");
        return false;
    }
    void ShowTestSuite() {
        if (HasAdverts()) m_gameAdService->ShowTestSuite();
    }

    void OnCheckAvailabilityButtonPressed(const std::string& placementId) {
        // Works without the HasAdverts test, since the question goes to the game's own service.
        // The answer replaces whatever the status said before.
        m_status->SetText(placementId + (m_gameAdService->IsPlacementReady(placementId, true) ? " is ready" : " is not ready"));
    }
    void OnRequestAdButtonPressed(const std::string& placementId) {
        // The page does not hear how the request ends; pressing the availability button afterwards
        // shows it.
        if (HasAdverts()) m_gameAdService->RequestAd(placementId);
    }
    void OnShowAdButtonPressed(const std::string& placementId) {
        if (!HasAdverts()) return;
        // The context tells the service that the advert was started from the debug menu.
        m_gameAdService->TryRequestAndShowRewardedAd(placementId, {}, &AdDebugPage::OnNoInternetConnection, AdWatchContexts::k_debugMenu);
    }
    // Being static, it needs no page and may be called after the page has closed. It only writes
    // to the log, so the status label does not change.
    static void OnNoInternetConnection(const std::string& placementId) {
        foundation::LogUtils::ErrorLog("OnNoInternetConnection when trying to request & play placement with ID `" + placementId + "`");
    }

    engine::Ref<engine::SceneObject> m_placementsParent;
    engine::Ref<engine::Label> m_status;
    engine::Shared<engine::Template> m_placementEntryTemplate;
    // Empty until the page is first opened, as are the rows below.
    engine::Maybe<GameAdService> m_gameAdService;
    debug::CreatedRows m_placementEntries;
};

// No header declares these two types, so the registration is what makes them available outside
// this file.
const engine::Registered<PlacementEntryMono> s_placementEntry;
const engine::Registered<AdDebugPage> s_adDebugPage;

}  // namespace

}  // namespace shop
