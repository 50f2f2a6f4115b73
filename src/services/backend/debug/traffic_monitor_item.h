#pragma once

#include <cstdint>
#include <string>

#include "engine/base/date_time.h"
#include "services/backend/transport/http_request_provider.h"

namespace backend {

// One exchange as testers may see and copy it: with stars in place of the secrets.
class HttpTrafficMonitorItem {
public:
    explicit HttpTrafficMonitorItem(const HttpReport& trafficData);

    // The whole request, and the whole response, each in one text.
    std::string GetFormattedRawRequestData() const;
    std::string GetFormattedRawResponseData() const;
    // The body of the request or response as indented JSON; a body that isn't JSON is returned unchanged.
    std::string GetJsonRequestBody() const;
    std::string GetJsonResponseBody() const;

    std::string Url, RequestMethod;
    std::string RequestHeaders, ResponseHeaders;  // one header a line
    std::string RequestBody, ResponseBody;
    int ResponseCode;                         // 0 without a response
    std::uint32_t ElapsedTime;                // in milliseconds
    std::size_t RequestBytes, ResponseBytes;  // of the bodies
};

// A made-up exchange, to try the views without traffic.
class DebugHttpTrafficItem : public HttpTrafficMonitorItem {
public:
    DebugHttpTrafficItem(const std::string& url, const std::string& method, engine::DateTime now);
};

}  // namespace backend
