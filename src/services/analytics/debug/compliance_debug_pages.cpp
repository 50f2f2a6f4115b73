/*
 * Fills testers' pages that show the crash provider's name, what is there for the consent page,
 * and the state of the consent platform. Each page names its labels and handlers in Describe,
 * after its base class has done so. Services are fetched when a page opens or a button is pressed,
 * and no page keeps one. The consent handlers all go through IdleService, which decides whether
 * they may act.
 */
#include "services/analytics/debug/compliance_debug_pages.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "kit/debug/menu_note.h"
#include "kit/framework/roots/app_mono.h"
#include "services/analytics/compliance/consent_management_service.h"
#include "services/analytics/crash_logging_service.h"
#include "services/analytics/player_consent_service.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/player_data/gettable_data.h"

namespace analytics {

// These three objects are not named again; each is here for the registration of its type alone.
static const engine::Registered<CrashLoggingServiceDebugPage> s_crashLoggingPage;
static const engine::Registered<TosUrlDetails> s_tosUrlDetails;
static const engine::Registered<ConsentManagementPage> s_consentManagementPage;

void CrashLoggingServiceDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("ProviderName", m_providerName)("ForceCrash", &CrashLoggingServiceDebugPage::ForceCrash);
    f("ForceUnhandledException", &CrashLoggingServiceDebugPage::ForceUnhandledException);
}

void CrashLoggingServiceDebugPage::OnPageOpened() {
    m_providerName->SetText("Crash provider name: " + foundation::ServiceManager::Get<CrashLoggingService>()->GetCrashProviderName());
}

void CrashLoggingServiceDebugPage::ForceCrash(ForcedCrashCategory category) {
    // The call is static and needs no service object. The note after it is seen only when the call
    // comes back.
    CrashLoggingService::ForceCrash(category);
    debug::MenuNote::Show(Object().GetStage(), "The crash reporter forces no crash here. The page \"Crash test\" does.");
}

// Nothing here catches this, so it passes to whatever called the handler.
void CrashLoggingServiceDebugPage::ForceUnhandledException() { throw engine::Error("A tester has asked for this exception"); }

void TosUrlDetails::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("Secret", m_secret)("BaseTosUrl", m_baseTosUrl)("TosUrl", m_tosUrl)("OnRefresh", &TosUrlDetails::OnRefresh);
}

void TosUrlDetails::OnRefresh() {
    backend::GameManagerService& gm = *foundation::ServiceManager::Get<backend::GameManagerService>();
    const auto consent = framework::AppMono::Service<PlayerConsentService>();
    // Reduces a value to whether it is there: an empty text gives "missing", any other "present".
    const auto presence = [](const std::string& text) { return std::string(text.empty() ? "missing" : "present"); };
    m_secret->SetText("Secret: " + presence(gm.SecretService().Secret()));
    m_baseTosUrl->SetText("Page: " + gm.ConsentUrlService().Url());
    m_tosUrl->SetText("The player's address: " + presence(consent->GetTosUrl()));
    debug::MenuNote::Show(Object().GetStage(), "This is how it stands now.");
}

void ConsentManagementPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("StatusText", m_statusText)("GetStatus", &ConsentManagementPage::GetStatus)("Reset", &ConsentManagementPage::Reset);
    f("ShowNotice", &ConsentManagementPage::ShowNotice)("ShowPreferences", &ConsentManagementPage::ShowPreferences);
}

// Gives the service only when it exists and shows no dialog. Without a service the label says so;
// with a dialog open the result is null too, but the label keeps its text. The null test has to
// come first in the condition.
engine::Maybe<ConsentManagementService> ConsentManagementPage::IdleService() {
    const auto service = foundation::ServiceManager::Get<ConsentManagementService>();
    if (!service) m_statusText->SetText("Consent Management Service Not created\n");
    return service && !service->IsAnyConsentDialogVisible() ? service : nullptr;
}

void ConsentManagementPage::ShowNotice() {
    if (const auto service = IdleService()) service->ShowNoticeIfNeededAsync();
}

void ConsentManagementPage::ShowPreferences() {
    if (const auto service = IdleService()) service->ShowPreferencesAsync();
}

void ConsentManagementPage::Reset() {
    const auto service = IdleService();
    if (!service) return;
    // The status label is not touched by this; GetStatus has to run to show the new state.
    service->Reset();
    debug::MenuNote::Show(Object().GetStage(), "The player's consent is forgotten.");
}

void ConsentManagementPage::GetStatus() {
    const auto service = IdleService();
    if (!service) return;
    // Replaces whatever IdleService wrote on an earlier press. HasConsent and ConsentRequired
    // return enums, not booleans, so their names are printed.
    m_statusText->SetText(
        fmt::format("Consent Management Service Status:\nIs Ready: {}\nHas Consent: {}\nUser Id: {}\nConsent Required: {}",
                    service->IsReady() ? "True" : "False", engine::EnumName(service->HasConsent()), service->GetUserId(),
                    engine::EnumName(service->ConsentRequired())));
}

}  // namespace analytics
