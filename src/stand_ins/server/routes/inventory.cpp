/*
 * Keeps each player's items as one JSON list with a version number, and checks changes against the
 * definitions in the content. Both ways to change items, the player's own patch and the tester's
 * steering, end in Change, which raises the version by one and stores the whole list. A player
 * without a row counts as having version 0 and no items, so the row appears with the first change.
 */
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::inventory_routes {

namespace {

struct Inventory {
    std::int64_t version = 0;
    Array items;
};

Array Definitions(const Call& call) {
    return Required(call.GetServer().Content().ReadJson("inventory/definitions.json"), "items").AsArray();
}

// The player's inventory, which is empty for a new player.
Inventory InventoryOf(const Call& call, const std::string& player) {
    const auto row = call.Db().First("SELECT * FROM inventories WHERE player = ?", {player});
    return row ? Inventory{row->Integer("version"), row->Json("items").AsArray()} : Inventory{};
}

Answer Show(const Call& call, const Inventory& inventory) {
    return call.Reply(MediaType("inventory.v1"), Object{{"version", inventory.version}, {"items", inventory.items}});
}

// Serves both the definitions and the held items, as both name an item by "item-id". Returns the
// end of the list if there is no such item.
Array::iterator FindItem(Array& items, const std::string& id) {
    return std::ranges::find_if(items, [&](const Value& item) { return RequiredText(item, "item-id") == id; });
}

// Changes the quantities of the named items; all others stay.
Answer Change(const Call& call, const std::string& player, const Value& changed) {
    // Works on copies and writes once after the loop, so a refusal halfway leaves the stored
    // inventory untouched.
    Inventory inventory = InventoryOf(call, player);
    Array definitions = Definitions(call);
    for (const Value& item : changed.AsArray()) {
        const std::string& id = RequiredText(item, "item-id");
        if (FindItem(definitions, id) == definitions.end()) throw Refusal(422, "There is no item " + id);
        if (!Required(item, "quantity").IsInteger()) throw Refusal(422, "A quantity is a whole number");
        // A held item is replaced as a whole, with all its members, and a new one is appended. If
        // the list names an item twice, the last one wins.
        const auto held = FindItem(inventory.items, id);
        (held == inventory.items.end() ? inventory.items.emplace_back() : *held) = item;
    }
    ++inventory.version;
    call.Db().Run("REPLACE INTO inventories VALUES (?, ?, ?)", {player, inventory.version, inventory.items});
    return Show(call, inventory);
}

Answer GetDefinitions(Call& call) {
    PlayerOf(call);
    const std::string base = hosts::k_api + std::string("/inventory");
    const Array links{Link("items", base + "/items"), Link("version", base + "/version")};
    return call.Reply(MediaType("inventory.definitions.v1"), Object{{"items", Definitions(call)}, {"links", links}});
}

Answer GetItems(Call& call) { return Show(call, InventoryOf(call, PlayerOf(call))); }

Answer GetVersion(Call& call) {
    return call.Reply(MediaType("inventory.version.v1"), Object{{"version", InventoryOf(call, PlayerOf(call)).version}});
}

Answer PatchItems(Call& call) {
    const std::string player = PlayerOf(call);
    const Value body = call.Body();
    // The client names the version that its change will create: with version 4 stored it must send
    // 5. If another change came first, 5 is already stored, 6 is expected, and the late patch gets
    // 409 instead of overwriting.
    if (Required(body, "version").AsInteger() != InventoryOf(call, player).version + 1) throw Refusal(409, "This is not the next version");
    return Change(call, player, Required(body, "items"));
}

// A tester changes quantities as a second device would: {"Money": 500}.
Answer SteerItems(Call& call) {
    call.RefuseWebPages();
    const std::string& player = call.Argument("player");
    if (!call.Db().First("SELECT id FROM players WHERE id = ?", {player})) throw Refusal(404, "There is no such player");
    // No version is asked for here. Change still raises it, so a game that hasn't seen this change
    // gets 409 for its next patch.
    const Value quantities = call.Body();
    Array items;
    for (const auto& [id, quantity] : quantities.AsObject()) items.push_back(Object{{"item-id", id}, {"quantity", quantity}});
    return Change(call, player, items);
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS inventories (
        player TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, version INTEGER NOT NULL, items TEXT NOT NULL))");
    routes.Get("/inventory/definitions", GetDefinitions);
    routes.Get("/inventory/items", GetItems);
    routes.Patch("/inventory/items", PatchItems);
    routes.Get("/inventory/version", GetVersion);
    routes.Post("/stand-in/inventory/{player}", SteerItems);
});

}  // namespace

}  // namespace stand_ins::inventory_routes
