/*
 * Keeps two kinds of knowledge about social networks: the backend's list, held in memory, and one
 * linked flag for each network in the stored credentials. GetSocialLinks replaces the list and
 * then sets the flags from it, while SetLinked changes a single flag between fetches.
 * ForgetPlayer, bound to the service's Player(), empties the list but leaves the flags.
 */
#include "services/backend/social/social_link_repository.h"

#include <algorithm>
#include <array>

#include "engine/data/fields.h"
#include "services/backend/core/auth_data.h"
#include "services/backend/core/service_base.h"

namespace backend {

// The members for each network, in the order of SocialNetwork.
static constexpr std::array k_linkFlags{&AuthData::facebookLinked, &AuthData::appleLinked, &AuthData::facebookLimitedLinked,
                                        &AuthData::playGamesLinked, &AuthData::zendryAuthLinked};

void SocialNetworkModel::Describe(engine::Fields& f) { f("name", name)("is-linked", isLinked); }

void SocialLinksResponse::Describe(engine::Fields& f) { f("networks", networks); }

SocialLinkRepository::SocialLinkRepository(ServiceBase& service, AuthDataStore& credentials)
    : m_service(service), m_credentials(credentials) {
    service.Player().Bind(this, &SocialLinkRepository::ForgetPlayer);
}

engine::Task<> SocialLinkRepository::GetSocialLinks(std::string playerId) {
    auto route = m_service.Route(RouteKeys::GetSocialLinks, MethodType::GET, "/players/" + playerId + "/social-links");
    route.AddAcceptHeaders({SocialLinksResponse::k_contentType});
    // Numbered before the wait: if a second request starts meanwhile, the first holds 1 while
    // m_questions is 2, and its answer is dropped, even if the second one fails.
    const int question = ++m_questions;
    const auto answer = co_await m_service.PerformManagedRoute<SocialLinksResponse>(route.Build());
    // a newer request is under way; this list may lack a sign-in that came after it
    if (answer.WasError || question != m_questions) co_return;
    m_socialLinks = answer;
    for (std::size_t i = 0; i < k_linkFlags.size(); ++i) {
        const auto network = static_cast<SocialNetwork>(i);
        // A network that the answer doesn't name counts as not linked, so its flag is cleared.
        // Find reads m_socialLinks, which therefore has to be replaced before this loop.
        SetLinked(network, Find(network) && Find(network)->isLinked);
    }
}

bool SocialLinkRepository::IsSocialNetworkLinked(SocialNetwork network) const {
    return m_credentials.Get().*k_linkFlags.at(static_cast<std::size_t>(network));
}

void SocialLinkRepository::SetLinked(SocialNetwork network, bool isLinked) {
    // Changes a copy of the whole credentials and stores it back, so the other members keep their
    // values.
    AuthData stored = m_credentials.Get();
    stored.*k_linkFlags.at(static_cast<std::size_t>(network)) = isLinked;
    m_credentials.Set(stored);
}

// Matches by the network's text name. The pointer leads into m_socialLinks and holds only until
// that list is replaced or emptied.
const SocialNetworkModel* SocialLinkRepository::Find(SocialNetwork network) const {
    const auto found = std::ranges::find(m_socialLinks.networks, SocialNetworkToString(network), &SocialNetworkModel::name);
    return found == m_socialLinks.networks.end() ? nullptr : &*found;
}

}  // namespace backend
