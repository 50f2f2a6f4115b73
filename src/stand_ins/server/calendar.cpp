#include "stand_ins/server/calendar.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "stand_ins/server/server.h"

namespace stand_ins {

namespace {

using engine::TimeSpan;

EventRun WithTimes(EventRun run) {
    const Value& calendar = Required(run.document, "calendar");
    const double firstDay = Required(calendar, "first-day").AsNumber();
    run.start = engine::DateTime::Utc(2024, 1, 1) + TimeSpan::Days(firstDay + run.iteration * Required(calendar, "every-days").AsNumber());
    run.end = run.start + TimeSpan::Days(Required(calendar, "days").AsNumber());
    run.listedFrom = run.start - TimeSpan::Days(MemberOr(calendar, "listed-days-before", 0).AsNumber());
    run.listedUntil = run.end + TimeSpan::Days(MemberOr(calendar, "listed-days-after", 1).AsNumber());
    return run;
}

EventRun RunOf(Server& server, const std::string& name, int iteration) {
    const std::string file = "events/" + name + "/event.json";
    EventRun run{.name = name, .iteration = iteration, .document = server.Content().ReadJson(file)};
    return ReadOwn(file, [&] { return WithTimes(std::move(run)); });
}

void AddListed(Server& server, const std::string& name, std::vector<EventRun>& runs) {
    const engine::DateTime now = server.Now();
    const engine::DateTime first = RunOf(server, name, 0).listedFrom;
    const TimeSpan period = RunOf(server, name, 1).listedFrom - first;
    if (period.ticks <= 0) throw engine::Error(name + ": \"every-days\" must be above 0");
    if (now < first) return;
    for (auto iteration = static_cast<int>((now - first).ticks / period.ticks); iteration >= 0; --iteration) {
        EventRun run = RunOf(server, name, iteration);
        if (run.listedUntil <= now) break;
        runs.push_back(std::move(run));
    }
}

}  // namespace

std::string EventRun::Id() const { return fmt::format("{}-{}", name, iteration); }

std::string EventRun::WithId(std::string text) const {
    constexpr std::string_view k_mark = "{run}";
    const std::size_t place = text.find(k_mark);
    return place == std::string::npos ? text : text.replace(place, k_mark.size(), Id());
}

std::vector<EventRun> EventRun::Listed(Server& server) {
    std::vector<EventRun> runs;
    for (const std::string& name : server.Content().List("events")) {
        if (!server.RunsCalendar() && !server.Content().IsOfTester("events/" + name + "/event.json")) continue;
        // an error in one event is logged, and the others are listed all the same
        engine::Guarded("The calendar", [&] { AddListed(server, name, runs); });
    }
    return runs;
}

EventRun EventRun::Find(Server& server, const std::string& id) {
    const std::size_t hyphen = id.rfind('-');
    const auto iteration = hyphen == std::string::npos ? std::nullopt : engine::ParseInt(id.substr(hyphen + 1));
    if (!iteration) throw Refusal(404, "There is no such event");
    EventRun run = RunOf(server, id.substr(0, hyphen), *iteration);
    if (server.Now() < run.listedFrom) throw Refusal(404, "This event is yet to begin");
    return run;
}

}  // namespace stand_ins
