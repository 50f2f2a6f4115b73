#include <filesystem>
#include <fstream>

#include "engine/base/text.h"
#include "engine/base/undo.h"
#include "engine/draw/canvas.h"
#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/codecs/url.h"
#include "services/promo_play/partner_test.h"
#include "services/promo_play/sign_in/auth_browser.h"
#include "services/promo_play/sign_in/zendry_auth_logger.h"
#include "services/promo_play/sign_in/zendry_auth_webview_controller.h"
#include "services/promo_play/zendry_geo_location_service.h"
#include "services/promo_play/zendry_player_deletion_service.h"
#include "services/promo_play/zendry_service_utilities.h"
#include "services/promo_play/zendry_social_store_service.h"
#include "services/web_view/web_view_ui.h"

namespace promo_play::sign_in_test {

using testing::ElementsAre;
using testing::HasSubstr;

// Adds a record of failures, and the steps for a sign-in that one run begins and the next one
// ends.
class PartnerSignIn : public PartnerTest, public engine::Living {
protected:
    // Works on the current phone's authenticator only, so it must be called again after each
    // restart. Failures in a run without it go unrecorded.
    void Listen() {
        phone->authenticator.OnAuthCodeRequestException.Add(this, &PartnerSignIn::OnRefusedPage);
        phone->authenticator.OnAccessTokenRequestException.Add(this, &PartnerSignIn::OnRefusedCode);
        phone->authenticator.OnOtherException.Add(this, &PartnerSignIn::OnOther);
    }

    // The prefix tells which step was refused: "authorize" for the page, "token" for the exchange
    // of the code.
    void OnRefusedPage(const std::string& error, const std::string&) { failures.push_back("authorize " + error); }
    void OnRefusedCode(const std::string& error, const std::string&) { failures.push_back("token " + error); }
    void OnOther(const std::string& message) { failures.push_back(message); }

    // Ends the game while the partner's page is open. Returns the link to which Anna's button on it leads.
    std::string LeaveAtThePage() {
        // The task is dropped on purpose. What the next run needs, the verifier and the state, is
        // in the cache's records by the time the page shows.
        phone->authenticator.Authenticate();
        WaitForSheet();
        return phone->browser.Links().At("Anna");
    }

    // Restart comes first because it replaces the authenticator on which the next two calls act.
    // No button is pressed here: the attempt has to finish from the launch link alone.
    bool ResumeWith(const std::string& link) {
        Restart(link);
        Listen();
        phone->authenticator.SetUsePendingLoginRedirect();
        return Await(phone->authenticator.Authenticate());
    }

    // Counts over the whole test, since the server outlives every restart.
    int TokenRequests() { return server.CountCalls("POST", "/oauth2/token"); }

    // Belongs to the fixture and not to the phone, so it gathers failures across restarts.
    std::vector<std::string> failures;
};

TEST_F(PartnerSignIn, EachWayEndsWithTokensThatOutlastTheRunAndAreNeitherLoggedNorInAPlainFile) {
    // Each entry changes the phone of its own pass. The restart within the loop builds a fresh
    // context, so no setting carries over to the next way.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"Google", [&] { phone->context.identityProvider = ZendryIdentityProvider::Google; }},
        {"none", [&] { phone->authenticator.SetForceExternalBrowserLogin(true); }},
        {"Facebook", [&] { phone->context.identityProvider = ZendryIdentityProvider::Facebook; }},
    };
    // Grows over all passes, so the later ones also look for the secrets of the earlier ones.
    std::vector<std::string> secrets;
    for (const auto& [provider, prepare] : ways) {
        phone->authenticator.ClearTokens();
        prepare();
        ASSERT_TRUE(SignIn("Ben")) << provider;
        // Has to be read before the restart, which discards the recorded requests.
        secrets.push_back(foundation::ParseQuery(phone->requests.sent.back().Body)["code"]);
        // The new phone has nothing in memory, so the values below must come from the records on
        // disk.
        Restart();
        EXPECT_EQ(phone->tokens.TryGetAccountId(), "ben");
        EXPECT_EQ(phone->tokens.TryGetAccountEmail(), "ben@example.com");
        EXPECT_EQ(phone->tokens.TryGetAccountIdentityProvider(), provider);
        const ZendryAuthenticationCache& cached = phone->cache.GetCacheValues();
        secrets.insert(secrets.end(), {phone->tokens.AccessToken(), phone->tokens.IdentityToken(), phone->tokens.RefreshToken(),
                                       cached.codeVerifier, cached.state});

        std::string readable = engine::Join(log.infos, "\n") + engine::Join(log.warnings, "\n") + engine::Join(log.errors, "\n");
        // Takes in the encrypted files too, byte for byte as they lie on disk, so a token written
        // in plain text anywhere in the folder would be found.
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder.Path())) {
            std::ifstream stream(file.path());
            if (file.is_regular_file()) readable.append(std::istreambuf_iterator<char>(stream), {});
        }
        // An empty string is found at position 0 of any text, so a secret that a way doesn't have
        // would fail the check below.
        std::erase(secrets, "");
        for (const std::string& secret : secrets) EXPECT_EQ(readable.find(secret), std::string::npos) << provider;
    }
    EXPECT_EQ(TokenRequests(), 2);  // a sign-in through a social network exchanges its own code for the tokens
}

