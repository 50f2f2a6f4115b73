#include "game/compliance/gdpr_service.h"

#include "engine/app/screen.h"
#include "rules/account/game_account.h"
#include "services/backend/player_data/consent_service.h"
#include "services/backend/transport/http_request.h"

namespace compliance {

using backend::ConsentCategory;
using backend::ConsentType;

static constexpr const char* k_GDPRConsentGivenKey = "GDPR_Consent";
static constexpr const char* k_targetedAdsConsentGivenKey = "GDPR_TargetedAdsConsent";
static constexpr const char* k_defaultTermsVersion = "4.0";
static constexpr const char* k_defaultPrivacyVersion = "3.1";

GdprService::GdprService(account::GameAccountProvider& gameAccountService, backend::GMConsentService& consentService,
                         const engine::Screen& screen, std::string documentationSite)
    : m_gameAccountService(gameAccountService),
      m_consentService(consentService),
      m_screen(screen),
      m_documentationSite(std::move(documentationSite)),
      m_announcedAdsConsent(LoadConsent(ConsentCategory::TARGETED_ADS)) {
    m_consentService.OnChanged().Add(this, &GdprService::OnConsentsChanged);
}

engine::Task<> GdprService::Initialise() {
    m_consentService.SetDefaultConsentVersionForCategory(ConsentCategory::ZENDRY_TERMS_OF_SERVICE, k_defaultTermsVersion);
    m_consentService.SetDefaultConsentVersionForCategory(ConsentCategory::ZENDRY_PRIVACY_POLICY, k_defaultPrivacyVersion);
    return m_consentService.Initialise();
}

void GdprService::OnConsentsChanged() {
    const ConsentType present = LoadConsent(ConsentCategory::TARGETED_ADS);
    if (std::exchange(m_announcedAdsConsent, present) != present) TargetedAdsConsentChangedEvent(present == ConsentType::Given);
}

ConsentType GdprService::LoadConsent(const char* category) const {
    const auto stored = m_consentService.LoadLocal(category);
    return stored.Error ? ConsentType::Unset : stored.ConsentType;
}

bool GdprService::ConsentGivenOnFirstLaunch() const {
    return m_gameAccountService.Account().Bools().GetValueOrDefault(k_GDPRConsentGivenKey);
}

bool GdprService::TermsConsentGiven() const { return LoadConsent(ConsentCategory::ZENDRY_TERMS_OF_SERVICE) == ConsentType::Given; }

bool GdprService::PrivacyConsentGiven() const { return LoadConsent(ConsentCategory::ZENDRY_PRIVACY_POLICY) == ConsentType::Given; }

void GdprService::SetTermsAndPrivacyConsent(bool consentGiven) {
    m_gameAccountService.Account().Bools().Set(k_GDPRConsentGivenKey, consentGiven);
    const ConsentType type = consentGiven ? ConsentType::Given : ConsentType::Denied;
    m_consentService.Save(ConsentCategory::ZENDRY_TERMS_OF_SERVICE, type);
    m_consentService.Save(ConsentCategory::ZENDRY_PRIVACY_POLICY, type);
}

void GdprService::ShowTerms(bool changesOnly) const { OpenDocument(ConsentCategory::ZENDRY_TERMS_OF_SERVICE, changesOnly, "terms"); }

void GdprService::ShowPrivacyPolicy(bool changesOnly) const {
    OpenDocument(ConsentCategory::ZENDRY_PRIVACY_POLICY, changesOnly, "privacy");
}

void GdprService::OpenDocument(const char* category, bool changesOnly, const std::string& defaultPage) const {
    const std::string url =
        changesOnly ? m_consentService.GetChangesLinkByCategory(category) : m_consentService.GetInformationLinkByCategory(category);
    OpenUrl(url.empty() ? m_documentationSite + defaultPage + (changesOnly ? "-update/" : "/") : url);
}

void GdprService::OpenUrl(const std::string& url) const { m_screen.OpenPage(backend::HttpRequestBuilder::ApplyUrlRewrites(url)); }

bool GdprService::HasUserGivenConsentForTargetedAds() const { return LoadConsent(ConsentCategory::TARGETED_ADS) == ConsentType::Given; }

void GdprService::SetTargetedAdsConsentGiven(bool given) {
    m_gameAccountService.Account().Bools().Set(k_targetedAdsConsentGivenKey, given);
    m_consentService.Save(ConsentCategory::TARGETED_ADS, given ? ConsentType::Given : ConsentType::Denied);
}

engine::Task<ConsentType> GdprService::GetTargetedAdsConsentType() {
    if (!m_consentService.Initialised()) co_return ConsentType::Unset;
    co_return co_await GetConsentAsync(ConsentCategory::TARGETED_ADS, ConsentType::Unset);
}

engine::Task<bool> GdprService::GetTargetedAdsConsentSetAsync() {
    const ConsentType type = co_await GetTargetedAdsConsentType();
    co_return type == ConsentType::Given || type == ConsentType::Denied;
}

engine::Task<bool> GdprService::GetTargetedAdsConsentGivenAsync() {
    if (!m_consentService.Initialised()) co_return false;
    const bool given = co_await GetTargetedAdsConsentType() == ConsentType::Given;
    m_gameAccountService.Account().Bools().Set(k_targetedAdsConsentGivenKey, given);
    co_return given;
}

engine::Task<ConsentType> GdprService::GetConsentAsync(std::string category, ConsentType defaultValue) {
    const auto response = co_await m_consentService.Load(std::move(category));
    co_return response.Error ? defaultValue : response.ConsentType;
}

}  // namespace compliance
