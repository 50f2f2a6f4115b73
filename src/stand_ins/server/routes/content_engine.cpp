/*
 * Serves the catalogue of live content and what its links lead to: event runs, settings and
 * packages. A client starts at GetCatalog, whose links carry a run's id or an item's name; the
 * other handlers take these from the path, and EventRun::Find turns the id back into a run. What
 * they send is built from the server's content files, and the database is written only when
 * EndEvent records how a player finished a run. Each handler calls PlayerOf before anything else,
 * though only EndEvent uses its result.
 */
#include <fmt/core.h>

#include "stand_ins/server/calendar.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::content_engine_routes {

namespace {

// Holds the labels that events and items share; ReplyWithEvent and ReplyWithItem add their own to
// the result.
Value Labels(const std::string& name, const Value& experimentLabel) {
    return Object{{"experimentId", "none"}, {"packageId", name}, {"segmentId", "everyone"}, {"experimentLabel", experimentLabel}};
}

// The paths must match the routes at the end of the file. The "player-data" link serves both
// GetPlayerData and EndEvent, which differ only in the HTTP method.
Value EventReference(const EventRun& run) {
    const std::string self = fmt::format("{}/events/{}", hosts::k_api, run.Id());
    return Object{{"content-analytics-id", run.Id()},
                  {"start-at", run.start.ToText()},
                  {"end-at", run.end.ToText()},
                  {"links", Array{Link("self", self), Link("content", self + "/content"), Link("player-data", self + "/player-data")}}};
}

// Items have no dates of their own as runs do, so they get a fixed window of a hundred years. The
// folder becomes part of the path, so a new folder in GetCatalog needs a route under /ota as well.
Value ItemReference(const char* folder, const std::string& name) {
    const std::string self = fmt::format("{}/ota/{}/{}", hosts::k_api, folder, name);
    return Object{{"start-at", "2024-01-01T00:00:00Z"},
                  {"end-at", "2124-01-01T00:00:00Z"},
                  {"links", Array{Link("self", self), Link("content", self + "/content")}}};
}

// Whether the studio's file is part of the catalogue. Settings can be bound to the calendar of events or to a switch, so that they
// don't surprise a test that hasn't asked for them.
bool IsOffered(Server& server, const std::string& item) {
    if (!item.starts_with("settings/")) return true;
    const Value setting = server.Content().ReadJson(item);
    const Value* switchName = setting.Find("with-switch");
    // The mere presence of "with-calendar" binds the setting, even if its value is false. With
    // both keys, both conditions must hold. A setting with "with-switch" set to "debug-menu", for
    // example, stays out until that switch is on.
    return (server.RunsCalendar() || !setting.Find("with-calendar")) && (!switchName || server.Switch(switchName->AsText()).AsBool());
}

Answer GetCatalog(Call& call) {
    PlayerOf(call);
    Array events, items;
    for (const EventRun& run : EventRun::Listed(call.GetServer())) events.push_back(EventReference(run));
    for (const char* folder : {"settings", "packages"}) {
        for (const std::string& name : call.GetServer().Content().List(folder)) {
            engine::Guarded("The catalogue", [&] {
                if (IsOffered(call.GetServer(), std::string(folder) + "/" + name)) items.push_back(ItemReference(folder, name));
            });
        }
    }
    const Value liveOps = Object{{"game-events", events}, {"ota", items}, {"announcements", Array{}}, {"shops", Array{}}};
    return call.Reply(MediaType("content.v3"), Object{{"live-ops", liveOps}});
}

Array AssetsOf(const Call& call, const EventRun& run) {
    Array assets;
    for (const auto& [rel, path] : run.file.assets) {
        ContentFiles& content = call.GetServer().Content();
        const std::string source = "events/" + run.name + "/" + path;
        // Asset paths are relative to the event's own folder. Checking before publishing lets the
        // error name the file that the event asks for.
        if (!content.Find(source)) throw engine::DataError("assets", "there is no file " + source);
        const PublishedFile file = content.Publish(source);
        // The type is the text after the last dot, so "banner.png" gives "png". For a name without
        // a dot, rfind returns npos, adding 1 wraps it to 0, and the whole name becomes the type.
        assets.push_back(Object{{"href", file.link}, {"type", file.name.substr(file.name.rfind('.') + 1)}, {"rel", rel}});
    }
    return assets;
}

// The server's tables are named like the client's, such as mtf_pt_BR.json, where HTTP says "pt-BR".
Value ReadTexts(const ContentFiles& content, const std::string& language) {
    for (const std::string& table : content.List("texts")) {
        std::string name = table;
        std::ranges::replace(name, '_', '-');
        // For "pt-BR", mtf_pt_BR.json becomes mtf-pt-BR.json and matches. The comparison is exact,
        // so a bare "pt" or a header with several languages finds no table, and the empty object
        // leaves the English texts standing. The file is read under its unchanged name.
        if (name == "mtf-" + language + ".json") return content.ReadJson("texts/" + table);
    }
    return Object{};
}

// The event's texts in the language that the client asks for, and in English where that language lacks them.
Array TextsOf(const Call& call, const EventRun& run) {
    const std::string prefix = run.name + ".";
    // Later layers overwrite earlier ones: first the texts in the event's own file, then English,
    // then the client's language. The order of the loop is what makes English the fallback.
    Value texts = run.file.localeText.IsNull() ? Object{} : run.file.localeText;
    for (const std::string& language : {std::string("en"), call.Header("Accept-Language").value_or("en")}) {
        const Value table = ReadTexts(call.GetServer().Content(), language);
        for (const auto& [key, text] : table.AsObject()) {
            // The dot in the prefix keeps an event called "race" from taking the texts of "race2".
            // The key "race.title" is sent as "title".
            if (key.starts_with(prefix)) texts.Set(key.substr(prefix.size()), text);
        }
    }
    Array entries;
    for (const auto& [rel, text] : texts.AsObject()) entries.push_back(Object{{"text", text}, {"rel", rel}});
    return entries;
}

std::string WithRun(std::string text, const EventRun& run) {
    constexpr std::string_view k_mark = "{run}";
    // Each search starts again at the beginning, so the loop ends only because a run's id doesn't
    // contain the mark itself.
    for (std::size_t place; (place = text.find(k_mark)) != std::string::npos;) text.replace(place, k_mark.size(), run.Id());
    return text;
}

Answer ReplyWithEvent(const Call& call, const EventRun& run) {
    Value labels = Labels(run.name, run.file.experimentLabel);
    labels.Set("iteration", run.iteration);
    labels.Set("eventName", run.name);
    labels.Set("packageInstanceUuid", run.Id());

    Value answer = Object{{"content", run.file.content},
                          {"assets", AssetsOf(call, run)},
                          {"locale-text", TextsOf(call, run)},
                          {"content-analytics-id", labels},
                          {"links", Array{}}};
    // The payload is turned into text and parsed again, so that the mark is replaced at any depth,
    // in keys as well as values. The id is put in unescaped and must not hold characters that JSON
    // escapes, such as quotes.
    if (!run.file.customPayload.IsNull()) answer.Set("custom-payload", engine::ParseJson(WithRun(WriteJson(run.file.customPayload), run)));
    // The media type tells the kind of the event. A client that doesn't know this kind gets a general type.
    const std::string kind = MediaType("events." + run.file.kind);
    return call.Reply(call.Accepts(kind) ? kind : MediaType("events.content-analytics-id.v2"), answer);
}

Answer GetEventContent(Call& call) {
    PlayerOf(call);
    const EventRun run = EventRun::Find(call.GetServer(), call.Argument("event"));
    return ReadOwn("events/" + run.name + "/event.json", [&] { return ReplyWithEvent(call, run); });
}

// The reply depends on the run alone, so it is the same for each player who asks about that run.
Answer GetPlayerData(Call& call) {
    PlayerOf(call);
    const EventRun run = EventRun::Find(call.GetServer(), call.Argument("event"));
    Array links;
    for (const auto& [rel, path] : run.file.playerLinks) links.push_back(Link(rel, hosts::k_api + run.WithId(path)));
    return call.Reply(MediaType("events.instances.player-data.v2"),
                      Object{{"collectableItemId", run.CollectableItemId()}, {"links", links}});
}

Answer EndEvent(Call& call) {
    const std::string player = PlayerOf(call);
    const EventRun run = EventRun::Find(call.GetServer(), call.Argument("event"));
    const Value body = call.Body(MediaType("event.completion.results.v1"));
    // The parsed time serves only as a check; the table keeps the text as the client wrote it.
    if (!engine::DateTime::Parse(RequiredText(body, "terminatedAt"))) throw Refusal(422, "\"terminatedAt\" is no time");
    // One row is kept for each player and run, so a second report replaces the first.
    call.Db().Run("REPLACE INTO event_ends VALUES (?, ?, ?, ?)",
                  {player, run.Id(), RequiredText(body, "terminatedAt"), Required(body, "hasCompletedEvent").AsBool()});
    return Answer::Json(Object{{"links", Array{}}});
}

Answer ReplyWithItem(const Call& call, const char* type, const Value& data) {
    // The data that GetPackage builds has no "experiment-label", so packages get null; a setting
    // can bring its own label.
    Value labels = Labels(call.Argument("name"), MemberOr(data, "experiment-label", nullptr));
    labels.Set("iteration", "1");
    labels.Set("otaName", call.Argument("name"));
    return call.Reply(MediaType("ota.ota.v2"), Object{{"type", type}, {"content-analytics-id", labels}, {"data", data}});
}

Answer GetSetting(Call& call) {
    PlayerOf(call);
    return ReplyWithItem(call, "json", call.GetServer().Content().ReadJson("settings/" + call.Argument("name")));
}

Answer GetPackage(Call& call) {
    PlayerOf(call);
    const PublishedFile file = call.GetServer().Content().Publish("packages/" + call.Argument("name"));
    return ReplyWithItem(call, "zip", Object{{"link", file.link}, {"md5", file.md5}, {"name", file.name}, {"size", file.size}});
}

Answer GetClientSettings(Call& call) {
    PlayerOf(call);
    const auto version = call.Query("version");
    // The name "menu" with version 2 reads client-settings/menu.v2.json, and without a version
    // client-settings/menu.json. A versioned request doesn't fall back to the plain file.
    const std::string file = fmt::format("client-settings/{}{}.json", call.Argument("name"), version ? ".v" + *version : "");
    return call.Reply(MediaType("settings.setting.v1"), Object{{"data", call.GetServer().Content().ReadJson(file)}});
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS event_ends (
        player TEXT REFERENCES players ON DELETE CASCADE, event TEXT, ended TEXT NOT NULL, completed INTEGER NOT NULL,
        PRIMARY KEY (player, event)))");
    // No handler here asks for this switch by name; IsOffered can reach it through a setting's
    // "with-switch".
    routes.Switch("debug-menu", false, "Whether the testers' menu may be opened");
    routes.Get("/contentengine", GetCatalog);
    routes.Get("/events/{event}/content", GetEventContent);
    routes.Get("/events/{event}/player-data", GetPlayerData);
    routes.Put("/events/{event}/player-data", EndEvent);
    routes.Get("/ota/settings/{name}/content", GetSetting);
    routes.Get("/ota/packages/{name}/content", GetPackage);
    routes.Get("/client-settings/{name}", GetClientSettings);
});

}  // namespace

}  // namespace stand_ins::content_engine_routes
