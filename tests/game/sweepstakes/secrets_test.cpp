#include <filesystem>
#include <fstream>
#include <map>

#include "engine/base/text.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/promotional_play_service.h"
#include "sweepstakes_fixture.h"

namespace sweepstakes::secrets_test {

class SweepstakesSecrets : public SweepstakesFixture, public engine::Living {
protected:
    SweepstakesSecrets() { backend::HttpReport::OnLoggedRequest().Add(this, &SweepstakesSecrets::Overhear); }

    void Overhear(const backend::HttpRequest& request, const backend::HttpResponse&) {
        if (request.Url.ends_with("/oauth2/token")) {
            foundation::Query form = foundation::ParseQuery(request.Body);
            secrets["code"] = form["code"];
            secrets["verifier"] = form["code_verifier"];
        }
        if (request.Url.ends_with("/v1/play")) secrets["play token"] = request.Headers.Find("Authorization").value().substr(7);
    }

    std::map<std::string, std::string> secrets;
};

TEST_F(SweepstakesSecrets, NoneIsInTheGamesLogOrAPlainFileAfterASignInAndACard) {
    Join(R"({"SE": 100})");
    const auto card = Service<promo_play::PromotionalPlayService>().TryStartPlay();
    ASSERT_TRUE(Until([&] { return card.IsCompleted(); }));
    Account().SaveOnDevice();
    Wait(1);

    const promo_play::ZendryTokenManager& tokens = Service<social::GameSocialService>().ZendryTokenStore();
    secrets["access token"] = tokens.AccessToken();
    secrets["identity token"] = tokens.IdentityToken();
    secrets["refresh token"] = tokens.RefreshToken();
    secrets["state"] = foundation::ParseQuery(foundation::Url::Parse(Game().Device().browser.Links().At("Anna")).value().query)["state"];
    ASSERT_EQ(secrets.size(), 7);

    std::map<std::string, std::string> readable;
    for (const auto* lines : {&log.infos, &log.warnings, &log.errors}) readable["the log"] += engine::Join(*lines, "\n");
    for (const auto& file : std::filesystem::recursive_directory_iterator(phone.Path())) {
        std::ifstream stream(file.path());
        if (file.is_regular_file()) readable[file.path()].assign(std::istreambuf_iterator<char>(stream), {});
    }
    for (const auto& [place, text] : readable) {
        for (const auto& [name, secret] : secrets) EXPECT_EQ(text.find(secret), text.npos) << "The " << name << " is in " << place;
    }
}

}  // namespace sweepstakes::secrets_test
