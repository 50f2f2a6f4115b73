/*
 * Works out from each event's "event.json" which of its runs the calendar shows. RunOf computes
 * the dates of one numbered run; Listed collects the current runs of all events through AddListed,
 * and Find goes the other way, from an id such as "Race-17" back to its run. No run is stored:
 * dates are computed anew from the file on each call.
 */
#include "stand_ins/server/calendar.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "kit/foundation/json.h"
#include "stand_ins/server/server.h"

namespace stand_ins {

namespace {

using engine::FieldStyle;
using engine::TimeSpan;

EventRun RunOf(Server& server, const std::string& name, int iteration) {
    const std::string path = "events/" + name + "/event.json";
    const Value file = server.Content().ReadJson(path);
    EventRun run{
        .name = name, .iteration = iteration, .file = ReadOwn(path, [&] { return foundation::Json::Deserialize<EventFile>(file); })};
    const EventFile::Calendar& calendar = run.file.calendar;
    // With first-day 2, every-days 14 and days 3, run 1 starts on day 16, January 17, 2024, and
    // ends on January 20.
    run.start = engine::DateTime::Utc(2024, 1, 1) + TimeSpan::Days(calendar.firstDay + iteration * calendar.everyDays);
    run.end = run.start + TimeSpan::Days(calendar.days);
    run.listedFrom = run.start - TimeSpan::Days(calendar.listedDaysBefore);
    run.listedUntil = run.end + TimeSpan::Days(calendar.listedDaysAfter);
    return run;
}

void AddListed(Server& server, const std::string& name, std::vector<EventRun>& runs) {
    const engine::DateTime now = server.Now();
    const engine::DateTime first = RunOf(server, name, 0).listedFrom;
    const TimeSpan period = RunOf(server, name, 1).listedFrom - first;
    // The period is the divisor below, so it must not be 0.
    if (period.ticks <= 0) throw engine::Error(name + ": \"every-days\" must be above 0");
    if (now < first) return;
    // Begins with the latest run whose listing has started and goes back in time. 17 days after
    // the first listing, a period of 14 days gives run 1, then run 0. Older runs also leave the
    // list earlier, so the first one that is over ends the search.
    for (auto iteration = static_cast<int>((now - first).ticks / period.ticks); iteration >= 0; --iteration) {
        EventRun run = RunOf(server, name, iteration);
        if (run.listedUntil <= now) break;
        runs.push_back(std::move(run));
    }
}

}  // namespace

void EventFile::Calendar::Describe(engine::Fields& f) {
    f("first-day", firstDay, FieldStyle::Required)("days", days, FieldStyle::Required)("every-days", everyDays, FieldStyle::Required);
    f("listed-days-before", listedDaysBefore)("listed-days-after", listedDaysAfter);
}

void EventFile::Describe(engine::Fields& f) {
    f("kind", kind, FieldStyle::Required)("calendar", calendar, FieldStyle::Required)("content", content, FieldStyle::Required);
    f("custom-payload", customPayload)("assets", assets)("locale-text", localeText)("player-links", playerLinks)("rivals", rivals);
    f("collectable-item-id", collectableItemId)("experiment-label", experimentLabel);
}

std::string EventRun::Id() const { return fmt::format("{}-{}", name, iteration); }

std::string EventRun::WithId(std::string text) const {
    constexpr std::string_view k_mark = "{run}";
    const std::size_t place = text.find(k_mark);
    // Only the first mark is replaced; a text without one comes back unchanged.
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
    // The last hyphen separates the number, so that names may contain hyphens: "Big-Race-17" is
    // run 17 of "Big-Race".
    const std::size_t hyphen = id.rfind('-');
    const auto iteration = hyphen == std::string::npos ? std::nullopt : engine::ParseInt(id.substr(hyphen + 1));
    if (!iteration) throw Refusal(404, "There is no such event");
    EventRun run = RunOf(server, id.substr(0, hyphen), *iteration);
    // Only the beginning is checked: a run can still be found by its id after it has left the
    // list.
    if (server.Now() < run.listedFrom) throw Refusal(404, "This event is yet to begin");
    return run;
}

}  // namespace stand_ins
