/*
 * Handles a player's part in a sweepstakes event: entering, approving documents, getting entries
 * free or by purchase, and redeeming complete collections. Most handlers build a Participant from
 * the call, check the period and the approvals, then read or change the holdings. These are
 * counters by name, and they hold more than entries and stickers: approvals, redemptions and the
 * tallies for the limits are kept there as well. Enter hands over to the play service with a token
 * that names the event.
 */
#include <fmt/core.h>

#include "stand_ins/server/hosts.h"
#include "stand_ins/server/partner.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/signed_tokens.h"

namespace stand_ins::partner_event_routes {

namespace {

using partner::Holdings;
using partner::Refused;
using partner::Reply;
using partner::Sweepstakes;

constexpr const char* k_json = "application/json";
constexpr int k_playTokenSeconds = 2 * 3600;

// A call by a player about the event in its path.
struct Participant {
    explicit Participant(const Call& call)
        : account(partner::AccountOf(call)), event(Sweepstakes::Find(call, call.Argument("event"))), holdings(call, account, event.id) {}

    // The order counts: holdings is built from account and event, so it has to be declared after
    // them.
    const std::string account;
    const Sweepstakes event;
    Holdings holdings;
};

// The day of the event in which entries count against a limit.
struct Window {
    // Finds the window by whole lengths since the event's start. With 24 hours and 47 hours gone,
    // 47 / 24 * 24 = 24 in whole numbers: the window began 24 hours after the start and ends at
    // 48. So windows turn at the event's hour of starting, not at midnight. The rules'
    // window-hours must be above 0, as it is a divisor.
    Window(const Call& call, const Sweepstakes& event) {
        const engine::TimeSpan length = engine::TimeSpan::Hours(event.Amount("window-hours"));
        start = event.start + engine::TimeSpan{(call.Now() - event.start).ticks / length.ticks * length.ticks};
        end = start + length;
    }

    // Names the counter for one kind of entries in this window. The start is part of the name, so
    // a new window counts under a new name and nothing has to be reset.
    std::string Tally(const char* what) const { return fmt::format("{} since {}", what, start.ToText()); }
    Value Json() const { return Object{{"startedAt", start.ToText()}, {"endsAt", end.ToText()}}; }

