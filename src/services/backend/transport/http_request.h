#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "services/backend/transport/http_headers.h"

namespace backend {

// One request as it goes out.
struct HttpRequest {
    static constexpr std::uint32_t k_defaultHttpRequestTimeout = 5;

    HttpHeaders Headers;
    std::string Body;
    std::string Method;
    std::string Url;                                             // the address after the rules of AddUrlRewrite
    std::uint32_t TimeoutSeconds = k_defaultHttpRequestTimeout;  // 0 waits for ever

    // The request for logs, without credentials.
    std::string ToString() const;
    bool operator==(const HttpRequest& other) const;
};

// Has the last word on every request that is built, so that one that is sent again carries the session of that moment.
class IHttpMiddleware {
public:
    virtual ~IHttpMiddleware() = default;
    // Completes the request, or throws to refuse it.
    virtual void PrepareRequest(HttpRequest& request) const = 0;
};

// The template of a request: provider.SendRequest(HttpRequestBuilder().Get().WithUrl(url).WithTimeoutSeconds(5).Build()).
class HttpRequestBuilder {
public:
    // The request's method. Every request needs exactly one.
    HttpRequestBuilder& Get() { return SetMethod("GET"); }
    HttpRequestBuilder& Head() { return SetMethod("HEAD"); }
    HttpRequestBuilder& Delete() { return SetMethod("DELETE"); }
    HttpRequestBuilder& Post(std::string body) { return SetMethod("POST", std::move(body)); }
    HttpRequestBuilder& Put(std::string body) { return SetMethod("PUT", std::move(body)); }
    HttpRequestBuilder& Patch(std::string body) { return SetMethod("PATCH", std::move(body)); }

    HttpRequestBuilder& WithUrl(std::string_view url);
    // Sets the time-out. Without one the request waits for ever.
    HttpRequestBuilder& WithTimeoutSeconds(std::uint32_t seconds);
    // Adds a header; one without a name or a value is skipped.
    HttpRequestBuilder& AddHeader(std::string_view name, std::string value);
    HttpRequestBuilder& AttachMiddleware(std::shared_ptr<const IHttpMiddleware> middleware);

    HttpRequest Build() const;

    std::uint32_t TemplateTimeoutSeconds() const { return m_request.TimeoutSeconds; }
    const std::string& Body() const { return m_request.Body; }
    const HttpHeaders& Headers() const { return m_request.Headers; }
    // The template for logs, without credentials.
    std::string ToString() const;
    bool operator==(const HttpRequestBuilder& other) const;

    // Adds a rule for the whole process: an address that begins with the match begins with the replacement instead. The longest match
    // counts, and only once.
    static void AddUrlRewrite(std::string_view match, std::string_view replacement);
    static std::string ApplyUrlRewrites(std::string_view url);
    static void ClearUrlRewrites();

private:
    HttpRequestBuilder& SetMethod(std::string method);
    HttpRequestBuilder& SetMethod(std::string method, std::string body);

    HttpRequest m_request{.TimeoutSeconds = 0};
    std::vector<std::shared_ptr<const IHttpMiddleware>> m_middlewares;
};

}  // namespace backend
