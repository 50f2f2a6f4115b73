#pragma once

#include "engine/base/task.h"

namespace promo_play {

class IFacebookSdk;
struct ZendrySignInContext;

// One attempt to sign in through the social network's own login, whose token the partner exchanges for its own.
class ZendryFacebookLogin : public engine::Living {
public:
    ZendryFacebookLogin(const ZendrySignInContext& context, IFacebookSdk& sdk) : m_context(context), m_sdk(sdk) {}

    // Signs in; true when all three tokens came. Fewer are stored all the same.
    engine::Task<bool> Login();

private:
    engine::Task<> Init();
    engine::Task<bool> LoginFacebook();
    engine::Task<bool> ExchangeToken();

    const ZendrySignInContext& m_context;
    IFacebookSdk& m_sdk;
};

}  // namespace promo_play
