/*
 * Takes addresses and their queries apart and encodes texts for use in them, with libcurl doing
 * the parsing and escaping. Url::Parse leaves the parts encoded, so a caller passes the query on
 * to ParseQuery, which splits first and decodes afterwards. Texts that libcurl allocates are held
 * in CurlText, which gives them back through curl_free.
 */
#include "kit/foundation/codecs/url.h"

#include <algorithm>
#include <curl/curl.h>
#include <memory>

#include "engine/base/text.h"

namespace foundation {

namespace {

using CurlText = std::unique_ptr<char, decltype(&curl_free)>;

std::string UrlPart(CURLU* url, CURLUPart part) {
    char* found = nullptr;
    // Without flags libcurl fills in no default port and decodes nothing. For an absent part found
    // stays null, which becomes an empty text.
    curl_url_get(url, part, &found, 0);
    const CurlText text(found, &curl_free);
    return text ? text.get() : "";
}

}  // namespace

std::optional<Url> Url::Parse(std::string_view text) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), &curl_url_cleanup);
    // c_str() would seem to end at a zero byte, and only the text before it would be parsed.
    if (text.find('\0') != text.npos) return std::nullopt;
    if (curl_url_set(url.get(), CURLUPART_URL, std::string(text).c_str(), CURLU_NON_SUPPORT_SCHEME | CURLU_NO_AUTHORITY) != CURLUE_OK) {
        return std::nullopt;
    }
    return Url{.scheme = UrlPart(url.get(), CURLUPART_SCHEME),
               .host = UrlPart(url.get(), CURLUPART_HOST),
               .port = engine::ParseInt(UrlPart(url.get(), CURLUPART_PORT)),
               .path = UrlPart(url.get(), CURLUPART_PATH),
               .query = UrlPart(url.get(), CURLUPART_QUERY),
               .fragment = UrlPart(url.get(), CURLUPART_FRAGMENT)};
}

std::string PercentEncode(std::string_view text) {
    if (text.empty()) return {};  // the library would take the length 0 for "up to the end"
    const CurlText encoded(curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), &curl_free);
    if (!encoded) throw std::bad_alloc();
    return encoded.get();
}

std::string PathSegment(std::string_view text) {
    // Encoded twice, as some programs would take "%2E%2E" for a step to the parent folder.
    if (text == "." || text == "..") return text == "." ? "%252E" : "%252E%252E";
    return PercentEncode(text);
}

std::string PercentDecode(std::string_view text) {
    if (text.empty()) return {};
    int length = 0;
    // The length comes from the library because the decoded text can hold zero bytes, from "%00".
    const CurlText decoded(curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &length), &curl_free);
    if (!decoded) throw std::bad_alloc();
    return {decoded.get(), static_cast<std::size_t>(length)};
}

Query ParseQuery(std::string_view text) {
    Query query;
    for (std::string& pair : engine::Split(text, '&')) {
        if (pair.empty()) continue;
        // Done before decoding, so that an encoded plus survives: "a+b=%2B" gives the name "a b"
        // and the value "+".
        std::replace(pair.begin(), pair.end(), '+', ' ');
        // Only the first "=" separates: "a=b=c" gives the name "a" and the value "b=c".
        const std::size_t equals = pair.find('=');
        query[PercentDecode(pair.substr(0, equals))] = equals == pair.npos ? "" : PercentDecode(pair.substr(equals + 1));
    }
    return query;
}

// ParseQuery reads the result back to the same pairs, since "&", "=", "+" and blanks inside a name
// or value are encoded.
std::string QueryText(const Query& query) {
    std::vector<std::string> pairs;
    for (const auto& [name, value] : query) pairs.push_back(PercentEncode(name) + "=" + PercentEncode(value));
    return engine::Join(pairs, "&");
}

}  // namespace foundation
