#include "services/backend/transport/http_request.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "kit/foundation/debug.h"

namespace backend {

namespace {

const auto s_requestDebug = foundation::DebugManager::GetDebug<HttpRequestBuilder>();

struct UrlRewrites {
    std::mutex lock;
    std::map<std::string, std::string> replacements;
};

UrlRewrites& Rewrites() {
    static UrlRewrites rewrites;
    return rewrites;
}

std::string HeadersText(const HttpHeaders& headers) {
    std::string text = "{";
    for (const auto& [name, value] : headers.Masked()) text += "{key: " + name + ", value: " + value + "},";
    return text + "}";
}

}  // namespace

std::string HttpRequest::ToString() const {
    return fmt::format("{} {}\nTimeout: {} seconds\nHeaders: {}\nBody: {}", Method, MaskedBody(Url), TimeoutSeconds, HeadersText(Headers),
                       MaskedBody(Body));
}

bool HttpRequest::operator==(const HttpRequest& other) const {
    return Method == other.Method && Url == other.Url && Body == other.Body && Headers == other.Headers;
}

HttpRequestBuilder& HttpRequestBuilder::SetMethod(std::string method) {
    if (!m_request.Method.empty()) {
        s_requestDebug.Fatal("Duplicate Method call, tried to make request " + method + ", when it is already " + m_request.Method);
    }
    m_request.Method = std::move(method);
    return *this;
}

HttpRequestBuilder& HttpRequestBuilder::SetMethod(std::string method, std::string body) {
    m_request.Body = std::move(body);
    return SetMethod(std::move(method));
}

HttpRequestBuilder& HttpRequestBuilder::WithUrl(std::string_view url) {
    m_request.Url = ApplyUrlRewrites(url);
    return *this;
}

HttpRequestBuilder& HttpRequestBuilder::WithTimeoutSeconds(std::uint32_t seconds) {
    m_request.TimeoutSeconds = seconds;
    return *this;
}

HttpRequestBuilder& HttpRequestBuilder::AddHeader(std::string_view name, std::string value) {
    if (!name.empty() && !value.empty()) m_request.Headers.Set(name, std::move(value));
    return *this;
}

HttpRequestBuilder& HttpRequestBuilder::AttachMiddleware(std::shared_ptr<const IHttpMiddleware> middleware) {
    if (middleware && std::ranges::count(m_middlewares, middleware) == 0) m_middlewares.push_back(std::move(middleware));
    return *this;
}

HttpRequest HttpRequestBuilder::Build() const {
    HttpRequest request = m_request;
    for (const auto& middleware : m_middlewares) middleware->PrepareRequest(request);
    return request;
}

std::string HttpRequestBuilder::ToString() const {
    return fmt::format("[method: {}; body: {}; headers: {}; middlewares: {}; url: {}; timeoutSeconds {}]", m_request.Method,
                       MaskedBody(Body()), HeadersText(Headers()), m_middlewares.size(), MaskedBody(m_request.Url),
                       TemplateTimeoutSeconds());
}

bool HttpRequestBuilder::operator==(const HttpRequestBuilder& other) const {
    return m_request == other.m_request && TemplateTimeoutSeconds() == other.TemplateTimeoutSeconds() &&
           std::ranges::is_permutation(m_middlewares, other.m_middlewares);
}

void HttpRequestBuilder::AddUrlRewrite(std::string_view match, std::string_view replacement) {
    if (match.empty() || replacement.empty()) return;
    const std::scoped_lock lock(Rewrites().lock);
    Rewrites().replacements[std::string(match)] = replacement;
}

std::string HttpRequestBuilder::ApplyUrlRewrites(std::string_view url) {
    const std::scoped_lock lock(Rewrites().lock);
    // The map is sorted, so of several matches the longest one comes last: the search goes backwards.
    const auto& replacements = Rewrites().replacements;
    const auto best =
        std::find_if(replacements.rbegin(), replacements.rend(), [&](const auto& entry) { return url.starts_with(entry.first); });
    if (best == replacements.rend()) return std::string(url);
    return best->second + std::string(url.substr(best->first.size()));
}

void HttpRequestBuilder::ClearUrlRewrites() {
    const std::scoped_lock lock(Rewrites().lock);
    Rewrites().replacements.clear();
}

}  // namespace backend
