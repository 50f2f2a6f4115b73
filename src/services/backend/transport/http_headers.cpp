#include "services/backend/transport/http_headers.h"

#include <algorithm>
#include <array>
#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/text.h"

namespace backend {

namespace {

bool MentionsCredentials(std::string_view text) {
    constexpr std::array k_words{"AUTHORIZATION", "COOKIE", "SECRET", "PASSWORD", "TOKEN\"", "TOKEN=", "-TOKEN", "AUTH-CODE", "VERIFIER"};
    const std::string upper = engine::ToUpper(text);
    return std::ranges::any_of(k_words, [&](const char* word) { return upper.find(word) != upper.npos; });
}

auto IsNamed(std::string_view name) {
    return [name](const HttpHeaders::Header& header) { return engine::IsSameIgnoringCase(header.first, name); };
}

}  // namespace

HttpHeaders::HttpHeaders(std::initializer_list<Header> headers) {
    for (const auto& [name, value] : headers) Set(name, value);
}

void HttpHeaders::Set(std::string_view name, std::string value) {
    const auto found = std::ranges::find_if(m_headers, IsNamed(name));
    if (found == m_headers.end()) {
        m_headers.emplace_back(name, std::move(value));
    } else {
        found->second = std::move(value);
    }
}

std::optional<std::string> HttpHeaders::Find(std::string_view name) const {
    const auto found = std::ranges::find_if(m_headers, IsNamed(name));
    if (found == m_headers.end()) return std::nullopt;
    return found->second;
}

std::optional<std::string> HttpHeaders::MediaType() const {
    const auto type = Find("Content-Type");
    if (!type) return std::nullopt;
    return std::string(engine::Trim(std::string_view(*type).substr(0, type->find(';'))));
}

HttpHeaders HttpHeaders::WithoutCredentials() const {
    HttpHeaders rest = *this;
    std::erase_if(rest.m_headers, [](const Header& header) { return MentionsCredentials(header.first); });
    return rest;
}

HttpHeaders HttpHeaders::Masked() const {
    HttpHeaders masked = *this;
    for (auto& [name, value] : masked.m_headers) {
        if (MentionsCredentials(name)) value = "***";
    }
    return masked;
}

bool HttpHeaders::operator==(const HttpHeaders& other) const {
    return m_headers.size() == other.m_headers.size() &&
           std::ranges::all_of(m_headers, [&](const Header& header) { return other.Find(header.first) == header.second; });
}

std::string MaskedBody(std::string_view body) {
    return MentionsCredentials(body) ? fmt::format("*** ({} bytes)", body.size()) : std::string(body);
}

}  // namespace backend