TEST_F(PartnerSignIn, WhoRefusesClosesCancelsOrWalksAwayIsNotSignedIn) {
    Listen();
    EXPECT_FALSE(SignIn("Refuse"));
    EXPECT_FALSE(SignIn("Close"));

    const auto abandoned = phone->authenticator.Authenticate();
    WaitForSheet();
    // Jumps past the authenticator's time limit at once, while the page is open. Await alone would
    // grant only 250 seconds.
    clock.Advance(engine::TimeSpan::Minutes(10));
    EXPECT_FALSE(Await(abandoned));
    // The time-out must also take the page away. If it stayed, the next WaitForSheet would be
    // content with the old one.
    EXPECT_TRUE(RunUntil([&] { return !phone->sheets.IsShowing(); }));

    std::stop_source cancellation;
    phone->authenticator.SetCancellationToken(cancellation.get_token());
    const auto cancelled = phone->authenticator.Authenticate();
    WaitForSheet();
    // Requested only once the page is showing, so that it has to interrupt a wait already in
    // progress.
    cancellation.request_stop();
    EXPECT_FALSE(Await(cancelled));

    // One entry for each attempt, in the order above: refused, closed, timed out, cancelled.
    EXPECT_THAT(failures,
                ElementsAre("authorize AccessDenied", HasSubstr("without an answer"), HasSubstr("timed out"), HasSubstr("cancelled")));
    EXPECT_EQ(TokenRequests(), 0);
    EXPECT_EQ(phone->tokens.AccessToken(), "");
}

// The foreign link arrives in the middle of the wait. Choose can press Anna's button afterwards
// only if the page is still there and the sign-in still listens.
TEST_F(PartnerSignIn, ALinkToSomethingElseLeavesThePageInTheBrowserOpen) {
    phone->authenticator.SetForceExternalBrowserLogin(true);
    const auto signIn = phone->authenticator.Authenticate();
    WaitForSheet();
    phone->engine.GetInput().Send({.kind = engine::InputKind::DeepLink, .text = "https://links.invalid/go?deep_link_value=FullShop"});
    Choose("Anna");
    EXPECT_TRUE(Await(signIn));
}

TEST_F(PartnerSignIn, TheSocialNetworksLoginCountsOnlyWithAllThreeTokens) {
    phone->context.identityProvider = ZendryIdentityProvider::Facebook;
    EXPECT_FALSE(SignIn("Refuse"));
    EXPECT_FALSE(SignIn("Close"));
    EXPECT_EQ(server.CountCalls("POST", "/login/"), 0);

    // With one token null the sign-in reports failure, yet the access token that did arrive is
    // stored. A stored access token alone is therefore no proof of a completed sign-in.
    Answer("/login/", 200, R"({"accessToken": "a", "idToken": "i", "refreshToken": null})");
    EXPECT_FALSE(SignIn("Anna"));
    EXPECT_EQ(phone->tokens.AccessToken(), "a");

    // The social network knows Anna by now, and doesn't ask her again.
    server.ClearFaults();
    // SignIn would fail here, because its Choose waits for a sheet that doesn't come.
    EXPECT_TRUE(Await(phone->authenticator.Authenticate()));
    EXPECT_EQ(phone->tokens.TryGetAccountId(), "anna");
}

