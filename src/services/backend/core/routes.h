#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "services/backend/core/route_keys.h"
#include "services/backend/transport/http_request.h"

namespace backend {

enum class MethodType { GET, POST, PUT, DELETE, HEAD, PATCH };

enum class AuthType {
    NoAuth,
    NewSession,   // the session's id and secret: only to get a token
    SessionAuth,  // the token, renewed first when it is about to expire
};

// Cuts an address down to scheme, host, path and query. What is no address stays as it is, and fails when it is sent.
class UrlBuilder {
public:
    static std::string BuildUrl(const std::string& url);
};

// One way to call the backend.
struct RouteDefinition {
    class Builder;

    RouteKeys Key{};
    MethodType Method{};
    std::string Url;
    std::vector<std::string> AcceptHeader;  // the media types that are accepted; an answer that names no type counts as the first
    std::vector<int> ExpectedErrors;        // statuses that the caller handles: never tried again
    AuthType Auth{};
    HttpRequestBuilder RequestBuilder;

    bool ExpectsError(int status) const;
    // The address' path and query.
    std::string Endpoint() const;
    // The route for logs, without credentials.
    std::string ToString() const;
    bool operator==(const RouteDefinition&) const = default;
};

class RouteDefinition::Builder {
public:
    static constexpr std::uint32_t k_defaultTimeoutSeconds = 5;

    explicit Builder(std::string apiBase = {}) : m_apiBase(std::move(apiBase)) {}

    // Copies everything from another route, to be changed from there.
    Builder& WithRouteDefinition(const RouteDefinition& route);

    Builder& WithRouteKey(RouteKeys key) { return Set(m_route.Key, key); }
    Builder& WithMethod(MethodType method) { return Set(m_route.Method, method); }
    Builder& WithAuth(AuthType auth) { return Set(m_route.Auth, auth); }
    Builder& WithUrl(std::string url) { return Set(m_route.Url, std::move(url)); }
    Builder& WithEndpoint(const std::string& path) { return WithUrl(m_apiBase + path); }
    Builder& WithTimeoutSeconds(std::uint32_t seconds) { return Set(m_timeoutSeconds, seconds); }
    Builder& WithBody(std::string body) { return Set(m_body, std::move(body)); }
    Builder& WithOutboundContentType(std::string type) { return Set(m_outboundContentType, std::move(type)); }
    // Sends the Accept and Content-Type headers, which the builder leaves out otherwise.
    Builder& WithAddAcceptAndContentTypeHeaders(bool add = true) { return Set(m_addAcceptAndContentTypeHeaders, add); }
    Builder& WithHttpRequestBuilder(HttpRequestBuilder request) { return Set(m_route.RequestBuilder, std::move(request)); }
    Builder& AddAcceptHeaders(const std::vector<std::string>& types);
    Builder& AddExpectedErrors(const std::vector<int>& statuses);
    Builder& AddHeaders(const HttpHeaders& headers);

    RouteDefinition Build() const;

private:
    template <class T>
    Builder& Set(T& member, T value) {
        member = std::move(value);
        return *this;
    }

    std::string m_apiBase;
    RouteDefinition m_route;
    std::uint32_t m_timeoutSeconds = k_defaultTimeoutSeconds;
    std::string m_outboundContentType;
    std::string m_body;
    HttpHeaders m_headers;
    bool m_addAcceptAndContentTypeHeaders = false;
};

// The routes that are known by their key. At first that is the login; the others are learned from the links of answers, or made
// from the player's id. A route replaces the earlier one of its key.
class Routes {
public:
    explicit Routes(std::string baseDomain);

    static std::string HttpDomain(const std::string& baseDomain) { return "https://api." + baseDomain; }
    std::string HttpDomain() const { return HttpDomain(m_baseDomain); }
    std::string WebSocketDomain() const { return "wss://ws." + m_baseDomain; }

    void Add(RouteDefinition route);
    void Add(RouteKeys key, MethodType method, const std::string& path, AuthType auth, const std::vector<std::string>& acceptedTypes,
             const std::vector<int>& expectedErrors = {});
    void AddFromUrl(RouteKeys key, MethodType method, std::string url, AuthType auth, const std::vector<std::string>& acceptedTypes,
                    const std::vector<int>& expectedErrors = {});

    engine::Maybe<const RouteDefinition> Get(RouteKeys key) const;
    // The route of a key; throws a GMMissingURLException when there is none.
    const RouteDefinition& At(RouteKeys key) const;

private:
    std::string m_baseDomain;
    std::map<RouteKeys, RouteDefinition> m_routes;
};

}  // namespace backend
