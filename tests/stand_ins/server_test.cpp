#include <filesystem>
#include <fmt/core.h>
#include <gmock/gmock.h>
#include <set>

#include "engine/platform/files.h"
#include "kit/foundation/codecs/base64.h"
#include "log_lines.h"
#include "stand_ins/server/calendar.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/signed_tokens.h"
#include "stand_ins/server_client.h"

namespace stand_ins {
namespace {

using engine::TimeSpan;

class StandInServer : public ServerTest {
protected:
    Answer Renew(const Player& player, std::string secret = {}) {
        // No secret given means the right one from the login; a test passes its own to make a
        // wrong guess. The request is sent as nobody, because the Basic header alone has to prove
        // who asks.
        if (secret.empty()) secret = RequiredText(player.login, "session-secret");
        const std::string basic = "Basic " + foundation::ToBase64(RequiredText(player.login, "session-id") + ":" + secret);
        return Ask({}, "PUT", "/session/" + player.id, {{"Authorization", basic}, {"X-Game-Code", "kq"}});
    }

    Answer Save(const Player& player, const std::string& data, const std::string& tag = {}) {
        Headers headers = SentAs("player-state.state.v1");
        if (!tag.empty()) headers.emplace_back("If-Match", tag);
        // The data is put into the body as it stands, so it must already be JSON: 1 is a number,
        // and text would need its own quotes.
        return Ask(player, "PUT", "/player-state/" + player.id, headers, R"({"data": )" + data + "}");
    }