TEST_F(PartnerSignIn, APageThatNoBrowserMayOpenIsLoggedWithoutItsState) {
    EngineSystemBrowser browser(phone->engine.GetScreen());
    ZendrySignInContext context{{.baseAuthUrl = "http://auth.invalid"},
                                *phone->build,
                                phone->requests,
                                phone->tokens,
                                phone->cache,
                                clock,
                                phone->engine.GetInput(),
                                browser};
    ZendryAuthenticator authenticator(context, false);
    EXPECT_FALSE(Await(authenticator.Authenticate()));
    // Also guards the next check, since Each holds for an empty list. The state is read from the
    // phone's cache, which this second authenticator shares through its context.
    EXPECT_THAT(log.warnings, testing::Contains(HasSubstr("http://auth.invalid/oauth2/authorize")));
    EXPECT_THAT(log.warnings, testing::Each(testing::Not(HasSubstr(phone->cache.GetCacheValues().state))));
}

TEST_F(PartnerSignIn, TheNextRunFinishesItFromTheRedirectAndNobodyCanUseThatAgain) {
    const std::string link = LeaveAtThePage();
    // A copy, because the restart destroys the cache object and the finished sign-in makes the
    // game forget the attempt.
    const ZendryAuthenticationCache attempt = phone->cache.GetCacheValues();
    EXPECT_TRUE(ZendryAuthenticator::IsDeepLinkAnAuthenticationRedirect(link));
    // The link behind the Refuse button doesn't count as a redirect that could finish a sign-in.
    // It must be read before ResumeWith replaces the browser.
    EXPECT_FALSE(ZendryAuthenticator::IsDeepLinkAnAuthenticationRedirect(phone->browser.Links().At("Refuse")));
    ASSERT_TRUE(ResumeWith(link));
    EXPECT_EQ(phone->tokens.TryGetAccountId(), "anna");

    // The game has forgotten the attempt to which this link belongs, and begins a new one.
    phone->authenticator.ClearTokens();
    // Restarts without Listen, so closing the new page adds nothing to `failures`, and the final
    // check sees the server's refusal alone.
    Restart(link);
    phone->authenticator.SetUsePendingLoginRedirect();
    EXPECT_FALSE(SignIn("Close"));
    // Still the one exchange from the successful run: the old link's code was not sent again.
    EXPECT_EQ(TokenRequests(), 1);

    // Even if the game still knew the attempt, the partner accepts its code only once.
    phone->cache.SetCacheValues(attempt.codeVerifier, attempt.state);
    EXPECT_FALSE(ResumeWith(link));
    EXPECT_THAT(failures, ElementsAre("token InvalidGrant"));
    EXPECT_EQ(phone->tokens.AccessToken(), "");
}

// Two checks guard a redirect. The phone compares the state and sends nothing if it differs; the
// server compares the code with the verifier. The first part fails at the former, the second gets
// past it and fails at the latter.
TEST_F(PartnerSignIn, AnotherAttemptsRedirectSignsNobodyIn) {
    const std::string strangers = LeaveAtThePage();
    Restart();
    // Begins a second attempt, whose verifier and state replace those that belong to the first
    // link.
    LeaveAtThePage();
    EXPECT_FALSE(ResumeWith(strangers));
    EXPECT_EQ(TokenRequests(), 0);

    // A stranger's code with this attempt's state still doesn't fit this attempt's verifier.
    LeaveAtThePage();
    // Keeps the stranger's link up to "state=", code included, and appends the current state. That
    // is read before ResumeWith restarts the phone, as arguments are evaluated before the call.
    EXPECT_FALSE(ResumeWith(strangers.substr(0, strangers.find("state=")) + "state=" + phone->cache.GetCacheValues().state));
    EXPECT_THAT(failures, ElementsAre(HasSubstr("doesn't belong"), "token InvalidGrant"));

    // A code with an "&" in it adds no field to the request's form.
    LeaveAtThePage();
    // The link's code decodes to "a&grant_type=x". Put into the form unescaped, it would split
    // into code "a" and a second field grant_type "x"; escaped again, it comes back below as one
    // value.
    EXPECT_FALSE(ResumeWith("com.quorvel.game://auth?code=a%26grant_type%3Dx&state=" + phone->cache.GetCacheValues().state));
    foundation::Query form = foundation::ParseQuery(phone->requests.sent.back().Body);
    EXPECT_EQ(form["code"], "a&grant_type=x");
    EXPECT_EQ(phone->tokens.AccessToken(), "");
}

