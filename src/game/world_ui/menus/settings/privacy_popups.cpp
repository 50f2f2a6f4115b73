#include "game/world_ui/menus/settings/privacy_popups.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/compliance/gdpr_service.h"
#include "game/world_ui/menus/account/data_deletion_popups.h"
#include "kit/framework/widgets/toggles.h"
#include "rules/shop/game_ad_service.h"

namespace world_ui {

namespace {

const engine::Registered<FMTermsPrivacyPopup> s_termsPrivacyPopup;
const engine::Registered<FMConsentPreferencesPopup> s_consentPreferencesPopup;

class FVConsentPreferencesPopup : public FVMenuPopup {
public:
    explicit FVConsentPreferencesPopup(FMConsentPreferencesPopup& mono) : FVMenuPopup(mono), m_toggle(*mono.ConsentToggle) {
        m_toggle.Init([this] { return StoreConsent(true); }, [this] { return StoreConsent(false); });
    }

protected:
    void OnServicesAvailable() override { InitInitialView(); }

private:
    engine::Task<> InitInitialView() {
        m_toggle.ShowBusy(true);
        const bool isGiven = co_await m_services->gdprService->GetTargetedAdsConsentGivenAsync();
        m_toggle.SetIsActive(isGiven);
        m_toggle.ShowBusy(false);
    }

    engine::Task<bool> StoreConsent(bool isGiven) {
        m_services->gdprService->SetTargetedAdsConsentGiven(isGiven);
        co_await engine::NextFrame();
        co_return true;
    }

    framework::FIAsyncToggle& m_toggle;
};

}  // namespace

bool FSTermsPrivacyPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text == "Terms") {
        m_services.gdprService->ShowTerms(false);
    } else if (text == "Privacy") {
        m_services.gdprService->ShowPrivacyPolicy(false);
    } else if (text == "ConsentPreferences") {
        Stack()->Push(NewState<FSConsentPreferencesPopup>());
    } else if (text == "DeleteAccount") {
        Stack()->Swap(NewState<FSDeleteDataWarningPopup>());
    } else {
        return false;
    }
    return true;
}

void FMConsentPreferencesPopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("ConsentToggle", ConsentToggle);
}

std::unique_ptr<framework::FlowView> FMConsentPreferencesPopup::CreateFlowView() {
    return std::make_unique<FVConsentPreferencesPopup>(*this);
}

}  // namespace world_ui
