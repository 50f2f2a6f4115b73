/*
 * Keeps a player's answers to legal terms and takes requests for removal. The consent handlers
 * meet in the consents table: PutConsent stores an answer together with the version it was given
 * to, and GetConsents, through ConsentItem, compares that version with the one in the
 * consent-versions switch. The secret that GetSecret hands out is also the key with which
 * RequestRemoval reads a removal token, so both take it from SecretOf.
 */
#include <fmt/core.h>
#include <openssl/evp.h>

#include "kit/foundation/codecs/base64.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::consent_routes {

namespace {

// PutConsent and GetTermsPage accept these names, while GetConsents goes by the keys of the
// consent-versions switch. A category added to the switch must be added here too, or its answer
// gets a 422 and its page a 404.
constexpr std::array k_categories = {"targeted-sales",     "terms-of-service",        "targeted-ads",
                                     "push-notifications", "zendry-terms-of-service", "zendry-privacy-policy"};
const std::string k_consentType = MediaType("player-summary.consent.v1");

// The row is used without a check, so the player must already be in the table.
std::string SecretOf(const Call& call, const std::string& player) {
    return call.Db().First("SELECT secret FROM players WHERE id = ?", {player})->Text("secret");
}

Answer GetSecret(Call& call) {
    return call.Reply(MediaType("player-summary.secret.v1"), Object{{"secret", SecretOf(call, OwnerOf(call))}, {"links", Array{}}});
}

// An answer to other terms than today's counts as none given, which makes the game ask again.
Value ConsentItem(const Call& call, const std::string& player, const std::string& category, const std::string& version) {
    const std::string page = fmt::format("{}/terms/{}", hosts::k_pages, category);
    Value item =
        Object{{"service", category}, {"consent-version", version}, {"links", Array{Link("information", page), Link("changes", page)}}};
    // Without a stored answer the item has neither a timestamp nor "consent-given", which differs
    // from a "false".
    if (const auto answer = call.Db().First("SELECT * FROM consents WHERE player = ? AND category = ?", {player, category})) {
        item.Set("timestamp", std::to_string(answer->Integer("timestamp")));
        // The value is text, not a JSON boolean. A yes to version 3.0 reads "false" once the
        // switch says 3.1, though its timestamp is still sent.
        item.Set("consent-given", answer->Integer("given") && answer->Text("version") == version ? "true" : "false");
    }
    return item;
}

Answer GetConsents(Call& call) {
    const std::string player = OwnerOf(call);
    const std::string listType = MediaType("player-summary.consent-list.v2");
    // A client that doesn't accept the list gets a single link instead, to the "consent" page that
    // GetTermsPage allows besides the categories.
    if (!call.Accepts(listType)) return call.Reply(k_consentType, Object{{"consent_url", fmt::format("{}/terms/consent", hosts::k_pages)}});

    const Value versions = call.GetServer().Switch("consent-versions");
    Array items;
    for (const auto& [category, version] : versions.AsObject()) items.push_back(ConsentItem(call, player, category, version.AsText()));
    return call.Reply(listType, Object{{"required-consents", items}});
}

Answer PutConsent(Call& call) {
    const std::string player = OwnerOf(call);
    const std::string& category = call.Argument("category");
    if (std::ranges::count(k_categories, category) == 0) throw Refusal(422, "There is no such category");
    const Value body = call.Body(k_consentType);
    // The key is player and category, so a later answer replaces the earlier one. The values must
    // keep the order of the table's columns. The version is stored as the client sent it, and is
    // compared with the switch only on reading.
    call.Db().Run("REPLACE INTO consents VALUES (?, ?, ?, ?, ?)",
                  {player, category, RequiredText(body, "consent-version"), Required(body, "consent-timestamp").AsInteger(),
                   Required(body, "consent-given").AsBool()});
    return call.Reply("application/json", Object{});
}

Answer GetTermsPage(Call& call) {
    const std::string& category = call.Argument("category");
    if (category != "consent" && std::ranges::count(k_categories, category) == 0) throw Refusal(404, "There is no such page");
    // The category goes into the HTML unescaped, so the check against the fixed names has to come
    // first.
    return Answer::Page(fmt::format(
        "<!doctype html><title>{0}</title><h1>{0}</h1><p>This is a test page. It takes the place of a legal text and binds nobody.</p>",
        category));
}

// AES-256-CBC from a vector of zeros; empty when the token wasn't made with this secret.
std::string Decrypt(const std::string& token, std::string key) {
    const std::string cipher = foundation::FromBase64(token).value_or("");
    const auto bytes = [](auto& text) { return reinterpret_cast<unsigned char*>(const_cast<char*>(text.data())); };
    const unsigned char zeros[16] = {};
    // AES-256 reads exactly 32 bytes of key: a shorter secret is filled up with zero bytes and a
    // longer one is cut.
    key.resize(32);
    // Decryption may write up to one block more than it is given, hence the 16 extra bytes.
    std::string plain(cipher.size() + sizeof zeros, '\0');
    int size = 0, rest = 0;
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    const bool isRead = EVP_DecryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, bytes(key), zeros) &&
                        EVP_DecryptUpdate(context.get(), bytes(plain), &size, bytes(cipher), static_cast<int>(cipher.size())) &&
                        EVP_DecryptFinal_ex(context.get(), bytes(plain) + size, &rest);
    // The final step checks and drops the padding, so the true length is known only now. Text that
    // isn't Base64 became an empty cipher, which fails that step and ends up empty here too.
    plain.resize(isRead ? static_cast<std::size_t>(size + rest) : 0);
    return plain;
}