TEST_F(PartnerSignIn, ARefreshKeepsWhatItDoesNotReplaceAndABadOneChangesNothing) {
    using enum TokenRenewal;
    // Nobody has signed in, so there is no refresh token, and the answer is Refused without a call
    // to the server.
    EXPECT_EQ(Await(phone->authenticator.RefreshTokens()), Refused);
    EXPECT_EQ(TokenRequests(), 0);

    ASSERT_TRUE(SignIn());
    const std::string first = phone->tokens.AccessToken(), refreshToken = phone->tokens.RefreshToken();
    ZendryAuthLogger logger(phone->context, true);
    EXPECT_EQ(Await(logger.Login()), backend::LoginResult::Success);  // renews the sign-in without showing a page
    const std::string second = phone->tokens.AccessToken();
    EXPECT_NE(second, first);
    EXPECT_EQ(phone->tokens.RefreshToken(), refreshToken);

    // Refused is kept for a definite no, here 400 and 401. A 200 without a usable access token,
    // and 408, 429 and 500, say nothing about the sign-in and give Unclear. In every row the old
    // access token must survive.
    for (const auto& [status, body, renewal] : {std::tuple{200, R"({"expires_in": 60})", Unclear},
                                                {200, "<html>", Unclear},
                                                {400, R"({"error": "invalid_grant"})", Refused},
                                                {401, " ", Refused},
                                                {408, " ", Unclear},
                                                {429, " ", Unclear},
                                                {500, " ", Unclear}}) {
        SCOPED_TRACE(status);
        Answer("/oauth2/token", status, body);
        EXPECT_EQ(Await(phone->authenticator.RefreshTokens()), renewal) << body;
        EXPECT_EQ(phone->tokens.AccessToken(), second);
    }
    // Only the access token is in this answer; the stored identity token has to stay, or the
    // logger would no longer count as logged in.
    Answer("/oauth2/token", 200, R"({"access_token": "third"})");
    EXPECT_EQ(Await(phone->authenticator.RefreshTokens()), Renewed);
    EXPECT_EQ(phone->tokens.AccessToken(), "third");
    EXPECT_TRUE(logger.IsLoggedIn()) << "an answer needs no new identity";

    server.ClearFaults();
    // The refresh is under way when the logout comes. The server would grant it now that the
    // faults are cleared, but the late answer must not bring the sign-in back.
    const auto late = phone->authenticator.RefreshTokens();
    logger.Logout();
    EXPECT_EQ(Await(late), Unclear);
    EXPECT_FALSE(logger.IsLoggedIn());
}

TEST_F(PartnerSignIn, AWebViewSignsInOnlyWithItsOwnStateAndItsEndEndsTheWait) {
    web_view::WebViewService webViews(phone->browser);
    foundation::ServiceManager::Add(webViews);
    // The service manager would otherwise keep a reference to a local object. Declared after
    // `webViews`, this goes out of scope before it, also when an ASSERT leaves the test early.
    const engine::Undo remove([] { foundation::ServiceManager::Remove<web_view::WebViewService>(); });
    engine::SceneObject& popup = phone->engine.GetStage().Create("Popup");
    popup.SetPlacement({});
    popup.Add<engine::Canvas>();
    auto& view = popup.Add<web_view::WebViewUI>();
    popup.Add<ZendryAuthWebviewController>();
    ZendryAuthLogger logger(phone->context, true);
    // Every login gets the same popup, so it has to be usable again after a cancelled and after a
    // successful one.
    logger.CreatePopupDelegate = [&] { return &popup; };

    auto login = logger.Login();
    WaitForSheet();
    // Delivers a redirect as if the page had sent it, with a state that isn't this attempt's. The
    // login ends at once and the code is never exchanged.
    view.onData("//zendry-auth?code=1&state=other");
    EXPECT_EQ(Await(login), backend::LoginResult::Cancelled);
    EXPECT_EQ(TokenRequests(), 0);
    // The old sheet must be gone first, or Choose would take it for the next login's page.
    ASSERT_TRUE(RunUntil([&] { return !phone->sheets.IsShowing(); }));

    login = logger.Login();
    Choose("Anna");
    EXPECT_EQ(Await(login), backend::LoginResult::Success);
    EXPECT_FALSE(view.IsVisible());

    // Without the logout, Login could renew the sign-in from the refresh token and show no page.
    logger.Logout();
    login = logger.Login();
    WaitForSheet();
    // Nothing can answer once the popup is gone, so the login has to end by itself instead of
    // waiting on.
    popup.Destroy();
    EXPECT_EQ(Await(login), backend::LoginResult::Cancelled);
}

