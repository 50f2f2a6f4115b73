#include "services/backend/core/base_url.h"

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "services/backend/transport/http_request.h"

namespace backend {

namespace {

const engine::Registered<GmServerGroupSettings> s_gmServerGroupSettings;
const engine::Registered<GmBaseUrl> s_gmBaseUrl;

}  // namespace

void GmServerGroupSettings::Describe(engine::Fields& f) { f("gmServerGroup", gmServerGroup); }

void GmBaseUrl::Describe(engine::Fields& f) {
    f("Development", m_development)("Integration", m_integration)("Staging", m_staging)("Production", m_production);
    f("ProductionOfGroups", m_productionOfGroups)("UrlRewrites", m_urlRewrites);
}

std::shared_ptr<GmBaseUrl> GmBaseUrl::Load(engine::Assets& assets) {
    auto domains = assets.Load<GmBaseUrl>(k_path);
    if (!domains) throw engine::Error(std::string("The backend's domains are missing: ") + k_path);
    return domains;
}

std::string GmBaseUrl::Domain(engine::Assets& assets, foundation::GameManagerEnvironment environment) {
    const auto settings = assets.Load<GmServerGroupSettings>(GmServerGroupSettings::k_path);
    const GmServerGroup group = settings ? settings->gmServerGroup : GmServerGroup::Quorvel;
    return Load(assets)->MapBaseDomainFromSettings(group, GetGameManagerEnvironmentFromDomain(environment));
}

void GmBaseUrl::SetupGmUrlRewrites(engine::Assets& assets) {
    const auto domains = Load(assets);
    for (const auto& [match, replacement] : domains->m_urlRewrites) HttpRequestBuilder::AddUrlRewrite(match, replacement);
}

GameManagerDomain GmBaseUrl::GetGameManagerEnvironmentFromDomain(foundation::GameManagerEnvironment environment) {
    switch (environment) {
        case foundation::GameManagerEnvironment::Development: return GameManagerDomain::Development;
        case foundation::GameManagerEnvironment::Staging: return GameManagerDomain::Staging;
        case foundation::GameManagerEnvironment::Production: return GameManagerDomain::Production;
        default: return GameManagerDomain::Integration;
    }
}

const std::string& GmBaseUrl::MapBaseDomainFromSettings(GmServerGroup group, GameManagerDomain domain) const {
    switch (domain) {
        case GameManagerDomain::Development: return m_development;
        case GameManagerDomain::Staging: return m_staging;
        case GameManagerDomain::Production: return MapServerGroup(group);
        default: return m_integration;
    }
}

const std::string& GmBaseUrl::MapServerGroup(GmServerGroup group) const {
    const std::string* own = m_productionOfGroups.Find(engine::EnumName(group));
    return own ? *own : m_production;
}

}  // namespace backend
