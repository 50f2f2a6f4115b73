#pragma once

#include "game/framework/common_scene_services.h"
#include "kit/framework/scenes/serviced_states.h"
#include "rules/social/game_social_service.h"

namespace social {

// One sign-in to a social account, or the renewal of one, until its outcome is known. It first notes the attempt, so that a later
// run of the game can go on with it.
class SocialConnection : public engine::Living {
public:
    enum class ResultEnum { None, Succeeded, Failed, Conflict };

    SocialConnection(framework::CommonSceneServices& services, SocialLoginAttempt attempt, bool isContinuation)
        : m_services(services), m_attempt(attempt), m_isContinuation(isContinuation) {}

    engine::Task<> Run();
    // Notes that the player has given up: if the account can't be linked after that, it doesn't count as a failure.
    void MarkCancelled() { m_isCancelled = true; }

    const SocialLoginAttempt& Attempt() const { return m_attempt; }
    ResultEnum Result() const { return m_result; }
    const SocialLinkResult& LinkResult() const { return m_socialLinkResult; }
    // The name of the failure; empty when it has none.
    const std::string& ErrorString() const { return m_socialLinkErrorString; }

private:
    engine::Task<SocialLinkResult> PerformFullSignIn();
    engine::Task<SocialLinkResult> RenewSignIn();
    void OnSocialLinkResult(const SocialLinkResult& result);
    bool TryBindPartnerAccount();
    void Fail(std::string error);

    framework::CommonSceneServices& m_services;
    const SocialLoginAttempt m_attempt;
    const bool m_isContinuation;
    ResultEnum m_result{};
    SocialLinkResult m_socialLinkResult;
    std::string m_socialLinkErrorString;
    bool m_isCancelled = false;
};

// Runs one connection to a social account, without a view, and leaves when it has ended.
template <class SceneServicesType>
class FSSocialConnect : public framework::FSCommonServicedBase<SceneServicesType> {
public:
    FSSocialConnect(SceneServicesType& services, SocialLoginAttempt attempt, bool isContinuation)
        : Base(services), m_connection(services, attempt, isContinuation) {}

protected:
    using Base = framework::FSCommonServicedBase<SceneServicesType>;

    // Called in each frame from the connection's end on.
    virtual void OnConnectionComplete() { this->Stack()->Pop(); }

    void StateFirstEntry_Active() override {
        Base::StateFirstEntry_Active();
        m_connection.Run();
    }
    void StateUpdate_Active() override {
        if (m_connection.Result() != SocialConnection::ResultEnum::None) return OnConnectionComplete();
        Base::StateUpdate_Active();
    }

    SocialConnection m_connection;
};

}  // namespace social
