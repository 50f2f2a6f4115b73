#include "services/backend/debug/traffic_monitor_item.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "engine/data/value.h"
#include "services/backend/transport/secret_mask.h"

namespace backend {

namespace {

// Masks credentials but for their first word: "Bearer abc" becomes "Bearer ***".
std::string MaskedCredentials(const std::string& value) {
    const std::size_t blank = value.find(' ');
    return (blank == value.npos ? "" : value.substr(0, blank + 1)) + "***";
}

std::string TextOf(const HttpHeaders& headers) {
    std::string text;
    for (const auto& [name, value] : headers)
        text += fmt::format("{}: {}\n", name, IsSecretName(name) ? MaskedCredentials(value) : MaskSecrets(value));
    return text;
}

std::string Indented(const std::string& body) {
    try {
        return engine::Trim(body).empty() ? "" : engine::WriteJson(engine::ParseJson(body), true);
    } catch (const engine::SyntaxError&) {
        return body;
    }
}

HttpReport SampleExchange(const std::string& url, const std::string& method, engine::DateTime now) {
    engine::Value json =
        engine::Value::Object{{"TestInt", 0}, {"TestString", "This is a string"}, {"TestBool", true}, {"TestTime", now.ToText()}};
    HttpReport sample;
    sample.Request = {
        .Headers = {{"RequestHeader", "test"}, {"Header2", "Value2"}}, .Body = engine::WriteJson(json, true), .Method = method, .Url = url};
    json.Set("TestResponseString", "This is also a string");
    sample.Response = HttpResponse::Answer(200, {{"ResponseHeader", "test"}, {"ResponseHeader2", "Value2"}}, engine::WriteJson(json, true));
    sample.Response.RoundTripTimeMilliseconds = 1000;
    return sample;
}

}  // namespace

HttpTrafficMonitorItem::HttpTrafficMonitorItem(const HttpReport& trafficData)
    : Url(MaskSecrets(trafficData.Request.Url)),
      RequestMethod(trafficData.Request.Method),
      RequestHeaders(TextOf(trafficData.Request.Headers)),
      ResponseHeaders(TextOf(trafficData.Response.Headers)),
      RequestBody(MaskSecrets(trafficData.Request.Body)),
      ResponseBody(MaskSecrets(trafficData.Response.Body)),
      ResponseCode(trafficData.Response.ResultCode),
      ElapsedTime(trafficData.Response.RoundTripTimeMilliseconds),
      RequestBytes(trafficData.Request.Body.size()),
      ResponseBytes(trafficData.Response.Body.size()) {}

DebugHttpTrafficItem::DebugHttpTrafficItem(const std::string& url, const std::string& method, engine::DateTime now)
    : HttpTrafficMonitorItem(SampleExchange(url, method, now)) {}

std::string HttpTrafficMonitorItem::GetFormattedRawRequestData() const {
    return fmt::format("{} {}\n{}\n{}\nBytes: \n{}", RequestMethod, Url, RequestHeaders, RequestBody, RequestBytes);
}

std::string HttpTrafficMonitorItem::GetFormattedRawResponseData() const {
    return fmt::format("Response: {}\n{}\n{}\nElapsed Time: \n{}ms\nBytes: \n{}", ResponseCode, ResponseHeaders, ResponseBody, ElapsedTime,
                       ResponseBytes);
}

std::string HttpTrafficMonitorItem::GetJsonRequestBody() const { return Indented(RequestBody); }

std::string HttpTrafficMonitorItem::GetJsonResponseBody() const { return Indented(ResponseBody); }

}  // namespace backend
