/*
 * Lets players send gifts to each other, list the ones waiting for them and collect them. A row in
 * the gifts table is a gift not yet collected: sending inserts one row for each known recipient,
 * listing reads the rows of the asking player, and collecting deletes the row. That is why the
 * replies can state "collected" as false without looking.
 */
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::gift_routes {

namespace {

std::string GiftUrl(const std::string& id) { return hosts::k_api + ("/gifts/assignment/" + id); }

Answer ListGifts(Call& call) {
    Array assigned;
    // The left join keeps gifts whose sender has no profile, and coalesce turns the missing
    // profile into the JSON text null, so that it can still be parsed. Row order puts the oldest
    // gift first.
    for (const Row& gift : call.Db().All(
             "SELECT gifts.*, coalesce(profiles.data, 'null') AS profile FROM gifts LEFT JOIN profiles ON profiles.player = sender "
             "WHERE recipient = ? ORDER BY gifts.rowid",
             {PlayerOf(call)})) {
        const Object profile{{"player_id", gift["sender"]}, {"clan_id", nullptr}, {"clan_name", nullptr}, {"data", gift.Json("profile")}};
        assigned.push_back(Object{{"id", gift["id"]},
                                  {"collected", false},
                                  {"sender", Object{{"id", gift["sender"]}, {"profile", profile}}},
                                  {"gift_data", gift.Json("payload")},
                                  {"links", Array{Link("self", GiftUrl(gift.Text("id")))}}});
    }
    return call.Reply(MediaType("gifts.assigned-list.v3"), Object{{"assigned", assigned}});
}

Answer SendGifts(Call& call) {
    const std::string sender = PlayerOf(call);
    const std::string type = MediaType("gifts.assigned-list.v2");
    const Value body = call.Body(type);
    RequiredText(body, "platform");
    Array notFound, gifts;
    for (const Value& recipient : Required(body, "recipients").AsArray()) {
        // An unknown recipient is reported back and doesn't stop the others; a recipient named
        // twice gets two gifts, each with its own id.
        if (!call.Db().First("SELECT id FROM players WHERE id = ?", {recipient.AsText()})) {
            notFound.push_back(recipient);
            continue;
        }
        const std::string id = call.GetServer().NewId();
        call.Db().Run("INSERT INTO gifts VALUES (?, ?, ?, ?)", {id, sender, recipient, WriteJson(Required(body, "payload"))});
        gifts.push_back(Object{{"id", id}, {"player-id", recipient}, {"collected", false}, {"links", Object{{"self", GiftUrl(id)}}}});
    }
    return call.Reply(type, Object{{"not-found", notFound}, {"gifts", gifts}}, 201);
}

Answer CollectGift(Call& call) {
    // The recipient is part of the condition, so a gift for someone else gets the same 404 as a
    // missing one, and so does a second attempt to collect.
    if (call.Db().Run("DELETE FROM gifts WHERE id = ? AND recipient = ?", {call.Argument("gift"), PlayerOf(call)}) == 0) {
        throw Refusal(404, "No such gift waits for this player");
    }
    return {.status = 204};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS gifts (
        id TEXT PRIMARY KEY, sender TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
        recipient TEXT NOT NULL REFERENCES players ON DELETE CASCADE, payload TEXT NOT NULL))");
    routes.Get("/gifts/assignments", ListGifts);
    routes.Post("/gifts/assignments", SendGifts);
    routes.Delete("/gifts/assignment/{gift}", CollectGift);
});

}  // namespace

}  // namespace stand_ins::gift_routes
