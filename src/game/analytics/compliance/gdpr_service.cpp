#include "game/analytics/compliance/gdpr_service.h"

#include "engine/app/screen.h"
#include "rules/account/game_account.h"
#include "services/backend/player_data/consent_service.h"
#include "services/backend/transport/http_request.h"

namespace analytics {

using backend::ConsentCategory;
using backend::ConsentType;

static constexpr const char* k_GDPRConsentGivenKey = "GDPR_Consent";
static constexpr const char* k_targetedAdsConsentGivenKey = "GDPR_TargetedAdsConsent";
static constexpr const char* k_defaultTermsVersion = "4.0";
static constexpr const char* k_defaultPrivacyVersion = "3.1";
static constexpr const char* k_documentationSite = "https://pages.quorvel.invalid/";

GdprService::GdprService(account::GameAccountProvider& gameAccountService, backend::GMConsentService& consentService,
                         const engine::Screen& screen)
    : m_gameAccountService(gameAccountService), m_consentService(consentService), m_screen(screen) {
    m_consentService.OnInitialised.Add(this, &GdprService::LoadConsents);
}

engine::Task<> GdprService::Initialise() {
    LoadConsents();
    if (m_consentService.Initialised()) co_return;
    m_consentService.SetDefaultConsentVersionForCategory(ConsentCategory::ZENDRY_TERMS_OF_SERVICE, k_defaultTermsVersion);
    m_consentService.SetDefaultConsentVersionForCategory(ConsentCategory::ZENDRY_PRIVACY_POLICY, k_defaultPrivacyVersion);
    co_await m_consentService.Initialise();
}

engine::Task<> GdprService::Update() {
    if (m_consentService.Initialised()) co_await m_consentService.Update();
    LoadConsents();
}

void GdprService::LoadConsents() {
    m_terms = LoadDocument(ConsentCategory::ZENDRY_TERMS_OF_SERVICE, "terms");
    m_privacy = LoadDocument(ConsentCategory::ZENDRY_PRIVACY_POLICY, "privacy");
    m_targetedAdsConsent = LoadConsent(ConsentCategory::TARGETED_ADS);
    m_consentsLoaded = true;
}

GdprService::Document GdprService::LoadDocument(const char* category, const std::string& defaultPage) const {
    Document document{LoadConsent(category), m_consentService.GetInformationLinkByCategory(category),
                      m_consentService.GetChangesLinkByCategory(category)};
    if (document.url.empty()) document.url = k_documentationSite + defaultPage + "/";
    if (document.changesUrl.empty()) document.changesUrl = k_documentationSite + defaultPage + "-update/";
    return document;
}

ConsentType GdprService::LoadConsent(const char* category) const {
    const auto stored = m_consentService.LoadLocal(category);
    return stored.Error ? ConsentType::Unset : stored.ConsentType;
}

bool GdprService::ConsentGivenOnFirstLaunch() const {
    return m_gameAccountService.Account().Bools().GetValueOrDefault(k_GDPRConsentGivenKey);
}

bool GdprService::TermsConsentGiven() const { return m_terms.consent == ConsentType::Given; }

bool GdprService::PrivacyConsentGiven() const { return m_privacy.consent == ConsentType::Given; }

void GdprService::SetTermsAndPrivacyConsent(bool consentGiven) {
    m_gameAccountService.Account().Bools().Set(k_GDPRConsentGivenKey, consentGiven);
    const ConsentType type = consentGiven ? ConsentType::Given : ConsentType::Denied;
    m_consentService.Save(ConsentCategory::ZENDRY_TERMS_OF_SERVICE, type);
    m_consentService.Save(ConsentCategory::ZENDRY_PRIVACY_POLICY, type);
}

void GdprService::OpenUrl(const std::string& url) const { m_screen.OpenPage(backend::HttpRequestBuilder::ApplyUrlRewrites(url)); }

bool GdprService::HasUserGivenConsentForTargetedAds() const { return TryGetCachedTargetedAdsConsentType() == ConsentType::Given; }

std::optional<ConsentType> GdprService::TryGetCachedTargetedAdsConsentType() const {
    return m_consentsLoaded ? std::optional(m_targetedAdsConsent) : std::nullopt;
}

void GdprService::SetTargetedAdsConsentGiven(bool given) {
    m_gameAccountService.Account().Bools().Set(k_targetedAdsConsentGivenKey, given);
    m_targetedAdsConsent = given ? ConsentType::Given : ConsentType::Denied;
    m_consentService.Save(ConsentCategory::TARGETED_ADS, m_targetedAdsConsent);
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

}  // namespace analytics
