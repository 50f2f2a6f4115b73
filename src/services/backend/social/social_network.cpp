#include "services/backend/social/social_network.h"

#include <array>

#include "engine/data/value.h"
#include "services/backend/core/contracts.h"

namespace backend {

namespace {

struct NetworkForm {
    const char* name;
    const char* tokenKey;
    bool logsInWithUserId;
    bool linksWithUserId;
};

constexpr std::array<NetworkForm, 5> k_networkForms{{{"facebook", "auth-token", true, true},
                                                     {"apple", "auth-token", false, true},
                                                     {"facebook-limited", "jwt-token", true, true},
                                                     {"google", "auth-code", false, false},
                                                     {"zendry", "jwt-token", false, false}}};

const NetworkForm& FormOf(SocialNetwork network) {
    const auto index = static_cast<std::size_t>(network);
    if (index >= k_networkForms.size()) {
        throw engine::Error("Attempting to sign in with unknown network: " + std::to_string(static_cast<int>(network)));
    }
    return k_networkForms[index];
}

engine::Value UserIdOf(const SocialAuth& auth) { return auth.Id ? engine::Value(*auth.Id) : engine::Value(); }

}  // namespace

std::string SocialNetworkToString(SocialNetwork network) { return FormOf(network).name; }

engine::Value SocialLoginModelFactory::Create(const IGMConfigProvider& config, SocialNetwork network, const SocialAuth& auth) {
    const NetworkForm& form = FormOf(network);
    engine::Value model = engine::Value::Object{{"game-code", config.GameCode()},
                                                {"version", config.ClientVersion()},
                                                {"platform", VendorToPlatformString(config.Vendor())},
                                                {"social-platform", form.name},
                                                {form.tokenKey, auth.Token}};
    if (form.logsInWithUserId) model.Set("user-id", UserIdOf(auth));
    return model;
}

engine::Value SocialLinkModelFactory::Create(SocialNetwork network, const SocialAuth& auth) {
    const NetworkForm& form = FormOf(network);
    engine::Value model;
    model.Set("user-id", form.linksWithUserId ? UserIdOf(auth) : engine::Value());
    if (network == SocialNetwork::PlayGames) model.Set("social-platform", form.name);
    model.Set(form.tokenKey, auth.Token);
    return model;
}

}  // namespace backend
