/*
 * Signs players in to the partner by an OAuth code flow, then serves their profile and the
 * deletion of their data. Authorize stores a code for each account on its page, and GrantTokens
 * exchanges the chosen one for tokens or renews them later from a refresh token. A Facebook token
 * leads to the same kinds of token without a code. Who the players are comes from the content's
 * accounts.json; codes and refresh tokens are in the database.
 */
#include <fmt/core.h>

#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/files/digest.h"
#include "stand_ins/server/partner.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/signed_tokens.h"

namespace stand_ins::partner_sign_in_routes {

namespace {

constexpr int k_codeSeconds = 600;

Value Accounts(const Call& call) { return call.GetServer().Content().ReadJson("partner/accounts.json"); }

// The argument what names a list in client.json, "ids" or "redirects". The value has to equal an
// entry in full; a redirect that merely begins like one is refused.
bool IsRegistered(const Call& call, const char* what, const std::string& value) {
    return std::ranges::count(Required(call.GetServer().Content().ReadJson("partner/client.json"), what).AsArray(), Value(value)) > 0;
}

// Errors of the OAuth routes have this form, with error and error_description, and status 400
// whatever the reason. The other routes use partner::Refused.
Refusal OAuthRefusal(const char* error, const char* description) {
    return Refusal(Answer::Json(Object{{"error", error}, {"error_description", description}}, "application/json", 400));
}

// A link for each account, which leads straight back to the game with a code of its own.
Answer Authorize(Call& call) {
    const auto parameter = [&](const char* name) { return call.Query(name).value_or(""); };
    const std::string client = parameter("client_id"), redirect = parameter("redirect_uri"), challenge = parameter("code_challenge");
    // Client and redirect are checked first, as the links on the page lead to that redirect.
    if (!IsRegistered(call, "ids", client)) throw OAuthRefusal("invalid_client", "There is no such client");
    if (!IsRegistered(call, "redirects", redirect)) throw OAuthRefusal("invalid_request", "This redirect is not registered");
    // A SHA-256 digest has 32 bytes, 256 bits. At 6 bits a character that makes 43 in Base64url
    // without padding, so another length can't be an S256 challenge.
    if (parameter("response_type") != "code" || parameter("scope") != "openid" || parameter("state").empty() || challenge.size() != 43 ||
        parameter("code_challenge_method") != "S256") {
        throw OAuthRefusal("invalid_request", "A code flow with a state and an S256 challenge is required");
    }

    std::string page = "<h1>Sign in</h1><p>This page is a demonstration. Who are you?</p>";
    // Puts the state on the link to refuse as well, so the game can match either outcome to its
    // request. The question mark is added here: a registered redirect can't have a query of its
    // own.
    const auto addLink = [&](const std::string& label, foundation::Query query) {
        query.Set("state", parameter("state"));
        page += fmt::format("<a href=\"{}?{}\">{}</a> ", redirect, foundation::QueryText(query), label);
    };
    const Value accounts = Accounts(call);
    for (const auto& [account, person] : accounts.AsObject()) {
        // The codes are stored before the player chooses, one for each account, with what
        // ExchangeCode compares later. Those not chosen go when one is exchanged, or stop working
        // after 600 seconds.
        const std::string code = call.GetServer().NewId();
        call.Db().Run(
            "INSERT INTO partner_codes VALUES (?, ?, ?, ?, ?, ?, ?)",
            {code, account, client, redirect, challenge, parameter("identity_provider"), call.Now().ToUnixSeconds() + k_codeSeconds});
        addLink(RequiredText(person, "firstName"), {{"code", code}});
    }
    addLink("Refuse", {{"error", "access_denied"}, {"error_description", "The player has refused"}});
    return Answer::Page(page);
}

struct Tokens {
    std::string access, identity;
    Value seconds;
};

// The access token names the account, the identity token has the address and the provider. The
// address is the one in accounts.json, not one set by SetEmail, and the account has to be listed
// there.
Tokens TokensFor(const Call& call, const std::string& account, const std::string& provider) {
    const Value identity =
        Object{{"email", Required(Required(Accounts(call), account), "email")}, {"tnv-identities", Array{Value(provider)}}};
    return {partner::IssueToken(call, account, "access", Object{{"tnv-aid", account}}), partner::IssueToken(call, account, "id", identity),
            call.GetServer().Switch("partner-token-seconds")};
}

Value TokenAnswer(const Tokens& tokens) {
    return Object{{"access_token", tokens.access}, {"id_token", tokens.identity}, {"token_type", "Bearer"}, {"expires_in", tokens.seconds}};
}

// The provider is stored too, so that a refresh can name the same one in the new identity token.
std::string NewRefreshToken(const Call& call, const std::string& account, const std::string& provider) {
    const std::string token = call.GetServer().NewId(48);
    call.Db().Run("INSERT INTO partner_refresh_tokens VALUES (?, ?, ?)", {token, account, provider});
    return token;
}

Value ExchangeCode(const Call& call, foundation::Query form) {
    // Derives the challenge from the verifier in the same way as the client did. If the verifier
    // is wrong, the challenge differs and the query finds no row, just as for an unknown code.
    const std::string challenge = foundation::ToBase64Url(foundation::Sha256(form["code_verifier"]));
    const std::string code = form["code"], client = form["client_id"], redirect = form["redirect_uri"];
    const auto grant =
        call.Db().First("SELECT * FROM partner_codes WHERE code = ? AND client = ? AND redirect = ? AND challenge = ? AND ends > ?",
                        {code, client, redirect, challenge, call.Now().ToUnixSeconds()});
    if (!grant) throw OAuthRefusal("invalid_grant", "The code is unknown, used, too old or another sign-in's");
    // Deletes by challenge and not by code, so the codes of the other accounts on the same page go
    // too, and a sign-in can be exchanged once.
    call.Db().Run("DELETE FROM partner_codes WHERE challenge = ?", {challenge});

    Value answer = TokenAnswer(TokensFor(call, grant->Text("account"), grant->Text("provider")));
    // Added here because a refresh answers with TokenAnswer as well, and sends no refresh token.
    answer.Set("refresh_token", NewRefreshToken(call, grant->Text("account"), grant->Text("provider")));
    return answer;
}

// Gives new tokens for a refresh token, which stays good and isn't sent again.
Value Refresh(const Call& call, const std::string& token) {
    const auto grant = call.Db().First("SELECT * FROM partner_refresh_tokens WHERE token = ?", {token});
    if (!grant) throw OAuthRefusal("invalid_grant", "The refresh token is unknown");
    return TokenAnswer(TokensFor(call, grant->Text("account"), grant->Text("provider")));
}

Answer GrantTokens(Call& call) {
    if (call.Header("Content-Type") != "application/x-www-form-urlencoded") throw OAuthRefusal("invalid_request", "A form is expected");
    foundation::Query form = foundation::ParseQuery(call.RawBody());
    if (!IsRegistered(call, "ids", form["client_id"])) throw OAuthRefusal("invalid_client", "There is no such client");
    if (form["grant_type"] == "authorization_code") return Answer::Json(ExchangeCode(call, form));
    if (form["grant_type"] == "refresh_token") return Answer::Json(Refresh(call, form["refresh_token"]));
    throw OAuthRefusal("unsupported_grant_type", "There is no such grant");
}

Answer ExchangeFacebookToken(Call& call) {
    const auto claims = ReadSignedToken(call.GetServer(), RequiredText(call.Body("application/json"), "token"));
    // A signed token for another use, or with none named, gets the same 401 as one that can't be
    // read.
    if (!claims || MemberOr(*claims, "use", "") != Value("facebook")) return {.status = 401};
    const std::string& account = RequiredText(*claims, "sub");
    const Tokens tokens = TokensFor(call, account, "Facebook");
    return Answer::Json(Object{{"accessToken", tokens.access},
                               {"idToken", tokens.identity},
                               {"refreshToken", NewRefreshToken(call, account, "Facebook")},
                               {"expiresIn", tokens.seconds}});
}

Value ProfileOf(const Call& call, const std::string& account) {
    const Value person = Required(Accounts(call), account);
    return Object{{"firstName", Required(person, "firstName")},
                  {"lastName", Required(person, "lastName")},
                  {"pictureUrl", call.GetServer().Content().Publish("partner/" + RequiredText(person, "picture")).link},
                  {"playerId", account}};
}

Answer GetProfile(Call& call) {
    const std::string account = partner::AccountOf(call);
    const Value person = Required(Accounts(call), account);
    Array friends;
    // Goes one step: a friend is shown with name and picture but without friends of his own. Each
    // id in the list has to be in accounts.json itself.
    for (const Value& other : Required(person, "friends").AsArray()) friends.push_back(ProfileOf(call, other.AsText()));
    return Answer::Json(Object{{"profile", ProfileOf(call, account)}, {"friends", friends}});
}

Answer DeleteData(Call& call) {
    const std::string account = partner::AccountOf(call);
    const Value request = call.Body("application/json");
    const std::string& timestamp = RequiredText(request, "timestamp");
    // Parse alone would leave the length open. 24 characters is a time with milliseconds and a Z,
    // as in YYYY-MM-DDThh:mm:ss.mmmZ.
    if (timestamp.size() != 24 || !engine::DateTime::Parse(timestamp)) throw partner::Refused(400, "VALIDATION_ERROR");
    // The body has to repeat the account of the token, so a player can delete just his own data.
    if (RequiredText(request, "playerId") != account) throw partner::Refused(403, "PLAYER_NOT_FOUND");
    call.Db().Run("DELETE FROM partner_accounts WHERE account = ?", {account});
    // The table of refresh tokens has no reference to partner_accounts, so its rows need a
    // deletion of their own. The cards and orders are declared to go with the account's row.
    call.Db().Run("DELETE FROM partner_refresh_tokens WHERE account = ?", {account});
    return {.status = 202};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(
        CREATE TABLE IF NOT EXISTS partner_codes (
            code TEXT PRIMARY KEY, account TEXT, client TEXT, redirect TEXT, challenge TEXT, provider TEXT, ends INTEGER);
        CREATE TABLE IF NOT EXISTS partner_refresh_tokens (token TEXT PRIMARY KEY, account TEXT, provider TEXT))");
    routes.Get("/oauth2/authorize", Authorize);
    routes.Post("/oauth2/token", GrantTokens);
    routes.Post("/login/v1/auth/facebook/token", ExchangeFacebookToken);
    routes.Get("/social-store/v1/players/profile", GetProfile);
    routes.Post("/command-handler/v1/data-deletion/{request}", DeleteData);
});

}  // namespace

}  // namespace stand_ins::partner_sign_in_routes