    std::string IdentityOf(const char* account) {
        // The token is valid for 60 seconds of the server's time, so it must be used before a test
        // moves the clock further than that.
        return SignToken(*server, Object{{"sub", account}, {"exp", server->Now().ToUnixSeconds() + 60}});
    }
};

TEST_F(StandInServer, KeepsSessionsAndStatesOverARestartAndRefusesAnOldTag) {
    Player anna = LogIn();
    EXPECT_EQ(Ask(anna, "GET", "/player-state/" + anna.id).status, 404);
    const std::string first = FindHeader(Save(anna, "1").headers, "ETag").value();
    EXPECT_EQ(Save(anna, R"({"coins": 2})", first).status, 200);
    // The save before this one replaced the tag, so the first tag no longer fits. The 3 is
    // refused, and the check at the end still finds 2 coins.
    EXPECT_EQ(Save(anna, "3", first).status, 412);

    Restart();
    // The restarted server has the same seed as the first and must still not give out an id that
    // is already taken.
    EXPECT_NE(LogIn().id, anna.id);
    // Two hours outlast the token but not the session: the old token gets 401, while the session's
    // secret still buys a new one.
    server->MoveClock(TimeSpan::Hours(2));
    EXPECT_EQ(Ask(anna, "GET", "/player-state/" + anna.id).status, 401);
    EXPECT_EQ(Renew(anna, "a guess").status, 401);
    anna.token = RequiredText(JsonOf(Renew(anna)), "session-token");
    EXPECT_EQ(WriteJson(Required(JsonOf(Ask(anna, "GET", "/player-state/" + anna.id)), "data")), R"({"coins":2})");
}

// The server's former version stored the tags with their quotes.
TEST_F(StandInServer, TakesTheNextSaveOfWhoHasPlayedWithItsFormerVersion) {
    const Player anna = LogIn();
    const std::string tag = FindHeader(Save(anna, "1").headers, "ETag").value();
    // In SQL, || joins text, so the stored tag now has a quote at each end. The player still sends
    // the tag as it was first given to him, and the two must match after the restart.
    server->Db().Run(R"(UPDATE player_states SET tag = '"' || tag || '"')");
    Restart();
    EXPECT_EQ(Save(anna, "2", tag).status, 200);
}

TEST_F(StandInServer, RefusesWhatARealOneWould) {
    // nobody has no token at all. The forger's would turn a query's condition true if it were
    // pasted into the SQL text.
    const Player anna = LogIn(), ben = LogIn(), nobody, forger{.token = "' OR '1'='1"};
    Save(anna, "1");
    // Gives the path that climbs out of the settings folder something to find, so its 404 is a
    // refusal and not just a missing file.
    server->Content().Put("secret.json", "{}");
    const std::string state = "/player-state/" + anna.id;
    const Headers asState = SentAs("player-state.state.v1");
    // 401 is for callers who aren't known, 403 for known ones who reach for something of
    // another's. Anna's own requests have one slip each: a wrong content type gives 415, broken
    // JSON 400, a misspelt member 422, an answer type that isn't offered 406 and a wrong method
    // 405. The half million nested brackets are well-formed but too deep, and must end in a 400
    // too, not in an exhausted stack.
    const struct {
        const Player& player;
        Request request;
        int status;
    } cases[] = {
        {nobody, {"GET", state}, 401},
        {forger, {"GET", state}, 401},
        {ben, {"GET", state}, 403},
        {ben, {"PUT", state, asState, R"({"data": 2})"}, 403},
        {ben, {"GET", "/player-summary/" + anna.id + "/secret"}, 403},
        {ben, {"DELETE", "/player-profiles/profiles/" + anna.id}, 403},
        {ben,
         {"PUT", "/devices/" + RequiredText(anna.login, "device-id"), {}, R"({"token": "", "utc-offset": "", "device-secret": ""})"},
         403},
        {anna, {"PUT", state, {{"Content-Type", "application/json"}}, R"({"data": 2})"}, 415},
        {anna, {"PUT", state, asState, R"({"data": )"}, 400},
        {anna, {"PUT", state, asState, R"({"data": )" + std::string(500'000, '[') + std::string(500'000, ']') + "}"}, 400},
        {anna, {"PUT", state, asState, R"({"date": 2})"}, 422},
        {anna, {"GET", state, {{"Accept", "application/json"}}}, 406},
        {anna, {"POST", state}, 405},
        {anna, {"GET", "/nowhere"}, 404},
        {anna, {"GET", "/files/..%2Fserver.sqlite"}, 404},
        {anna, {"GET", "/client-settings/..%2F..%2Fcontent%2Fsecret"}, 404},
        {nobody, {"POST", "/stand-in/clock", {{"Origin", "https://elsewhere.invalid"}}, R"({"seconds": 1})"}, 403},
        {nobody, {"PUT", "/stand-in/switches/unknown", {}, "1"}, 422},
    };
    for (const auto& [player, request, status] : cases) {
        EXPECT_EQ(Ask(player, request.method, request.target, request.headers, request.body).status, status) << request.target;
    }
    // The refused writes, by Ben as well as by Anna herself, have left the first save as it was.
    EXPECT_EQ(Required(JsonOf(Ask(anna, "GET", state)), "data"), Value(1));
}

TEST_F(StandInServer, ASocialAccountBelongsToThePlayerWhoBroughtItFirst) {
    const Player anna = LogIn(), ben = LogIn();
    const std::string proof = fmt::format(R"("jwt-token": "{}")", IdentityOf("anna@partner"));
    const auto link = [&](const Player& player, const std::string& member) {
        return Ask(player, "PUT", "/players/" + player.id + "/social-link/zendry", SentAs("players.social-link.v2"), "{" + member + "}")
            .status;
    };
    const auto isLinked = [&](const Player& player) {
        return Ask(player, "GET", "/players/" + player.id + "/social-links").body.find(R"("is-linked":true)") != std::string::npos;
    };

    EXPECT_EQ(LogIn(anna, R"(, "social-platform": "zendry", )" + proof).id, anna.id);
    // The proof outweighs the session: Ben's request is answered with Anna's id, since her login
    // brought the account first. The variable ben keeps his own id and token for the calls below.
    EXPECT_EQ(LogIn(ben, R"(, "social-platform": "zendry", )" + proof).id, anna.id);
    EXPECT_EQ(link(ben, proof), 422);
    // Cuts off the closing quote and the token's last two characters, then puts the quote back.
    // The JSON stays whole, but the signature no longer fits, so this is 403 and not the 422 of an
    // account already taken.
    EXPECT_EQ(link(ben, proof.substr(0, proof.size() - 3) + "\""), 403);
    EXPECT_EQ(link(anna, fmt::format(R"("jwt-token": "{}")", IdentityOf("other@partner"))), 422)
        << "the player's first social account must go on leading to his game";
    EXPECT_TRUE(isLinked(anna));

    // Unlinking sets the account free, so the same proof that was refused to Ben above is now
    // accepted from him.
    Ask(anna, "DELETE", "/players/" + anna.id + "/social-link/zendry");
    EXPECT_EQ(link(ben, proof), 200);
    EXPECT_TRUE(isLinked(ben));
    EXPECT_FALSE(isLinked(anna));
}

TEST_F(StandInServer, AProfileIsForAllToSeeUntilItsOwnerDeletesIt) {
    const Player anna = LogIn(), ben = LogIn();
    const std::string path = "/player-profiles/profiles/" + anna.id;
    EXPECT_EQ(Ask(anna, "PUT", path, SentAs("player-profiles.profile.v1"), R"({"data": {"name": "Anna"}})").status, 200);
    EXPECT_EQ(Ask(ben, "DELETE", path).status, 403);
    // Ben may read what he may not delete, and his refused attempt has left the profile in place.
    EXPECT_EQ(WriteJson(Required(JsonOf(Ask(ben, "GET", path)), "data")), R"({"name":"Anna"})");
    EXPECT_EQ(Ask(anna, "DELETE", path).status, 200);
    EXPECT_EQ(Ask(ben, "GET", path).status, 404);
}

TEST_F(StandInServer, AssociatesTwoPlayersOnceAndTakesADevicesToken) {
    const Player anna = LogIn(), ben = LogIn();
    const auto associate = [&](const std::string& other) {
        return Ask(anna, "PUT", "/players/" + anna.id + "/associations", {}, WriteJson(Value(Object{{"associatedPlayerId", other}})))
            .status;
    };
    EXPECT_EQ(associate(ben.id), 200);
    // Refused are a pair that exists already, a player paired with himself and an id that nobody
    // has.
    for (const std::string& other : {ben.id, anna.id, std::string("nobody")}) EXPECT_EQ(associate(other), 422) << other;

    // The secret from the login goes along with the new token; elsewhere a request from Ben with
    // an empty one gets 403.
    const Value device = Object{{"token", "push"}, {"utc-offset", "+02:00"}, {"device-secret", RequiredText(anna.login, "device-secret")}};
    const Answer answer = Ask(anna, "PUT", "/devices/" + RequiredText(anna.login, "device-id"), {}, WriteJson(device));
    EXPECT_EQ(RequiredText(JsonOf(answer), "token"), "push");
}

TEST_F(StandInServer, HasAPageWhereverTheGameLinksToOneOfTheStudio) {
    const std::string host = hosts::k_pages;
    std::set<std::string> paths;
    // Both folders are relative, so the test must be run from the directory that holds them; the
    // iterator throws if one is missing.
    for (const char* const files : {"assets", "stand_in_content"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(files)) {
            if (file.path().extension() != ".json") continue;
            const std::string text = engine::ReadFile(file.path()).value();
            // One file may hold several links, so the search goes on one character after the start
            // of each.
            for (std::size_t link = text.find(host); link != text.npos; link = text.find(host, link + 1)) {
                const std::size_t path = link + host.size();
                // The path runs up to the next quote, semicolon or space: a link followed by a
                // quote gives just /sweepstakes/locations. If none follows, the count is far too
                // large and substr stops at the end of the text.
                paths.insert(text.substr(path, text.find_first_of("\"; ", path) - path));
            }
        }
    }
    paths.erase("/");  // the page that lists the others
    // Proves that the search found something; with an empty set the loop below would pass without
    // asking for a single page.
    EXPECT_THAT(paths, testing::Contains("/sweepstakes/locations"));
    for (const std::string& path : paths) EXPECT_EQ(Ask({}, "GET", path).status, 200) << path;
}

TEST_F(StandInServer, NewTermsWithdrawAConsent) {
    const Player anna = LogIn();
    const std::string path = "/player-summary/" + anna.id + "/consent";
    // The consent is read as text: empty before the player has answered, then true or false.
    const auto given = [&] {
        return MemberOr(Required(JsonOf(Ask(anna, "GET", path)), "required-consents").AsArray().at(0), "consent-given", "");
    };
    EXPECT_EQ(given(), Value(""));
    Ask(anna, "PUT", path + "/zendry-terms-of-service", SentAs("player-summary.consent.v1"),
        R"({"consent-version": "4.0", "consent-timestamp": 5, "consent-given": true})");
    EXPECT_EQ(given(), Value("true"));
    // He agreed to 4.0, so raising the current version to 4.1 is enough to turn his consent to
    // false, without any call from him.
    Ask({}, "PUT", "/stand-in/switches/consent-versions", {}, R"({"zendry-terms-of-service": "4.1"})");
    EXPECT_EQ(given(), Value("false"));
}

TEST_F(StandInServer, ARemovalNeedsThePlayersSecretAndEndsHimAtTheNextConnect) {
    // Written by hand because the fixed removal token below can be read only with this player's
    // secret, and a login would make up a new one.
    server->Db().Run("INSERT INTO players VALUES ('anna', '0123456789abcdef0123456789abcdef')");
    server->Db().Run("INSERT INTO sessions VALUES ('id', 'secret', 'anna')");
    // Holds just the two members of a login that Renew reads; the token comes from the renewal.
    Player anna{Object{{"session-id", "id"}, {"session-secret", "secret"}}, "anna"};
    anna.token = RequiredText(JsonOf(Renew(anna)), "session-token");
    Save(anna, "1");
    // The token was made by "openssl enc -aes-256-cbc" with that secret, from {"playerId":"anna","gameCode":"kq","deviceId":"d"}.
    const std::string body =
        R"({"data": {"externalId": "", "removalToken": "uUoq6ckO9YEPyFTdpdD7CgfPB1IJ+0EEHDU2jPJ2XQbLu4U3OfhCf/efF2mJG8qISMglQbl9+SQPk9EPOOGbeg=="}})";
    const auto remove = [&](const Player& player) {
        return Ask(player, "POST", "/gdpr-service/removal-requests", SentAs("gdpr-service.removal-request.v1"), body);
    };

    // Another player brings the same token, which his own secret can't open, so nothing is
    // accepted.
    EXPECT_EQ(remove(LogIn()).status, 422);
    const Answer accepted = remove(anna);
    EXPECT_EQ(accepted.status, 201);
    // Asking twice gives the very same answer, so a client that missed the first may simply repeat
    // its request.
    EXPECT_EQ(remove(anna).body, accepted.body);
    EXPECT_EQ(Renew(anna, "a guess").status, 401) << "nobody else may bring the removal about";
    // An accepted request deletes nothing yet. The wrong secret before this changed nothing
    // either; only the renewal with the right one removes the state, and its answer is 410.
    EXPECT_TRUE(server->Db().First("SELECT * FROM player_states"));
    EXPECT_EQ(Renew(anna).status, 410);
    EXPECT_EQ(Renew(anna).status, 410) << "the first answer may have been lost";
    EXPECT_FALSE(server->Db().First("SELECT * FROM player_states"));
}

TEST_F(StandInServer, AFaultMeetsSoManyCallsOfItsRouteAndLeavesNoTrace) {
    const Player anna = LogIn();
    Ask({}, "POST", "/stand-in/faults", {}, R"({"path": "/player-state", "method": "PUT", "times": 2, "status": 503})");
    EXPECT_EQ(Save(anna, "1").status, 503);
    // This GET doesn't use up one of the two faults, which are for PUT alone. Its 404 also shows
    // that the save answered with 503 stored nothing.
    EXPECT_EQ(Ask(anna, "GET", "/player-state/" + anna.id).status, 404);
    EXPECT_EQ(Save(anna, "1").status, 503);
    EXPECT_EQ(Save(anna, "1").status, 200);
}

TEST_F(StandInServer, TheCalendarRepeatsAndKeepsAnEndedEventListedForAWhile) {
    server->Content().Put("events/Race/event.json",
                          R"({"kind": "a", "content": {}, "calendar": {"first-day": 2, "days": 3, "every-days": 14}})");
    std::string days;
    std::set<std::string> runs;
    clock.now = engine::DateTime::Utc(2026, 3, 9, 12);  // a Monday
    for (int day = 0; day < 21; ++day, clock.Advance(TimeSpan::Days(1))) {
        const auto listed = EventRun::Listed(*server);
        // A dot means nothing is listed, R a run that goes on, and e one that is over but still
        // listed.
        days += listed.empty() ? '.' : clock.now < listed[0].end ? 'R' : 'e';
        // Looks the run up again by its id, which must lead back to the same run even on the day
        // after its end.
        if (!listed.empty()) runs.insert(EventRun::Find(*server, listed[0].Id()).Id());
    }
    // With first-day 2 and 3 days, the first run takes places 2 to 4, counted from 0. The next
    // begins 14 days later, at place 16, and each stays listed for one more day.
    EXPECT_EQ(days, "..RRRe..........RRRe.");
    EXPECT_EQ(runs.size(), 2);
}

TEST_F(StandInServer, ASlipInAnEventOrASettingIsLoggedAndTakesNothingElseAway) {
    const LogLines log;
    // Nine days in every nine, from day 0, leave no gap, so the event runs whatever the date is.
    const std::string calendar = R"("calendar": {"first-day": 0, "days": 9, "every-days": 9})";
    const Player anna = LogIn();
    // A comma is missing here; the next has a misspelt member, Kites names a picture that isn't
    // there, and the setting ends in a stray comma.
    server->Content().Put("events/Comma/event.json", R"({"kind": "a" "content": {}})");
    server->Content().Put("events/Late/event.json",
                          R"({"kind": "a", "content": {}, "calendar": {"frist-day": 0, "days": 9, "every-days": 9}})");
    server->Content().Put("events/Kites/event.json", R"({"kind": "a", "content": {}, "assets": {"kite": "Kiet.png"}, )" + calendar + "}");
    server->Content().Put("settings/Lives.json", R"({"type": "lives", })");
    const Answer catalogue = Ask(anna, "GET", "/contentengine");
    EXPECT_EQ(catalogue.status, 200);
    // Kites stays in the catalogue despite its missing picture, and only the request for its own
    // content fails.
    EXPECT_THAT(catalogue.body, testing::HasSubstr("events/Kites-"));
    EXPECT_EQ(Ask(anna, "GET", "/events/Kites-0/content").status, 500);
    // Each message must name the file at fault, and for the misspelt member also the one that was
    // expected in its place.
    for (const char* told : {"events/Comma/event.json", "events/Late/event.json: calendar.first-day: this required member is missing",
                             "settings/Lives.json", "there is no file events/Kites/Kiet.png"})
        EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr(told)));
}

}  // namespace
}  // namespace stand_ins
