#include <gtest/gtest.h>

#include "services/backend/debug/traffic_monitor_item.h"
#include "services/backend/transport/http_traffic_monitor.h"
#include "services/backend/transport/secret_mask.h"

namespace backend::traffic_monitor_test {

TEST(SecretMask, KnowsSecretsInJsonFormsAndAddresses) {
    constexpr std::pair<const char*, const char*> k_cases[]{
        {R"({"session-secret": "abc", "data": {"deviceSecret": 7, "name": "Ann"}})",
         R"({"session-secret":"***","data":{"deviceSecret":"***","name":"Ann"}})"},
        {R"([{"auth_token": ["a", {"b": "c"}], "tokens": 5, "tokenType": "SE", "password": ""}])",
         R"([{"auth_token":["***",{"b":"***"}],"tokens":5,"tokenType":"SE","password":""}])"},
        {R"({"receipt": "{\"purchaseToken\": \"abc\"}", "next": "https://a.b/?code=abc&state=1"})",
         R"({"receipt":"{\"purchaseToken\":\"***\"}","next":"https://a.b/?code=***&state=1"})"},
        {R"({"name":  "Ann"})", R"({"name":  "Ann"})"},
        {"grant_type=client_credentials&client_id=me&client_secret=abc", "grant_type=client_credentials&client_id=me&client_secret=***"},
        {"wss://ws.a.b/rct?game_code=kq&token=abc&platform=android", "wss://ws.a.b/rct?game_code=kq&token=***&platform=android"},
        {"a = b", "a = b"},
        {R"({"access_token": "abc)", "*** (21 bytes)"},
        {"", ""},
    };
    for (const auto& [text, masked] : k_cases) EXPECT_EQ(MaskSecrets(text), masked);
}

TEST(TrafficMonitor, KeepsTheLatestExchanges) {
    constexpr int k_exchanges = 2600;
    HttpTrafficMonitor monitor;
    monitor.StartMonitoring();
    for (int i = 0; i < k_exchanges; ++i) HttpReport::OnLoggedRequest()(HttpRequest{.Url = std::to_string(i)}, HttpResponse());
    const int kept = monitor.TotalRequests();
    EXPECT_GE(kept, 500);
    EXPECT_LE(kept, 1000);
    EXPECT_EQ(monitor.RequestList().front().Request.Url, std::to_string(k_exchanges - kept));
    EXPECT_EQ(monitor.RequestList().back().Request.Url, std::to_string(k_exchanges - 1));
}

TEST(TrafficMonitorItem, PutsEachSideIntoOneText) {
    HttpReport report{
        .Request = {.Headers = {{"AUTHORIZATION", "Bearer abc"}, {"Cookie", "abc"}}, .Method = "GET", .Url = "https://a.b/c"}};
    const HttpTrafficMonitorItem unanswered(report);
    EXPECT_EQ(unanswered.GetFormattedRawRequestData(), "GET https://a.b/c\nAUTHORIZATION: Bearer ***\nCookie: ***\n\n\nBytes: \n0");
    EXPECT_EQ(unanswered.GetFormattedRawResponseData(), "Response: 0\n\n\nElapsed Time: \n0ms\nBytes: \n0");
    EXPECT_EQ(unanswered.GetJsonResponseBody(), "");

    report.Response = HttpResponse::Answer(502, {}, "<html>");
    EXPECT_EQ(HttpTrafficMonitorItem(report).GetJsonResponseBody(), "<html>");

    const DebugHttpTrafficItem sample("https://a.b/c", "PUT", {});
    EXPECT_EQ(sample.ResponseBytes, sample.ResponseBody.size());
    EXPECT_EQ(sample.GetJsonRequestBody(), sample.RequestBody);
}

}  // namespace backend::traffic_monitor_test
