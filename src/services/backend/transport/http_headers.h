#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace backend {

// The headers of a request or an answer, in the order in which they were set. Names are found in any letter case, for HTTP/2
// delivers them all in lower case.
class HttpHeaders {
public:
    using Header = std::pair<std::string, std::string>;

    HttpHeaders() = default;
    HttpHeaders(std::initializer_list<Header> headers);

    // Replaces the value of a header that is there already.
    void Set(std::string_view name, std::string value);
    std::optional<std::string> Find(std::string_view name) const;
    // What the body is, without what a server may say about it besides, such as "; charset=utf-8".
    std::optional<std::string> MediaType() const;

    auto begin() const { return m_headers.begin(); }
    auto end() const { return m_headers.end(); }
    bool empty() const { return m_headers.empty(); }

    // All headers but those that say who is asking.
    HttpHeaders WithoutCredentials() const;
    // All headers with stars in place of the credentials: for logs and debug pages.
    HttpHeaders Masked() const;

    // Two are equal in whatever order their headers stand.
    bool operator==(const HttpHeaders& other) const;

private:
    std::vector<Header> m_headers;
};

// A body as it may be shown or logged: one that speaks of secrets or tokens is left out whole.
std::string MaskedBody(std::string_view body);

}  // namespace backend
