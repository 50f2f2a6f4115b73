#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::store_item_routes {

namespace {

struct Store {
    const char* id;
    const char* rel;
    const char* mediaType;
    const char* purchase;  // the member that tells one purchase from another
    const char* further;   // another member that the receipt must have
};

constexpr Store k_stores[] = {
    {"apple", "apple-unity-purchases", "store-items.apple-iap-verification.v2", "transaction-id", "receipt-data"},
    {"google", "google-purchases", "store-items.google-iap-verification.v1", "purchase-token", "purchase-token"},
    {"amazon", "amazon-purchases", "store-items.amazon-iap-verification.v1", "receipt-id", "amazon-user-id"},
};

Array StoreItems(const Call& call) {
    return Required(call.GetServer().Content().ReadJson("inventory/store_items.json"), "store-items").AsArray();
}

Value NamedItem(const Call& call) {
    for (const Value& item : StoreItems(call)) {
        if (RequiredText(item, "id") == call.Argument("item")) return item;
    }
    throw Refusal(404, "There is no such store item");
}

Answer ListItems(Call& call) {
    PlayerOf(call);
    return call.Reply("application/quorvel.store-items.store-item-list.v1+json", Object{{"store-items", StoreItems(call)}});
}

Answer GetItem(Call& call) {
    PlayerOf(call);
    Value item = NamedItem(call);
    const std::string url = hosts::k_api + ("/store-items/" + call.Argument("item"));
    Array links;
    for (const Store& store : k_stores) {
        if (Required(item, "iap-app-ids").Find(store.id)) links.push_back(Link(store.rel, url + "/purchases/" + store.id));
    }
    item.Set("links", links);
    return call.Reply(MediaType("store-items.store-item.v1"), item);
}

// Accepts any receipt, but each purchase only once.
Answer Verify(Call& call) {
    const std::string player = PlayerOf(call);
    const auto store = std::ranges::find_if(k_stores, [&](const Store& one) { return one.id == call.Argument("store"); });
    if (store == std::end(k_stores) || !Required(NamedItem(call), "iap-app-ids").Find(store->id)) throw Refusal(404, "It isn't sold there");
    const Value receipt = call.Body(MediaType(store->mediaType));
    RequiredText(receipt, store->further);
    if (call.Db().Run("INSERT OR IGNORE INTO verified_receipts VALUES (?, ?, ?)",
                      {store->id, RequiredText(receipt, store->purchase), player}) == 0) {
        throw Refusal(409, "This receipt has been used");
    }
    return {.status = 204};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS verified_receipts (
        store TEXT, purchase TEXT, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, PRIMARY KEY (store, purchase)))");
    routes.Get("/store-items", ListItems);
    routes.Get("/store-items/{item}", GetItem);
    routes.Put("/store-items/{item}/purchases/{store}", Verify);
});

}  // namespace

}  // namespace stand_ins::store_item_routes
