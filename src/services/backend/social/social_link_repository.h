#pragma once

#include <string>
#include <vector>

#include "engine/base/task.h"
#include "services/backend/core/responses.h"
#include "services/backend/social/social_network.h"

namespace backend {

class AuthDataStore;
class ServiceBase;

struct SocialNetworkModel {
    std::string name;
    bool isLinked = false;

    void Describe(engine::Fields& f);
};

struct SocialLinksResponse : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.players.social-list.v2+json";

    std::vector<SocialNetworkModel> networks;

    void Describe(engine::Fields& f);
};

// The networks that the backend offers to the player, and which of them are linked. The latter the device remembers: who has signed in
// is signed in also when the backend can't be asked.
class SocialLinkRepository : public engine::Living {
public:
    SocialLinkRepository(ServiceBase& service, AuthDataStore& credentials);

    // Fetches the networks. When that fails, what was known before holds.
    engine::Task<> GetSocialLinks(std::string playerId);

    bool IsSocialLinkAvailable(SocialNetwork network) const { return Find(network) != nullptr; }
    bool IsSocialNetworkLinked(SocialNetwork network) const;
    void SetLinked(SocialNetwork network, bool isLinked);

private:
    void ForgetPlayer() { m_socialLinks = {}; }
    const SocialNetworkModel* Find(SocialNetwork network) const;

    ServiceBase& m_service;
    AuthDataStore& m_credentials;
    SocialLinksResponse m_socialLinks;
    int m_questions = 0;
};

}  // namespace backend
