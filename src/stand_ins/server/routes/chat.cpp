#include "stand_ins/server/clan_members.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::chat_routes {

namespace {

constexpr int k_linesOfHistory = 100;

Row Speaker(const Call& call) {
    return MemberOf(call, call.Query("channel").value_or(""), PlayerOfToken(call, call.Query("token").value_or("")));
}

std::string Admit(Call& call) { return Speaker(call).Text("clan"); }

Value Line(const Row& row) {
    return Object{{"message", row["text"]},
                  {"time_sent", row["sent"]},
                  {"player_id", row["player"]},
                  {"message_type", "message"},
                  {"message_id", row["id"]},
                  {"flagged", false},
                  {"hidden", false}};
}

void Say(const Call& call, const Row& speaker, const std::string& text) {
    const std::string id = call.GetServer().NewId();
    call.Db().Run("INSERT INTO chat_lines VALUES (?, ?, ?, ?, ?)",
                  {id, speaker["clan"], speaker["player"], text, call.Now().ToUnixSeconds()});
    call.GetServer().Push(speaker.Text("clan"), WriteJson(Line(*call.Db().First("SELECT * FROM chat_lines WHERE id = ?", {id}))));
}

Value History(const Call& call, const Value& clan) {
    Array lines;
    for (const Row& row : call.Db().All("SELECT * FROM chat_lines WHERE clan = ? ORDER BY rowid DESC LIMIT ?", {clan, k_linesOfHistory})) {
        lines.insert(lines.begin(), Line(row));
    }
    return lines;
}

void Hear(Call& call, ISocket& from, const std::string& text) {
    const Row speaker = Speaker(call);
    const Value request = engine::ParseJson(text);
    const std::string& command = RequiredText(request, "message");
    if (command == "sendmessage") return Say(call, speaker, RequiredText(Required(request, "data"), "message"));
    if (command == "requesthistory") return from.Send(WriteJson(History(call, speaker["clan"])));
    if (command != "countconnections") throw Refusal(400, "There is no such command");
    const std::string count = std::to_string(call.GetServer().CountSockets(speaker.Text("clan")));
    from.Send(WriteJson(Object{{"message", count}, {"message_type", "connections"}}));
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS chat_lines (
        id TEXT PRIMARY KEY, clan TEXT NOT NULL REFERENCES clans ON DELETE CASCADE,
        player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, text TEXT NOT NULL, sent INTEGER NOT NULL))");
    routes.Socket("/", Admit, Hear);
});

}  // namespace

}  // namespace stand_ins::chat_routes
