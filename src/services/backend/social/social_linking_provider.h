#pragma once

#include "engine/base/listeners.h"
#include "services/backend/social/relinking.h"
#include "services/backend/social/social_logger.h"

namespace backend {

class SocialLinker;

enum class LinkingResult { Success, AccountExists, LoginFailed, RelinkNotAccepted, TokenExpired, Cancelled, Fail, AlreadyLinked };

inline bool IsSuccess(LinkingResult result) { return result == LinkingResult::Success || result == LinkingResult::AlreadyLinked; }

// How a sign-in ended: whose the account is, and whether it was linked.
struct RelinkingPlayerResult {
    enum StateFlag : unsigned { None = 0, Player = 1, Inventory = 2, Profile = 4, All = 7 };

    GetRelinkingPlayersResult RelinkResult;
    LinkingResult LinkResult{};

    // Tell whether fetching the parts of the other player's data that the mask names has failed, or has found nothing.
    bool WasServerErrorOnGetState(unsigned mask) const { return IsAny(mask, &RelinkState::WasServerError); }
    bool IsRemoteStateNullForAny(unsigned mask) const { return IsAny(mask, &RelinkState::IsRemoteNull); }

private:
    bool IsAny(unsigned mask, bool RelinkState::* flag) const;
};

// Signs the player in with one network and links that account to the player.
class SocialLinkingProvider : public engine::Living {
public:
    SocialLinkingProvider(SocialLinker& linker, SocialLogger& logger, backend::SocialNetwork network)
        : m_linker(linker), m_logger(logger), m_network(network) {}

    backend::SocialNetwork SocialNetwork() const { return m_network; }
    bool IsLinked() const;
    engine::Task<> Initialize(engine::Callback<> onInitialised = {});

    engine::Task<LinkingResult> Link();
    // Takes the link away, and signs out as well.
    engine::Task<ResponseType> Unlink();
    void Logout() { m_logger.Logout(); }

    // Signs in and links, but only when the account is no other player's. If it is, the player chooses one of the switches. Whoever stops
    // it in time has linked nothing.
    engine::Task<RelinkingPlayerResult> RelinkPlayer(std::stop_token stop = {});
    engine::Task<ResponseType> SwitchWithRemoteRelinkingState();
    engine::Task<ResponseType> SwitchWithLocalKeepGmIdRelinkingState();
    engine::Task<ResponseType> SwitchWithLocalRelinkingState();

private:
    engine::Task<LoginResult> LoginIfNeeded();

    SocialLinker& m_linker;
    SocialLogger& m_logger;
    const backend::SocialNetwork m_network;
};

}  // namespace backend