    engine::DateTime start, end;
};

// Works on a copy of the rules' list and gives both links of a document the same page.
Array Documents(const Sweepstakes& event) {
    Array documents = Required(event.rules, "documents").AsArray();
    for (Value& document : documents) {
        const std::string page = fmt::format("{}/sweepstakes/{}", hosts::k_pages, RequiredText(document, "documentId"));
        document.Set("documentUrl", page);
        document.Set("summaryUrl", page);
    }
    return documents;
}

// Approvals are written and looked up under this name, so both sides have to build it here.
std::string ApprovalOf(const Value& documentId) { return "approved " + documentId.AsText(); }

// A count above 0 is enough, so approving a document twice does no harm. An event without
// documents counts as approved.
bool HasApprovedAll(const Participant& player) {
    return std::ranges::all_of(Documents(player.event),
                               [&](const Value& document) { return player.holdings.Of(ApprovalOf(Required(document, "documentId"))) > 0; });
}

// Takes one of each sticker: five of one kind don't make up for another that is missing.
bool IsComplete(const Value& collection, const Holdings& holdings) {
    return std::ranges::all_of(Required(collection, "categoryItemsIds").AsArray(),
                               [&](const Value& sticker) { return holdings.Of(sticker.AsText()) > 0; });
}

// Needs no player, unlike the other event calls: the event comes from the path, and the call
// itself tells where the player is. The event has three ends, for getting entries, for playing and
// for redeeming, and they go out under separate names.
Answer GetInfo(Call& call) {
    partner::RequireBuildHeaders(call);
    const Sweepstakes event = Sweepstakes::Find(call, call.Argument("event"));
    if (!event.IsOpenWherePlayerIs(call)) throw Refused(403, "ENTRY_GEO_BLOCKED");
    return Reply(call, Object{{"eventId", event.id},
                              {"eventName", Required(event.rules, "name")},
                              {"startTime", event.start.ToText()},
                              {"endTime", event.entriesEnd.ToText()},
                              {"tokenLiveEndTime", event.playEnd.ToText()},
                              {"redeemRewardEndTime", event.redeemEnd.ToText()},
                              {"preEventVisibilityDuration", Required(event.rules, "preEventVisibilityDuration")},
                              {"promotionalBundles", Required(event.rules, "promotionalBundles")},
                              {"prizePool", Required(event.rules, "prizePool")},
                              {"requiredDocuments", Documents(event)},
                              {"collectionsConfigurations", Required(event.rules, "collections")}});
}

Array CollectionsOf(const Participant& player) {
    Array collections;
    for (const Value& collection : Required(player.event.rules, "collections").AsArray()) {
        Array items;
        for (const Value& sticker : Required(collection, "categoryItemsIds").AsArray()) {
            items.push_back(
                Object{{"categoryItemId", sticker}, {"categoryItemType", sticker}, {"amount", player.holdings.Of(sticker.AsText())}});
        }
        collections.push_back(Object{{"name", Required(collection, "name")},
                                     {"categoryItems", items},
                                     {"reward", Required(collection, "reward")},
                                     {"isRedeemable", IsComplete(collection, player.holdings)}});
    }
    return collections;
}

Answer Enter(Call& call) {
    const Participant player(call);
    const Sweepstakes& event = player.event;
    // Open until redeemEnd and not entriesEnd, so that a player can still come in to play and
    // redeem when no more entries are given.
    event.RequireOpenUntil(call, event.redeemEnd);
    // The refusal carries the documents, so the game can show them and call ApproveDocuments
    // before it tries again.
    if (!HasApprovedAll(player)) return Answer::Json(Object{{"documents", Documents(event)}}, k_json, 412);

    // The play service has no event in its paths: Table in partner_cards.cpp reads it from this
    // claim. The token ends 7200 seconds from now.
    const Value play = Object{{"event", event.id}, {"exp", call.Now().ToUnixSeconds() + k_playTokenSeconds}};
    const Object game{{"url", fmt::format("{}/scratch", hosts::k_partnerApi)},
                      {"token", partner::IssueToken(call, player.account, "play", play)}};
    // The game has to send this gameInstanceId with its calls to the play service, which compares
    // it with the token's account and event.
    const Object details{{"gameInstanceId", event.GameInstanceOf(player.account)},
                         {"eventId", event.id},
                         {"eventName", Required(event.rules, "name")},
                         {"startTime", event.start.ToText()},
                         {"endTime", event.entriesEnd.ToText()},
                         {"entryFeeAmount", event.Amount("entry-fee")},
                         {"entryFeeTokenType", Holdings::k_entries}};
    return Reply(call, Object{{"balanceAmount", player.holdings.Of(Holdings::k_entries)},
                              {"balanceTokenType", Holdings::k_entries},
                              {"eventDetails", details},
                              {"collections", CollectionsOf(player)},
                              {"game", game},
                              {"notifications", Array{}}});
}

Answer ApproveDocuments(Call& call) {
    Participant player(call);
    player.event.RequireOpenUntil(call, player.event.redeemEnd);
    const Value request = call.Body(k_json);
    for (const Value& id : Required(request, "documents").AsArray()) {
        // An id that the event doesn't list is refused, so approvals are counted just for
        // documents that HasApprovedAll may ask for.
        const auto isIt = [&](const Value& document) { return Required(document, "documentId") == id; };
        if (std::ranges::none_of(Documents(player.event), isIt)) throw Refused(422, "DOCUMENTS_NOT_MARKED_AS_REQUIRED");
        player.holdings.Add(ApprovalOf(id), 1);
    }
    return Reply(call, Object{{"status", "DOCUMENTS_APPROVED"}});
}

// Answers both the question and the claim. After a claim the total is read again, so it includes
// what was just given.
Answer FreeEntriesOf(const Call& call, const Participant& player) {
    const Window window(call, player.event);
    return Reply(call, Object{{"eventId", player.event.id},
                              {"tokenType", Holdings::k_entries},
                              {"grants", player.event.Amount("free-entries")},
                              {"grantedTotal", player.holdings.Of(window.Tally("free"))},
                              {"limit", player.event.Amount("free-limit")},
                              {"tumblingWindow", window.Json()}});
}

Answer GetFreeEntries(Call& call) {
    const Participant player(call);
    player.event.RequireOpenUntil(call, player.event.entriesEnd);
    return FreeEntriesOf(call, player);
}

Answer ClaimFreeEntries(Call& call) {
    Participant player(call);
    player.event.RequireOpenUntil(call, player.event.entriesEnd);
    if (RequiredText(call.Body(k_json), "entryMethod").empty()) throw Refused(422, "VALIDATION_ERROR");
    if (!HasApprovedAll(player)) throw Refused(412, "ENTRY_LEGAL_DOCUMENTED_NOT_APPROVED");
    const std::string tally = Window(call, player.event).Tally("free");
    const std::int64_t amount = player.event.Amount("free-entries");
    // A claim is given whole or not at all. With 10 entries a claim and a limit of 25, a player at
    // 10 gets to 20, and the next claim is refused, as 30 is above 25. Reaching the limit exactly
    // is allowed.
    if (player.holdings.Of(tally) + amount > player.event.Amount("free-limit")) throw Refused(422, "AMOE_LIMIT_EXCEEDED");
    // The tally and the balance are separate counters: playing lowers the balance, but the tally
    // stays, so spent entries don't make room for more free ones.
    player.holdings.Add(tally, amount);
    player.holdings.Add(Holdings::k_entries, amount);
    return FreeEntriesOf(call, player);
}

// Tells the game what may still be bought in this window, and whether the player's id in the game
// is linked to the account that calls. The link has to match both; without an id the call is
// refused.
Answer GetRestrictions(Call& call) {
    const Participant player(call);
    player.event.RequireOpenUntil(call, player.event.entriesEnd);
    const std::string external = call.Query("externalPlayerId").value_or("");
    if (external.empty()) throw Refused(400, "VALIDATION_ERROR");
    const auto link = call.Db().First("SELECT player FROM social_links WHERE player = ? AND account = ?", {external, player.account});
    const Window window(call, player.event);
    return Reply(call, Object{{"eventId", player.event.id},
                              {"tokenType", Holdings::k_entries},
                              {"grantedTotal", player.holdings.Of(window.Tally("bought"))},
                              {"limit", player.event.Amount("purchase-limit")},
                              {"hasAccountLinked", link.has_value()},
                              {"tumblingWindow", window.Json()}});
}

// An order counts once, however often it is sent.
Answer ApprovePurchase(const Call& call, const std::string& order, const Value& product) {
    Participant player(call);
    const Answer approved = Reply(call, Object{{"status", "APPROVED"}});
    // Comes before the checks of time and documents, so an order that has counted is approved
    // again even after entriesEnd, and nothing is added. The same order from another account is
    // refused.
    if (const auto known = call.Db().First("SELECT account FROM partner_orders WHERE id = ?", {order})) {
        if (known->Text("account") != player.account) throw Refused(422, "PURCHASE_INVALID_PURCHASE");
        return approved;
    }
    player.event.RequireOpenUntil(call, player.event.entriesEnd);
    if (!HasApprovedAll(player)) throw Refused(412, "ENTRY_LEGAL_DOCUMENTED_NOT_APPROVED");
    const Array& bundles = Required(player.event.rules, "promotionalBundles").AsArray();
    const auto bundle = std::ranges::find(bundles, product, [](const Value& each) { return Required(each, "bundleId"); });
    if (bundle == bundles.end()) throw Refused(422, "PURCHASE_BUNDLE_IS_NOT_A_PROMOTIONAL_BUNDLE");

    const std::string tally = Window(call, player.event).Tally("bought");
    // Each grant of the bundle goes to the player and to the tally, whatever its type: a bundle
    // with grants of 20 and 5 counts as 25 against the limit.
    for (const Value& grant : Required(*bundle, "grants").AsArray()) {
        player.holdings.Add(tally, Required(grant, "amount").AsInteger());
        player.holdings.Add(RequiredText(grant, "type"), Required(grant, "amount").AsInteger());
    }
    // The tally has this bundle in it by now, so a purchase that reaches the limit exactly passes:
    // 75 + 25 with a limit of 100.
    if (player.holdings.Of(tally) > player.event.Amount("purchase-limit")) throw Refused(422, "PURCHASE_LIMITS_EXCEEDED");
    // This row is what makes a repeat of the order known above.
    call.Db().Run("INSERT INTO partner_orders VALUES (?, ?)", {order, player.account});
    return approved;
}

// The purchase token serves as the order's id. It is stored in the same table as the transaction
// ids of iOS.
Answer ApproveAndroidPurchase(Call& call) {
    const Value purchase = call.Body(k_json);
    if (RequiredText(purchase, "packageName").empty()) throw Refused(422, "PURCHASE_INVALID_PURCHASE");
    return ApprovePurchase(call, RequiredText(purchase, "purchaseToken"), Required(purchase, "productId"));
}

// The order and the product are read from the signed transaction, not from the body around it.
Answer ApproveIosPurchase(Call& call) {
    const auto transaction = ReadSignedToken(call.GetServer(), RequiredText(call.Body(k_json), "jwsTransaction"));
    if (!transaction) throw Refused(422, "PURCHASE_CAN_NOT_BE_VERIFIED");
    return ApprovePurchase(call, RequiredText(*transaction, "transactionId"), Required(*transaction, "productId"));
}

// Null until the player has set an address. The account must have a row, or value() throws.
Value EmailOf(const Call& call, const std::string& account) {
    return call.Db().First("SELECT email FROM partner_accounts WHERE account = ?", {account}).value()["email"];
}

Answer Redeem(Call& call) {
    Participant player(call);
    // RequireOpenUntil is given the same end. Checking it here first gives a late player the code
    // for a missed redemption.
    if (call.Now() >= player.event.redeemEnd) throw Refused(422, "OUTSIDE_REDEMPTION_PERIOD");
    player.event.RequireOpenUntil(call, player.event.redeemEnd);
    const Array& collections = Required(player.event.rules, "collections").AsArray();
    const auto collection = std::ranges::find(collections, call.Argument("reward"),
                                              [](const Value& each) { return RequiredText(Required(each, "reward"), "id"); });
    if (collection == collections.end()) throw Refused(422, "UNKNOWN_REWARD_ID");
    if (!IsComplete(*collection, player.holdings)) throw Refused(422, "INSUFFICIENT_AMOUNT");
    // Asked for before any sticker is taken, so a player without an address keeps the collection
    // and can redeem it after SetEmail.
    const Value email = EmailOf(call, player.account);
    if (email.IsNull()) throw Refused(422, "MISSING_PLAYER_EMAIL");

    // Takes one of each, so spare stickers stay: from 2 and 1 the player keeps 1 and 0, and can
    // redeem again once the second is found.
    for (const Value& sticker : Required(*collection, "categoryItemsIds").AsArray()) player.holdings.Add(sticker.AsText(), -1);
    player.holdings.Add("redeemed " + call.Argument("reward"), 1);
    return Reply(call, Object{{"email", email}});
}

Answer SetEmail(Call& call) {
    const std::string account = partner::AccountOf(call);
    const std::string email = RequiredText(call.Body(k_json), "email");
    const std::size_t at = email.find('@');
    if (at == 0 || at == email.npos || email.find('.', at) == email.npos) throw Refused(422, "INVALID_EMAIL");
    // An address can be set once. A later call is refused even if it sends the same one.
    if (!EmailOf(call, account).IsNull()) throw Refused(409, "PLAYER_ALREADY_HAS_EMAIL");

    bool isInUse = call.Db().First("SELECT account FROM partner_accounts WHERE email = ?", {email}).has_value();
    const Value accounts = call.GetServer().Content().ReadJson("partner/accounts.json");
    // The accounts in the content have addresses that may not be in the database, so both are
    // searched. The player's own entry is skipped: he may take the address listed for him.
    for (const auto& [other, person] : accounts.AsObject()) isInUse |= other != account && RequiredText(person, "email") == email;
    if (isInUse) throw Refused(409, "EMAIL_IN_USE");
    call.Db().Run("UPDATE partner_accounts SET email = ? WHERE account = ?", {email, account});
    return Reply(call, Object{{"email", email}});
}

Answer GetDocument(Call&) {
    return Answer::Page("<h1>A demonstration</h1><p>These sweepstakes are not real: no purchase is made and no prize is sent.</p>");
}

// Adds to what an account holds in the event, for testers: {"SE": 500, "red_1_x1": 1}
Answer GiveHoldings(Call& call) {
    call.RefuseWebPages();
    // Makes the account's row if there is none, with no address, so testers can give holdings
    // before the player's first call. An existing row keeps its address.
    call.Db().Run("INSERT OR IGNORE INTO partner_accounts VALUES (?, NULL)", {call.Argument("account")});
    Holdings holdings(call, call.Argument("account"), Sweepstakes::Find(call, call.Argument("event")).id);
    const Value amounts = call.Body();
    // Amounts are added, not set: 500 sent twice gives 1000, and a negative amount takes away.
    for (const auto& [item, amount] : amounts.AsObject()) holdings.Add(item, amount.AsInteger());
    return {.status = 204};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(
        "CREATE TABLE IF NOT EXISTS partner_orders (id TEXT PRIMARY KEY, account TEXT REFERENCES partner_accounts ON DELETE CASCADE)");
    routes.Get("/orchestrator/v1/events/{event}", GetInfo);
    routes.Get("/orchestrator/v1/events/{event}/enter", Enter);
    routes.Post("/legal/v2/events/{event}/documents/approval", ApproveDocuments);
    routes.Get("/amoe/v2/{event}", GetFreeEntries);
    routes.Post("/amoe/v2/{event}", ClaimFreeEntries);
    routes.Get("/purchases/v2/events/{event}/restrictions", GetRestrictions);
    routes.Post("/purchases/v2/events/{event}/android/approval", ApproveAndroidPurchase);
    routes.Post("/purchases/v2/events/{event}/ios/approval", ApproveIosPurchase);
    routes.Post("/redemptions/v1/events/{event}/rewards/{reward}/redeem", Redeem);
    routes.Put("/redemptions/v1/players/me/email", SetEmail);
    routes.Get("/sweepstakes/{document}", GetDocument);
    routes.Post("/stand-in/sweepstakes/{event}/{account}", GiveHoldings);
});

}  // namespace

}  // namespace stand_ins::partner_event_routes
