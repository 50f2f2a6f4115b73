#include "services/backend/social/social_link_repository.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "services/backend/core/service_base.h"

namespace backend {

void SocialNetworkModel::Describe(engine::Fields& f) { f("name", name)("is-linked", isLinked); }

void SocialLinksResponse::Describe(engine::Fields& f) { f("networks", networks); }

SocialLinkRepository::SocialLinkRepository(ServiceBase& service) : m_service(service) {
    service.Player().Bind(this, &SocialLinkRepository::ForgetPlayer);
}

engine::Task<> SocialLinkRepository::GetSocialLinks(std::string playerId) {
    auto route = m_service.Route(RouteKeys::GetSocialLinks, MethodType::GET, "/players/" + playerId + "/social-links");
    route.AddAcceptHeaders({SocialLinksResponse::k_contentType});
    const auto answer = co_await m_service.PerformManagedRoute<SocialLinksResponse>(route.Build());
    if (!answer.WasError) m_socialLinks = answer;
}

const SocialNetworkModel* SocialLinkRepository::Find(SocialNetwork network) const {
    const auto found = std::ranges::find(m_socialLinks.networks, SocialNetworkToString(network), &SocialNetworkModel::name);
    return found == m_socialLinks.networks.end() ? nullptr : &*found;
}

}  // namespace backend
