#include "services/backend/core/url_encoder.h"

#include <charconv>
#include <codecvt>
#include <fmt/core.h>
#include <locale>

namespace backend {

namespace {

using Utf16Converter = std::wstring_convert<std::codecvt_utf8_utf16<char16_t>, char16_t>;

bool IsSentAsItIs(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
           std::string_view("!'()*~").find(c) != std::string_view::npos;
}

unsigned char HexByte(std::string_view digits) {
    unsigned char byte = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + 2, byte, 16);
    if (error != std::errc() || end != digits.data() + 2) throw engine::Error("Two hexadecimal digits were expected");
    return byte;
}

}  // namespace

std::string UrlEncoder::UrlEncode(std::string_view text) {
    std::string encoded;
    for (const char c : text) encoded += IsSentAsItIs(c) ? std::string(1, c) : fmt::format("%{:02X}", static_cast<unsigned char>(c));
    return encoded;
}

std::string UrlEncoder::UrlDecode(std::string_view text) {
    std::string decoded;
    while (!text.empty() && (text.front() != '%' || text.size() >= 3)) {
        const bool isEncoded = text.front() == '%';
        decoded += isEncoded ? static_cast<char>(HexByte(text.substr(1))) : text.front();
        text.remove_prefix(isEncoded ? 3 : 1);
    }
    return decoded;
}

std::string UrlEncoder::ToHexString(std::string_view text) {
    std::string hex;
    for (const char16_t unit : Utf16Converter().from_bytes(std::string(text))) hex += fmt::format("{:02X}{:02X}", unit & 0xFF, unit >> 8);
    return hex;
}

std::string UrlEncoder::FromHexString(std::string_view hex) {
    std::u16string units;
    for (; hex.size() >= 4; hex.remove_prefix(4)) units += static_cast<char16_t>(HexByte(hex) | HexByte(hex.substr(2)) << 8);
    return Utf16Converter().to_bytes(units);
}

HttpQueryStringCollection& HttpQueryStringCollection::Set(std::string_view name, std::string value) {
    m_values.Set(name, std::move(value));
    return *this;
}

std::string HttpQueryStringCollection::ToString() const {
    std::string query;
    for (const auto& [name, value] : m_values) query += (query.empty() ? "" : "&") + name + "=" + UrlEncoder::UrlEncode(value);
    return query;
}

}  // namespace backend
