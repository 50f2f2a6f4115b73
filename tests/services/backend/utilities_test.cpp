#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/base/random.h"
#include "services/backend/core/base_url.h"
#include "services/backend/core/routes.h"
#include "services/backend/core/url_encoder.h"
#include "services/backend/player_data/aes256_encryptor.h"
#include "services/backend/transport/back_off.h"
#include "temp_folder.h"

namespace backend::utilities_test {

using engine::DateTime;

class Addresses : public testing::Test {
protected:
    void TearDown() override { HttpRequestBuilder::ClearUrlRewrites(); }
};

TEST_F(Addresses, ARouteLosesItsPortBeforeTheLongestRewriteGivesItOne) {
    HttpRequestBuilder::AddUrlRewrite("https://a.invalid/files", "http://127.0.0.1:2");
    HttpRequestBuilder::AddUrlRewrite("https://a.invalid", "http://127.0.0.1:1");
    HttpRequestBuilder::AddUrlRewrite("http://127.0.0.1:1", "never chained");
    const std::pair<const char*, const char*> cases[]{{"https://me@a.invalid:8443/x?filter[a]=1#top", "http://127.0.0.1:1/x?filter[a]=1"},
                                                      {"https://a.invalid/files/y", "http://127.0.0.1:2/y"},
                                                      {"https://b.invalid/z", "https://b.invalid/z"}};
    for (const auto& [url, sent] : cases) EXPECT_EQ(RouteDefinition::Builder().WithUrl(url).Build().RequestBuilder.Build().Url, sent);
}

TEST_F(Addresses, TheBuildsEnvironmentChoosesTheDomain) {
    using enum foundation::GameManagerEnvironment;
    const TempFolder folder;
    engine::Engine engine{{.assetFolder = "assets", .dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true}};
    EXPECT_EQ(GmBaseUrl::Domain(engine.GetAssets(), Disabled), "integration.quorvel.invalid");
    EXPECT_EQ(GmBaseUrl::Domain(engine.GetAssets(), Development), "dev.quorvel.invalid");
    GmBaseUrl::SetupGmUrlRewrites(engine.GetAssets());
    EXPECT_EQ(HttpRequestBuilder::ApplyUrlRewrites(Routes::HttpDomain(GmBaseUrl::Domain(engine.GetAssets(), Production)) + "/x"),
              "https://kq.quorvel.invalid/x");
}

TEST_F(Addresses, AnyTextSurvivesAQuery) {
    EXPECT_EQ(HttpQueryStringCollection().Set("name[]", "a b-~!").Set("city", "Łódź").ToString(),
              "name[]=a%20b%2D~!&city=%C5%81%C3%B3d%C5%BA");
    EXPECT_EQ(UrlEncoder::UrlDecode(UrlEncoder::UrlEncode("نرد 100%") + "%4"), "نرد 100%");
    EXPECT_EQ(UrlEncoder::ToHexString("AŁ"), "41004101");
    EXPECT_EQ(UrlEncoder::FromHexString("41004101"), "AŁ");
}

TEST(BackOff, DelaysGrowToTheirCapAndBeginAnewAfterASuccess) {
    const DateTime now = DateTime::Utc(2026, 1, 1);
    const auto delays = [&](BackOffTracker& tracker, int failures) {
        std::vector<double> seconds;
        for (int i = 0; i < failures; ++i) {
            tracker.TrackAttemptFailed("file", now);
            seconds.push_back((tracker.GetTimeToNextAttempt("file") - now).TotalSeconds());
        }
        return seconds;
    };
    auto linear = BackOffTracker::CreateBackOffTrackerLinear(15, 60, 10);
    EXPECT_THAT(delays(linear, 7), testing::ElementsAre(15, 20, 30, 40, 50, 60, 60));
    EXPECT_FALSE(linear.CanMakeAttempt("file", now + engine::TimeSpan::Seconds(60)));
    EXPECT_TRUE(linear.CanMakeAttempt("file", now + engine::TimeSpan::Seconds(61)));
    EXPECT_TRUE(linear.CanMakeAttempt("another", now));

    auto exponential = BackOffTracker::CreateBackOffTrackerExponential(2, 60);
    EXPECT_EQ(delays(exponential, 2000).back(), 60);
    exponential.TrackAttemptSuccessful("file");
    EXPECT_THAT(delays(exponential, 5), testing::ElementsAre(4, 8, 16, 32, 60));

    engine::Random random(1);
    std::set<double> first;
    for (int i = 0; i < 200; ++i) first.insert((BackOffFunctions::FullJitterBackOff(now, 1, 5, 120, random) - now).TotalSeconds());
    EXPECT_THAT(first, testing::ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8, 9));
}

TEST(ParameterEncryption, AgreesWithAnotherImplementation) {
    // The expected text was made by: printf '{"a":"é","b":"2"}
    // ' | openssl enc -aes-256-cbc -K 6b6579 -iv 0 -base64
    const std::string expected = "dc9NFO4ON/tzKEpH4bDUgOeKqvV5Zlx5W7WmLLQlUqA=";
    EXPECT_EQ(Aes256DictionaryEncryptor::Encrypt({{"a", "é"}, {"b", "2"}}, "key"), expected);
    EXPECT_EQ(Aes256Encryptor::Decrypt(expected, "key", ""), "{\"a\":\"é\",\"b\":\"2\"}\n");
    EXPECT_EQ(Aes256Encryptor::Encrypt("x", std::string(32, 'k') + "cut off", ""), Aes256Encryptor::Encrypt("x", std::string(32, 'k'), ""));
}

}  // namespace backend::utilities_test