Answer RequestRemoval(Call& call) {
    const std::string player = PlayerOf(call);
    const std::string type = MediaType("gdpr-service.removal-request.v1");
    const Value data = Required(call.Body(type), "data");
    const std::string plain = Decrypt(RequiredText(data, "removalToken"), SecretOf(call, player));
    if (plain.empty()) throw Refusal(422, "The removal token can't be read");
    const Value proof = engine::ParseJson(plain);
    if (RequiredText(proof, "playerId") != player || RequiredText(proof, "gameCode") != k_gameCode) {
        throw Refusal(422, "The removal token is another player's");
    }
    // The player is the primary key, so a repeated request changes nothing and its new id is
    // dropped. The id is therefore read back from the table, and the client gets the first one
    // again.
    call.Db().Run("INSERT OR IGNORE INTO removal_requests VALUES (?, ?, ?)",
                  {player, call.GetServer().NewId(), RequiredText(data, "externalId")});
    const Row request = *call.Db().First("SELECT id FROM removal_requests WHERE player = ?", {player});
    return call.Reply(type, Object{{"data", Object{{"id", request["id"]}}}}, 201);
}

const RouteArea s_area([](Routes& routes) {
    // Consents refer to the player and are deleted along with that row where foreign keys are
    // enforced. Removal requests have no such reference, so they outlast the player.
    routes.Tables(R"(
        CREATE TABLE IF NOT EXISTS consents (
            player TEXT REFERENCES players ON DELETE CASCADE, category TEXT, version TEXT NOT NULL, timestamp INTEGER NOT NULL,
            given INTEGER NOT NULL, PRIMARY KEY (player, category));
        CREATE TABLE IF NOT EXISTS removal_requests (player TEXT PRIMARY KEY, id TEXT NOT NULL, external_id TEXT NOT NULL))");
    routes.Switch("consent-versions", Object{{"zendry-terms-of-service", "4.0"}, {"zendry-privacy-policy", "3.1"}, {"targeted-ads", "v1"}},
                  "The consents that are asked for, each with the version of its terms");
    routes.Get("/player-summary/{player}/secret", GetSecret);
    routes.Get("/player-summary/{player}/consent", GetConsents);
    routes.Put("/player-summary/{player}/consent/{category}", PutConsent);
    routes.Get("/terms/{category}", GetTermsPage);
    routes.Post("/gdpr-service/removal-requests", RequestRemoval);
});

}  // namespace

}  // namespace stand_ins::consent_routes
