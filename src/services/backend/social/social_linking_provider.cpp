#include "services/backend/social/social_linking_provider.h"

#include "engine/base/enum_names.h"
#include "services/backend/social/social_linker.h"

namespace backend {

using engine::Task;

namespace {

struct LoginFailure {
    LinkingResult result;
    const char* text;
};

LoginFailure FailureOf(LoginResult login) {
    if (login == LoginResult::TokenExpired) return {LinkingResult::TokenExpired, " Login failed - Token Expired"};
    if (login == LoginResult::Cancelled) return {LinkingResult::Cancelled, " Login failed - Player Cancelled"};
    return {LinkingResult::LoginFailed, " Login failed - Unknown Error"};
}

}  // namespace

bool RelinkingPlayerResult::IsAny(unsigned mask, bool RelinkState::* flag) const {
    return ((mask & Player) && RelinkResult.CreatePlayerRelinkState().*flag) ||
           ((mask & Inventory) && RelinkResult.CreateInventoryRelinkState().*flag) ||
           ((mask & Profile) && RelinkResult.CreateProfileRelinkState().*flag);
}

bool SocialLinkingProvider::IsLinked() const { return m_linker.IsLinked(); }

Task<> SocialLinkingProvider::Initialize(engine::Callback<> onInitialised) {
    co_await m_logger.Init();
    onInitialised();
}

Task<LoginResult> SocialLinkingProvider::LoginIfNeeded() {
    return m_logger.IsLoggedIn() ? engine::CompletedTask(LoginResult::Success) : m_logger.Login();
}

Task<LinkingResult> SocialLinkingProvider::Link() {
    if (IsLinked()) co_return LinkingResult::AlreadyLinked;
    const LoginResult login = co_await LoginIfNeeded();
    if (login != LoginResult::Success) co_return FailureOf(login).result;
    const ResponseType response = co_await m_linker.Link(m_logger.Auth());
    if (response == ResponseType::Success) co_return LinkingResult::Success;
    co_return response == ResponseType::UnprocessableEntity ? LinkingResult::AlreadyLinked : LinkingResult::Fail;
}

Task<ResponseType> SocialLinkingProvider::Unlink() {
    const ResponseType response = co_await m_linker.Unlink();
    if (response == ResponseType::Success) m_logger.Logout();
    m_logger.ClearLastReceivedToken();
    co_return response;
}

Task<RelinkingPlayerResult> SocialLinkingProvider::RelinkPlayer(std::stop_token stop) {
    const auto fails = [this](LoginResult login) {
        const LoginFailure failure = FailureOf(login);
        return RelinkingPlayerResult{{.errorMessage = SocialNetworkToString(m_network) + failure.text}, failure.result};
    };
    const LoginResult login = co_await LoginIfNeeded();
    if (login != LoginResult::Success) co_return fails(login);
    GetRelinkingPlayersResult relink;
    if (m_logger.IsTokenUnavailable()) {
        relink = GetRelinkingPlayersResult::Error({}, engine::EnumName(m_network) + " Token is null. This is expected when in editor.");
    } else {
        relink = co_await m_linker.Relink(m_logger.Auth());
    }
    if (stop.stop_requested()) co_return fails(LoginResult::Cancelled);
    m_linker.LastRelinkingPlayersResult = relink;
    if (relink.IsRelinkUnacceptable()) co_return RelinkingPlayerResult{relink, LinkingResult::RelinkNotAccepted};
    const LinkingResult link = co_await Link();
    co_return RelinkingPlayerResult{relink, link};
}

Task<ResponseType> SocialLinkingProvider::SwitchWithRemoteRelinkingState() { return m_linker.SwitchPlayerWithRemoteState(); }

Task<ResponseType> SocialLinkingProvider::SwitchWithLocalKeepGmIdRelinkingState() { return m_linker.SwitchPlayerWithLocalStateKeepGmId(); }

Task<ResponseType> SocialLinkingProvider::SwitchWithLocalRelinkingState() {
    if (!m_linker.LastRelinkingPlayersResult)
        throw engine::Error("Make sure to call RelinkPlayer before calling SwitchWithLocalRelinkingState");
    co_await LoginIfNeeded();
    co_return co_await m_linker.SwitchPlayerWithLocalState(m_logger.Auth());
}

}  // namespace backend
