/*
 * Adds a debug page with two actions for the rating service and a toggle that lifts its limit.
 * Describe binds the names in the page's data to the toggle and the handlers, and opening the page
 * fetches the service that those handlers call.
 */
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/ui/toggle.h"
#include "kit/debug/debug_menu_page.h"
#include "services/support/rate_us_service.h"

namespace support {

namespace {

// Lets testers see the store's question and its page.
class RateUsDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override { m_rateUsService = foundation::ServiceManager::Get<RateUsService>(); }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("ForceIarToggle", m_forceIarToggle);
        f("RequestReview", &RateUsDebugPage::RequestReview)("OpenStorePage", &RateUsDebugPage::OpenStorePage);
    }

private:
    // With the toggle on, the request passes the limit but is still recorded.
    void RequestReview() { m_rateUsService->ShowInAppReviewPopup(m_forceIarToggle->IsOn()); }
    void OpenStorePage() { m_rateUsService->OpenStorePage(); }

    engine::Ref<engine::Toggle> m_forceIarToggle;
    engine::Maybe<RateUsService> m_rateUsService;
};

const engine::Registered<RateUsDebugPage> s_rateUsDebugPage;

}  // namespace

}  // namespace support