TEST_F(PartnerSignIn, AProfileIsKeptForAWhileButOnlyForItsOwnAccount) {
    // Keeps a profile for 300 seconds by the fixture's clock. The service works with parts of the
    // current phone, so this test must not restart it.
    ZendrySocialStoreService store(phone->context.configuration, *phone->build, phone->requests, *this, 300, phone->tokens);
    const auto requests = [&] { return server.CountCalls("GET", "/social-store/"); };
    ASSERT_TRUE(SignIn("Anna"));
    EXPECT_EQ(Await(store.GetPlayerProfile()).value().friends[0].firstName, "Ben");
    EXPECT_EQ(Await(store.GetPlayerProfile()).value().profile.firstName, "Anna");
    // The first call fetched profile and friends together; the second was served from the cache.
    EXPECT_EQ(requests(), 1);

    ASSERT_TRUE(SignIn("Ben"));
    EXPECT_EQ(Await(store.GetPlayerProfile()).value().profile.firstName, "Ben");
    // The kept profile now seems to come from the future. If only its age were compared with the
    // limit, it would stay valid for another day and 300 seconds.
    clock.Advance(engine::TimeSpan::Days(-1));
    EXPECT_FALSE(store.IsCacheValid()) << "the time was put right";

    // Makes up for the day taken away and adds the full 300 seconds, so the profile has reached
    // its limit.
    clock.Advance(engine::TimeSpan::Days(1) + engine::TimeSpan::Seconds(300));
    Answer("/social-store/", 200, R"({"profile": {"firstName": "Ben", "lastName": "", "playerId": "ben"}, "friends": []})");
    // An answer that yields no profile neither brings back the expired one nor gets cached itself.
    EXPECT_FALSE(Await(store.GetPlayerProfile()));
    EXPECT_FALSE(store.IsCacheValid());
}

TEST_F(PartnerSignIn, ADeletionNamesTheAccountAndTheMomentAndEndsTheSignIn) {
    ZendryPlayerDeletionService deletion(phone->context.configuration, *phone->build, phone->requests, *this, phone->tokens);
    EXPECT_FALSE(Await(deletion.RequestDeletion("request")));
    ASSERT_TRUE(SignIn());
    // This id is turned down before anything is sent, as the count below shows.
    EXPECT_FALSE(Await(deletion.RequestDeletion("a/b")));
    EXPECT_EQ(server.CountCalls("POST", "/command-handler/"), 0);

    // The half second shows that the timestamp keeps its milliseconds. It is taken when the
    // deletion is requested: Await adds 0.25 seconds before its first frame, yet the body still
    // says .500.
    clock.now = engine::DateTime::Utc(2026, 3, 14, 16) + engine::TimeSpan::Milliseconds(500);
    EXPECT_TRUE(Await(deletion.RequestDeletion("request")));
    EXPECT_EQ(phone->requests.sent.back().Body, R"({"playerId":"anna","timestamp":"2026-03-14T16:00:00.500Z"})");
    EXPECT_EQ(Await(phone->authenticator.RefreshTokens()), TokenRenewal::Refused);
}

using PartnerPlace = PartnerTest;

