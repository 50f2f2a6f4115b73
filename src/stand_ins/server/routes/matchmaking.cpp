/*
 * Keeps the records by which players are found as opponents, and searches them. Register stores
 * one JSON record for a player and group, Update changes its numbers by steps, and Search runs the
 * stored records through the filters of the query. Real players are offered first, the latest
 * registration leading, and invented traders fill what is left up to the size asked for. Register
 * checks the 20 whole numbers of a record, because OpponentOf needs them for each reply.
 */
#include <charconv>
#include <fmt/format.h>
#include <ranges>

#include "stand_ins/server/routes.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

// One record for each player and group. Where a search finds too few, invented traders make up the number.
namespace stand_ins::matchmaking_routes {
namespace {

constexpr int k_intParams = 20;
constexpr struct {
    const char *name, *avatar;
} k_inventedTraders[] = {{"JollyOtter", "Dog"},   {"BraveMagpie", "Owl"}, {"SunnyBadger", "Bear"},
                         {"NimbleHeron", "Frog"}, {"CosyMarten", "Fox"},  {"LuckyPuffin", "Cat"}};
// With these numbers the invented levels run from 1 to 197, as the last index is 49 and 1 + 49 * 4
// = 197.
constexpr int k_levelsBetweenTraders = 4, k_inventedRecords = 50, k_shardsOfTraders = 9;

std::string OpponentType() { return MediaType("matchmaking.opponent.v1"); }

std::string IntParam(int number) { return fmt::format("intParam{:02}", number); }

// The whole text must be a number: an empty text, "12a" and a value beyond 64 bits are refused.
std::int64_t NumberIn(const std::string& text) {
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) throw Refusal(422, text + " is no number");
    return number;
}

std::vector<std::string> Pieces(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    for (const auto piece : std::views::split(text, separator)) pieces.emplace_back(piece.begin(), piece.end());
    return pieces;
}

// A filter is a comparator, a colon and an operand, such as "ge:10", "in:1,5,9" or "between:3:9",
// whose bounds both count. Whole numbers are compared as numbers, anything else as text, where
// "10" comes before "9".
bool Passes(const Value& value, const std::string& filter) {
    const std::size_t colon = filter.find(':');
    if (colon == std::string::npos) throw Refusal(422, filter + " is no filter");
    const std::string comparator = filter.substr(0, colon), operand = filter.substr(colon + 1);
    // Bools take part as "True" and "False"; null and numbers give an empty text here, so
    // "contains" finds nothing in a number unless the operand is empty.
    const std::string text = value.IsText() ? value.AsText() : !value.IsBool() ? "" : value.AsBool() ? "True" : "False";
    const auto against = [&](const std::string& other) {
        return value.IsInteger() ? value.AsInteger() <=> NumberIn(other) : text <=> other;
    };
    if (comparator == "eq") return against(operand) == 0;
    if (comparator == "lt") return against(operand) < 0;
    if (comparator == "le") return against(operand) <= 0;
    if (comparator == "gt") return against(operand) > 0;
    if (comparator == "ge") return against(operand) >= 0;
    if (comparator == "contains") return text.find(operand) != std::string::npos;
    if (comparator == "in") return std::ranges::any_of(Pieces(operand, ','), [&](const std::string& one) { return against(one) == 0; });
    const std::vector<std::string> bounds = Pieces(operand, ':');
    if (comparator != "between" || bounds.size() != 2) throw Refusal(422, filter + " is no filter");
    return against(bounds[0]) >= 0 && against(bounds[1]) <= 0;
}

// Goes through the record's members and not the query, so a parameter that the record lacks
// filters nothing. The group is left out because it is a plain name without a comparator, and
// Search has matched it already.
bool PassesAll(const Call& call, const Value& record) {
    return std::ranges::all_of(record.AsObject(), [&](const Value::Member& member) {
        const auto filter = member.name == "group" ? std::nullopt : call.Query(member.name);
        return !filter || Passes(member.value, *filter);
    });
}

// A missing profile stays null and isn't wrapped in an object.
Value OpponentOf(const Value& record, const Value& profile) {
    Object parameters;
    for (int number = 1; number <= k_intParams; ++number) parameters.push_back({IntParam(number), Required(record, IntParam(number))});
    return Object{{"id", Required(record, "id")},
                  {"playerId", Required(record, "playerId")},
                  {"playerProfile", profile.IsNull() ? profile : Object{{"data", profile}}},
                  {"parameters", parameters}};
}

// Makes the record of an invented trader. Its first number is his level, the others are his shards.
Value InventedRecord(int index) {
    const std::string id = fmt::format("trader-{}", index);
    Value record = Object{{"id", id}, {"playerId", id}, {"strParam01", nullptr}, {"boolParam01", false}};
    // The trader with index 3 gets 1 + 3 * 4 = 13 as intParam01 and 9 as each of the other 19.
    for (int number = 1; number <= k_intParams; ++number)
        record.Set(IntParam(number), number == 1 ? 1 + index * k_levelsBetweenTraders : k_shardsOfTraders);
    return record;
}

Answer Register(Call& call) {
    const std::string player = PlayerOf(call);
    Value record = Required(call.Body(OpponentType()), "data");
    const std::string group = RequiredText(record, "group");
    for (int number = 1; number <= k_intParams; ++number) Required(record, IntParam(number)).AsInteger();
    // Registering again for the same group keeps the id, so the REPLACE below takes the place of
    // the old row instead of adding one. It writes the row afresh at the highest rowid, which
    // brings the record to the front of Search.
    const auto former = call.Db().First("SELECT id FROM opponents WHERE player = ? AND circle = ?", {player, group});
    const std::string id = former ? former->Text("id") : call.GetServer().NewId();
    record.Set("id", id);
    record.Set("playerId", player);
    call.Db().Run("REPLACE INTO opponents VALUES (?, ?, ?, ?)", {id, player, group, record});
    return call.Reply(OpponentType(), Object{{"data", record}});
}

Answer Update(Call& call) {
    PlayerOf(call);
    const auto row = call.Db().First("SELECT record FROM opponents WHERE id = ?", {call.Argument("record")});
    if (!row) throw Refusal(404, "There is no such record");
    Value record = row->Json("record");
    const Value body = call.Body(OpponentType());
    for (const Value& operation : Required(Required(body, "data"), "operations").AsArray()) {
        const std::string &op = RequiredText(operation, "op"), &field = RequiredText(operation, "field");
        if (op != "increment" && op != "decrement") throw Refusal(422, op + " is no operation");
        // Each operation sees the result of the one before. The sum is made as a double and
        // clamped before the cast, so 2147483647 plus 1 stays 2147483647, and 5 minus 0.5 becomes
        // 4. A refusal leaves the loop before anything is stored.
        const double changed = Required(record, field).AsNumber() + (op == "increment" ? 1 : -1) * Required(operation, "value").AsNumber();
        record.Set(field, static_cast<int>(std::clamp<double>(changed, INT32_MIN, INT32_MAX)));
    }
    call.Db().Run("UPDATE opponents SET record = ? WHERE id = ?", {record, call.Argument("record")});
    return call.Reply(OpponentType(), Object{{"data", record}});
}

Answer Search(Call& call) {
    const std::string player = PlayerOf(call);
    const auto group = call.Query("group");
    if (!group) throw Refusal(422, "Which group?");
    // A missing size becomes an empty text, which NumberIn refuses.
    const std::int64_t size = NumberIn(call.Query("size").value_or(""));
    Array found;
    const auto offer = [&](const Value& record, const Value& profile) {
        if (std::ssize(found) < size && PassesAll(call, record)) found.push_back(OpponentOf(record, profile));
    };
    for (const Row& row : call.Db().All("SELECT record, coalesce(data, 'null') AS profile FROM opponents LEFT JOIN profiles USING (player) "
                                        "WHERE circle = ? AND player != ? ORDER BY opponents.rowid DESC",
                                        {*group, player}))
        offer(row.Json("record"), row.Json("profile"));
    const int invented = call.GetServer().Switch("invented-traders").AsBool() ? k_inventedRecords : 0;
    for (int index = 0; index < invented; ++index) {
        // Six names serve 50 records, so they repeat: index 7 is "BraveMagpie" again. The ids stay
        // different.
        const auto& [name, avatar] = k_inventedTraders[index % std::size(k_inventedTraders)];
        offer(InventedRecord(index), Object{{"AvatarName", avatar}, {"PlayerName", name}});
    }
    return call.Reply(MediaType("matchmaking.opponent-results.v1"), Object{{"data", Object{{"opponents", found}}}});
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS opponents (
        id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, circle TEXT NOT NULL, record TEXT NOT NULL))");
    routes.Switch("invented-traders", true, "whether matchmaking offers invented players, who hold every shard, after the real ones");
    routes.Put("/multiplayer/matchmaking/opponents/me", Register);
    routes.Patch("/multiplayer/matchmaking/opponents/{record}", Update);
    routes.Get("/multiplayer/matchmaking/opponents", Search);
});

}  // namespace
}  // namespace stand_ins::matchmaking_routes
