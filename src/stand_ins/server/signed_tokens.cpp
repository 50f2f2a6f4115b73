#include "stand_ins/server/signed_tokens.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "engine/base/text.h"
#include "kit/foundation/codecs/base64.h"
#include "stand_ins/server/server.h"

namespace stand_ins {

namespace {

const RouteArea s_signedTokens([](Routes& routes) { routes.Tables("CREATE TABLE IF NOT EXISTS signing_key (key TEXT NOT NULL)"); });

std::string TokenSignature(Server& server, const std::string& text) {
    if (!server.Db().First("SELECT key FROM signing_key")) server.Db().Run("INSERT INTO signing_key VALUES (?)", {server.NewId(64)});
    const std::string key = server.Db().First("SELECT key FROM signing_key")->Text("key");
    unsigned char signature[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes, text.size(), signature, &size)) {
        throw engine::Error("A token can't be signed");
    }
    return foundation::ToBase64Url({reinterpret_cast<const char*>(signature), size});
}

}  // namespace

std::string SignToken(Server& server, const Value& claims) {
    const std::string text = foundation::ToBase64Url(R"({"alg":"HS256","typ":"JWT"})") + "." + foundation::ToBase64Url(WriteJson(claims));
    return text + "." + TokenSignature(server, text);
}

std::optional<Value> ReadSignedToken(Server& server, std::string_view token) {
    const std::vector<std::string> parts = engine::Split(token, '.');
    if (parts.size() != 3 || parts[2] != TokenSignature(server, parts[0] + "." + parts[1])) return std::nullopt;
    Value claims = engine::ParseJson(foundation::FromBase64Url(parts[1]).value_or("{}"));
    if (MemberOr(claims, "exp", 0).AsInteger() <= server.Now().ToUnixSeconds()) return std::nullopt;
    return claims;
}

}  // namespace stand_ins
