#include "services/backend/core/routes.h"

#include <algorithm>
#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/core/exceptions.h"
#include "services/backend/core/session_models.h"

namespace backend {

std::string UrlBuilder::BuildUrl(const std::string& url) {
    const auto parts = foundation::Url::Parse(url);
    if (!parts) return url;
    return parts->scheme + "://" + parts->host + parts->path + (parts->query.empty() ? "" : "?" + parts->query);
}

bool RouteDefinition::ExpectsError(int status) const { return std::ranges::count(ExpectedErrors, status) > 0; }

std::string RouteDefinition::Endpoint() const {
    constexpr std::size_t k_behindScheme = 9;
    return Url.substr(std::min(Url.find('/', k_behindScheme), Url.size()));
}

std::string RouteDefinition::ToString() const {
    std::string types, errors;
    for (const std::string& type : AcceptHeader) types += type + ",";
    for (const int status : ExpectedErrors) errors += std::to_string(status) + ", ";
    return fmt::format("[key: {}; url: {}; AcceptHeader: {{{}}}; Auth: {}; Method: {}; RequestBuilder {}; ExpectedErrors: {{{}}} ",
                       RouteName(Key), Url, types, engine::EnumName(Auth), engine::EnumName(Method), RequestBuilder.ToString(), errors);
}

RouteDefinition::Builder& RouteDefinition::Builder::WithRouteDefinition(const RouteDefinition& route) {
    WithRouteKey(route.Key).WithMethod(route.Method).WithAuth(route.Auth).WithUrl(UrlBuilder::BuildUrl(route.Url));
    AddAcceptHeaders(route.AcceptHeader).AddExpectedErrors(route.ExpectedErrors);
    const HttpRequestBuilder& request = route.RequestBuilder;
    return WithTimeoutSeconds(request.TemplateTimeoutSeconds()).AddHeaders(request.Headers()).WithBody(request.Body());
}

RouteDefinition::Builder& RouteDefinition::Builder::AddAcceptHeaders(const std::vector<std::string>& types) {
    m_route.AcceptHeader.insert(m_route.AcceptHeader.end(), types.begin(), types.end());
    return *this;
}

RouteDefinition::Builder& RouteDefinition::Builder::AddExpectedErrors(const std::vector<int>& statuses) {
    m_route.ExpectedErrors.insert(m_route.ExpectedErrors.end(), statuses.begin(), statuses.end());
    return *this;
}

RouteDefinition::Builder& RouteDefinition::Builder::AddHeaders(const HttpHeaders& headers) {
    for (const auto& [name, value] : headers) m_headers.Set(name, value);
    return *this;
}

RouteDefinition RouteDefinition::Builder::Build() const {
    RouteDefinition route = m_route;
    HttpRequestBuilder& request = route.RequestBuilder;
    request.WithUrl(UrlBuilder::BuildUrl(route.Url)).WithTimeoutSeconds(m_timeoutSeconds);
    if (m_addAcceptAndContentTypeHeaders) {
        request.AddHeader("Accept", engine::Join(route.AcceptHeader, ", ")).AddHeader("Content-Type", m_outboundContentType);
    }
    for (const auto& [name, value] : m_headers) request.AddHeader(name, value);
    switch (route.Method) {
        case MethodType::GET: request.Get(); break;
        case MethodType::POST: request.Post(m_body); break;
        case MethodType::PUT: request.Put(m_body); break;
        case MethodType::DELETE: request.Delete(); break;
        case MethodType::HEAD: request.Head(); break;
        case MethodType::PATCH: request.Patch(m_body); break;
    }
    return route;
}

Routes::Routes(std::string baseDomain) : m_baseDomain(std::move(baseDomain)) {
    Add(RouteKeys::Login, MethodType::POST, "/players/login", AuthType::NoAuth, {LoginRequestModel::k_contentType});
}

void Routes::Add(RouteDefinition route) { m_routes.insert_or_assign(route.Key, std::move(route)); }

void Routes::Add(RouteKeys key, MethodType method, const std::string& path, AuthType auth, const std::vector<std::string>& acceptedTypes,
                 const std::vector<int>& expectedErrors) {
    AddFromUrl(key, method, HttpDomain() + path, auth, acceptedTypes, expectedErrors);
}

void Routes::AddFromUrl(RouteKeys key, MethodType method, std::string url, AuthType auth, const std::vector<std::string>& acceptedTypes,
                        const std::vector<int>& expectedErrors) {
    RouteDefinition::Builder builder;
    builder.WithRouteKey(key).WithMethod(method).WithUrl(std::move(url)).WithAuth(auth);
    Add(builder.AddAcceptHeaders(acceptedTypes).AddExpectedErrors(expectedErrors).Build());
}

engine::Maybe<const RouteDefinition> Routes::Get(RouteKeys key) const {
    const auto found = m_routes.find(key);
    return found == m_routes.end() ? nullptr : &found->second;
}

const RouteDefinition& Routes::At(RouteKeys key) const {
    if (!Get(key)) throw GMMissingURLException("No Route available for key " + RouteName(key));
    return *Get(key);
}

}  // namespace backend