TEST_F(PartnerPlace, ADefiniteAnswerIsKeptForRunsThatGetNone) {
    using enum GeoLocationStatus;
    // A new service for each question, so that a kept answer must come from the records and not
    // from the object's memory.
    const auto service = [&] {
        return std::make_unique<ZendryGeoLocationService>(phone->context.configuration, *phone->build, phone->requests, phone->records);
    };
    const auto ask = [&] {
        const GeoLocationInfo place = Await(service()->GetStatus());
        return std::pair(place.type, place.country);
    };
    // All of these are definite answers, the unusable ones included: a missing type, a body that
    // isn't JSON and a 403 each mean Blocked without a country, even if the body names one. A null
    // region does no harm.
    const std::tuple<int, const char*, GeoLocationStatus, std::string> answers[] = {
        {200, R"({"type": "allowed", "country": "GB"})", Allowed, "GB"},
        {200, R"({"country": "GB"})", Blocked, ""},
        {200, R"({"type": "allowed", "country": "CA", "region": null})", Allowed, "CA"},
        {200, "<html>", Blocked, ""},
        {403, R"({"type": "allowed", "country": "GB"})", Blocked, ""},
    };
    for (const auto& [status, body, type, country] : answers) {
        SCOPED_TRACE(body);
        Answer("/geoblock/", status, body);
        EXPECT_EQ(ask(), std::pair(type, country));
        Restart();
        // The server's earlier fault survives the restart, so it is replaced here by a failure
        // that settles nothing.
        Answer("/geoblock/", 500);
        EXPECT_EQ(ask(), std::pair(type, country));
        phone->network.SetOnline(false);
        EXPECT_EQ(ask(), std::pair(type, country));

        // With nothing kept, the two failures can be told apart. Neither is kept itself: the
        // offline status doesn't come back once the phone is online and the server still answers
        // 500.
        service()->ClearCache();
        EXPECT_EQ(ask().first, BlockNoInternet);
        phone->network.SetOnline(true);
        EXPECT_EQ(ask().first, BlockServerError);
    }
}

TEST(PartnerUtilities, ReadClaimsOfWellFormedTokensOnly) {
    const auto token = [](std::string_view claims) { return "h." + foundation::ToBase64Url(claims) + ".s"; };
    // Only a text of three parts counts, and "tnv-aid" wins over "pam-aid". The "~~~" makes the
    // encoded claims contain "-", which plain Base64 writes as "+", so a decoder for the wrong
    // alphabet fails. The single character "A" carries 6 bits, too few for a byte.
    const std::pair<std::string, std::optional<std::string>> cases[] = {{token(R"({"pam-aid": "b", "tnv-aid": "a"})"), "a"},
                                                                        {token(R"({"pam-aid": "~~~"})"), "~~~"},
                                                                        {token(R"({"sub": "a"})"), {}},
                                                                        {token(R"({"tnv-aid": "a"})") + ".x", {}},
                                                                        {token("no JSON"), {}},
                                                                        {"h.A.s", {}}};
    for (const auto& [text, account] : cases) EXPECT_EQ(ZendryServiceUtilities::TryGetAccountIdFromToken(text), account) << text;
    EXPECT_FALSE(ZendryServiceUtilities::TryGetAccountIdentityProviderFromToken(token(R"({"tnv-identities": []})")));
}

TEST(PartnerUtilities, SubtractDurationsByTheCalendar) {
    // Years and months go first, and the day is cut to the month's length: a month before 31 March
    // is 29 February. For the second row, 14 months lead to 31 January 2023, 10 days to the 21st,
    // and two and a half hours to 09:30. Too many years stop at year 1. Hours need the "T", days
    // must precede it, and fractions are refused.
    const std::pair<const char*, const char*> cases[] = {{"P1M", "2024-02-29T12:00:00Z"},
                                                         {"P1Y2M10DT2H30M", "2023-01-21T09:30:00Z"},
                                                         {"P1W", "2024-03-24T12:00:00Z"},
                                                         {"PT5M3S", "2024-03-31T11:54:57Z"},
                                                         {"P0D1D", "2024-03-30T12:00:00Z"},
                                                         {"P", "2024-03-31T12:00:00Z"},
                                                         {"P2000000000Y", "0001-01-31T12:00:00Z"},
                                                         {"", "none"},
                                                         {"P5H", "none"},
                                                         {"PT1D", "none"},
                                                         {"P1D1D", "none"},
                                                         {"PT0.5S", "none"}};
    for (const auto& [duration, expected] : cases) {
        const auto time = ZendryServiceUtilities::TrySubtractISO8601DurationFromDateTime(duration, engine::DateTime::Utc(2024, 3, 31, 12));
        EXPECT_EQ(time ? time->ToText() : "none", expected) << duration;
    }
}

}  // namespace promo_play::sign_in_test
