#include "services/promo_play/sign_in/zendry_sign_in_context.h"

#include "engine/base/enum_names.h"

namespace promo_play {

std::string ZendrySignInContext::IdentityProviderText() const {
    using enum ZendryIdentityProvider;
    return identityProvider >= Facebook && identityProvider <= Google ? engine::EnumName(identityProvider) : "none";
}

}  // namespace promo_play
